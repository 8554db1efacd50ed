/*
 * Draws the five inputs for a new account and binds them to one `SignUpForm`. Typing goes through
 * `form.set`, and because the components are observers, the changed value comes back to them in a
 * new render. The words come from the caller, who can take those of `signUpTexts` or pass others
 * of the same shape. Four fields leave their check to `FormField`, while the confirmation takes
 * its state from the form, since it depends on two values at once.
 */
import { observer } from "mobx-react-lite";
import { FormField, useFieldCheck } from "../../console/elements/checked_form";
import { MIN_PASSWORD_LENGTH } from "../../core/shared/password_lengths";
import { focusNextFieldOnEnter } from "../../core/utils/focus_next_field";
import { validateEmail } from "../../core/shared/validate_email";
import { TextField } from "../../design/core/text_field";
import { t } from "../../strings";
import type { SignUpField, SignUpForm } from "./sign_up_form";

interface FieldTexts {
  label: string;
  placeholder?: string;
  error: string;
  /** Where an empty field needs other words than a wrong one. */
  missing?: string;
}

export type SignUpTexts = Record<SignUpField, FieldTexts>;

/** The words of the sign-in pages. */
export function signUpTexts(): SignUpTexts {
  // The words are looked up at each call, not once when the module loads. Label and placeholder
  // are the same text.
  const text = (name: "fName" | "lName" | "email" | "password" | "confirmPassword") => ({
    label: t(`signIn:signUpOptions.${name}.text`),
    placeholder: t(`signIn:signUpOptions.${name}.text`),
    error: t(`signIn:signUpOptions.${name}.errorMessage`, { minPasswordLength: MIN_PASSWORD_LENGTH }),
  });
  return {
    first_name: text("fName"),
    last_name: text("lName"),
    email: text("email"),
    password: text("password"),
    password_confirmation: text("confirmPassword"),
  };
}

interface SignUpFieldsProps {
  form: SignUpForm;
  texts: SignUpTexts;
  /** Stands before the names of the fields in their ids. */
  idPrefix?: string;
}

/** The fields of a `CheckedForm` for a new account. */
export const SignUpFields = observer(function SignUpFields({ form, texts, idPrefix }: SignUpFieldsProps) {
  const { values } = form;
  // `missing` is used only while the value is the empty string and such words exist. A single
  // space counts as filled and gets `error`.
  const field = (name: SignUpField) => ({
    ...fieldOf(name, texts, idPrefix),
    errorMessage: (!values[name] && texts[name].missing) || texts[name].error,
    value: values[name],
    onChange: (value: string) => form.set(name, value),
    onKeyDown: focusNextFieldOnEnter,
    required: true,
  });
  // The address is judged without the spaces around it, as `params` will send it. The password
  // isn't trimmed, so its spaces count towards the length.
  return (
    <>
      <FormField {...field("first_name")} autoFocus autoComplete="given-name" />
      <FormField {...field("last_name")} autoComplete="family-name" />
      <FormField
        {...field("email")}
        type="email"
        autoComplete="email"
        isWrong={!validateEmail(values.email.trim())}
      />
      <FormField
        {...field("password")}
        type="password"
        autoComplete="new-password"
        isWrong={values.password.length < MIN_PASSWORD_LENGTH}
      />
      <ConfirmationField form={form} texts={texts} idPrefix={idPrefix} />
    </>
  );
});

/**
 * There is no entry for "missing", because the helper text handles that state before it looks
 * anything up here.
 */
const STATES = {
  unlike: "Passwords must match.",
  unfinished: "Passwords must match.",
  tooShort: `Passwords must be at least ${MIN_PASSWORD_LENGTH} characters long.`,
  right: "Passwords match!",
};

/** Says at once whether both passwords are the same: one can't see them. */
const ConfirmationField = observer(function ConfirmationField({ form, texts, idPrefix }: SignUpFieldsProps) {
  const { confirmation, values } = form;
  const { ref, error } = useFieldCheck(values.password_confirmation, confirmation !== "right");
  // With the password "secret99", a confirmation of "secr" is "unfinished" and not marked yet,
  // while "secx" is "unlike" and marked at once. An unfinished or missing one turns wrong only
  // when the field check reports an `error`.
  const isWrong = error || confirmation === "unlike" || confirmation === "tooShort";
  // For an empty confirmation the hint already shows once there is a password, though the field
  // isn't marked as wrong until `error` is set.
  return (
    <TextField
      {...fieldOf("password_confirmation", texts, idPrefix)}
      ref={ref}
      fullWidth
      required
      type="password"
      autoComplete="new-password"
      value={values.password_confirmation}
      error={isWrong}
      success={confirmation === "right"}
      helperText={
        confirmation === "missing"
          ? (error || values.password) && texts.password_confirmation.error
          : (isWrong || confirmation === "right") && STATES[confirmation]
      }
      onChange={({ target }) => form.set("password_confirmation", target.value)}
    />
  );
});

/**
 * With the default prefix, `email` gets the id `sign_up_email`. The default also applies when
 * `SignUpFields` passes on an `idPrefix` that is undefined.
 */
function fieldOf(name: SignUpField, texts: SignUpTexts, idPrefix = "sign_up") {
  const { label, placeholder } = texts[name];
  return { id: `${idPrefix}_${name}`, name, label, placeholder };
}
