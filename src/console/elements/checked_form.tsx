import {
  createContext,
  useContext,
  useLayoutEffect,
  useRef,
  useState,
  type ComponentProps,
  type ReactNode,
} from "react";
import { useOneAtATime } from "../../core/utils/one_at_a_time";
import { TextField, type TextFieldProps } from "../../design/core/text_field";

const ShowsErrors = createContext(false);
/** For the button that sends the form. */
export const IsSending = createContext(false);

interface CheckedFormProps extends Omit<ComponentProps<"form">, "onSubmit"> {
  /** Only runs when all fields are as they should be. Nothing is sent again, by Enter either, before its promise ends. */
  onSubmit: () => unknown;
  children: ReactNode;
}

/** Says what is wrong with its fields when one tries to send it, not while one is still typing. */
export function CheckedForm({ onSubmit, children, ...props }: CheckedFormProps) {
  const [showsErrors, setShowsErrors] = useState(false);
  const sending = useOneAtATime();
  return (
    <form
      {...props}
      noValidate
      onSubmit={(event) => {
        event.preventDefault();
        const form = event.currentTarget;
        const isValid = form.checkValidity();
        setShowsErrors(!isValid);
        if (isValid) void sending.run(async () => onSubmit());
        else form.querySelector<HTMLElement>(":is(input, select, textarea):invalid")?.focus();
      }}
    >
      <ShowsErrors value={showsErrors}>
        <IsSending value={sending.isBusy}>{children}</IsSending>
      </ShowsErrors>
    </form>
  );
}

/** Lets the form around it check an input that takes this `ref`. `error` tells whether to mark it. */
export function useFieldCheck(value: string, isWrong = false) {
  const showsErrors = useContext(ShowsErrors);
  const ref = useRef<HTMLInputElement>(null);
  const [isInvalid, setInvalid] = useState(false);
  useLayoutEffect(() => {
    // Nobody reads these words: the field shows its own.
    ref.current!.setCustomValidity(isWrong ? "wrong" : "");
    setInvalid(!ref.current!.validity.valid);
  }, [value, isWrong, showsErrors]);
  return { ref, error: showsErrors && isInvalid };
}

export interface FormFieldProps extends Omit<TextFieldProps, "value" | "onChange" | "error" | "ref"> {
  value: string;
  onChange: (value: string) => void;
  /** What to do about it when it is missing or wrong. */
  errorMessage: string;
  /** Breaks a rule that browsers don't know, such as being equal to another field. */
  isWrong?: boolean;
}

/** A text field of a `CheckedForm`. */
export function FormField({ onChange, errorMessage, isWrong, helperText, ...props }: FormFieldProps) {
  const { ref, error } = useFieldCheck(props.value, isWrong);
  return (
    <TextField
      fullWidth
      {...props}
      ref={ref}
      error={error}
      helperText={error ? errorMessage : helperText}
      onChange={({ target }) => onChange(target.value)}
    />
  );
}
