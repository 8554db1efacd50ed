import { useState } from "react";
import { plainNumber } from "../../core/utils/plain_number";
import { TextField, type TextFieldProps } from "../../design/core/text_field";
import { useText } from "../../strings";

const CODE_LENGTH = 6;

interface InputOtpProps extends Omit<TextFieldProps, "value" | "onChange"> {
  onChange?: (code: string) => void;
  /** Each time the code is whole: also after a digit of it has been replaced. */
  onComplete?: (code: string) => void;
}

/** Takes the code that somebody got by e-mail or from an app. */
export function InputOtp({ onChange, onComplete, ...props }: InputOtpProps) {
  const t = useText("multiFactorAuth");
  const [code, setCode] = useState("");
  const change = (typed: string) => {
    // Copied codes often bring a blank along.
    const next = plainNumber(typed).replaceAll(/\s/g, "");
    if (next === code) return;
    setCode(next);
    onChange?.(next);
    if (next.length === CODE_LENGTH) onComplete?.(next);
  };
  return (
    <TextField
      inputMode="numeric"
      autoComplete="one-time-code"
      autoFocus
      required
      placeholder={t("multiFactorAuth:enterYourCode")}
      aria-label={t("multiFactorAuth:enterYourCode")}
      {...props}
      value={code}
      onChange={({ target }) => change(target.value)}
    />
  );
}
