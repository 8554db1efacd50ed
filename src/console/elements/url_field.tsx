import { useState } from "react";
import { FormField, type FormFieldProps } from "./checked_form";
import { completeAddress, isWebAddress } from "./complete_address";

/** For the address of a web page. It shows what was typed, and reports it with the "http://" that people leave out. */
export function UrlField({ value, onChange, ...props }: Omit<FormFieldProps, "type" | "isWrong">) {
  const [typed, setTyped] = useState(value);
  // Another value than our own came from outside.
  const shown = completeAddress(typed) === value ? typed : value;
  return (
    <FormField
      inputMode="url"
      autoCapitalize="none"
      {...props}
      value={shown}
      isWrong={shown !== "" && !isWebAddress(value)}
      onChange={(text) => {
        setTyped(text);
        onChange(completeAddress(text));
      }}
    />
  );
}
