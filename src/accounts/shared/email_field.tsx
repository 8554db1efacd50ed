/*
 * Draws a required email field whose defaults, such as name and label, a caller may override,
 * while the type and the check come after the spread props and stay; the check ignores spaces at
 * the ends but doesn't remove them from the value.
 */
import { FormField, type FormFieldProps } from "../../console/elements/checked_form";
import { focusNextFieldOnEnter } from "../../core/utils/focus_next_field";
import { validateEmail } from "../../core/shared/validate_email";
import { t } from "../../strings";

/** The address of an account that one has. */
export function EmailField(props: Omit<FormFieldProps, "type" | "isWrong" | "errorMessage">) {
  return (
    <FormField
      name="email"
      autoComplete="username"
      required
      label={t("signIn:signUpOptions.email.text")}
      placeholder={t("signIn:signInOptions.email.placeholder")}
      errorMessage={t("signIn:signInOptions.email.errorMessage")}
      onKeyDown={focusNextFieldOnEnter}
      {...props}
      type="email"
      isWrong={!validateEmail(props.value.trim())}
    />
  );
}
