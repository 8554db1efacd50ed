/*
 * Wraps FormField for choosing a new password: it is required, hidden while typed and wrong as
 * long as it is too short. A caller can add a further reason through `isWrong`, but can't lift the
 * check of the length.
 */
import { MIN_PASSWORD_LENGTH } from "../../core/shared/password_lengths";
import { FormField, type FormFieldProps } from "./checked_form";

/**
 * `type` is taken out since it is fixed below, and the error text becomes optional because there
 * is a default.
 */
type InputPasswordProps = Omit<FormFieldProps, "errorMessage" | "type"> & { errorMessage?: string };

/** For a new password. Compare a second one with `isWrong`. */
export function InputPassword({
  errorMessage = `Your password must be at least ${MIN_PASSWORD_LENGTH} characters.`,
  isWrong = false,
  ...props
}: InputPasswordProps) {
  // Order matters: what stands before the spread can be replaced by the caller, as `autoComplete`
  // can, and what follows it can't. The length counts UTF-16 units, so most emoji count as two.
  return (
    <FormField
      autoComplete="new-password"
      {...props}
      type="password"
      required
      errorMessage={errorMessage}
      isWrong={isWrong || props.value.length < MIN_PASSWORD_LENGTH}
    />
  );
}
