/*
 * Draws the email and password form of one role without state of its own. The fields read and
 * write the observable data of RoleSignIn, from which clickedLogin takes both values on submitting
 * and goToSignUp takes the email. The shared work disables the button while any way of signing in
 * is busy.
 */
import { runInAction } from "mobx";
import { observer } from "mobx-react-lite";
import { CheckedForm } from "../../console/elements/checked_form";
import { SubmitButton } from "../../console/elements/submit_button";
import { t } from "../../strings";
import { EmailField } from "../shared/email_field";
import { ForgotPassword } from "../shared/forgot_password";
import { PasswordField } from "../shared/password_field";
import type { LoginRole } from "./login_controller";
import styles from "./role_forms.module.css";
import type { RoleSignIn } from "./role_sign_in";

/**
 * Typed by LoginRole, so a new role doesn't compile until it has a title. A parent, for example,
 * gets the text signIn:signInHeaderOptions.familyMember.
 */
const TITLES: Record<LoginRole, "teacher" | "administrator" | "familyMember"> = {
  teacher: "teacher",
  org_admin: "administrator",
  parent: "familyMember",
};

export const SignInForm = observer(function SignInForm({ forms }: { forms: RoleSignIn }) {
  const { page, signInFormData: data, work } = forms;
  // Decides where typing begins: in the password field if the address is known, otherwise in the
  // email field.
  const { knownEmail } = page;
  // MobX expects observed state to change inside an action. Only the named fields are assigned, so
  // typing a password leaves the email as it was.
  const change = (changes: Partial<typeof data>) => runInAction(() => Object.assign(data, changes));
  return (
    <>
      <h1>{t(`signIn:signInHeaderOptions.${TITLES[forms.role]}`)}</h1>
      <CheckedForm className={styles.form} onSubmit={forms.clickedLogin}>
        <EmailField
          autoFocus={!knownEmail}
          disabled={page.isEmailFixed}
          value={data.email}
          onChange={(email) => change({ email })}
        />
        <PasswordField
          name="password"
          autoFocus={Boolean(knownEmail)}
          label={t("signIn:signUpOptions.password.text")}
          placeholder={t("signIn:signInOptions.password.placeholder")}
          errorMessage={t("signIn:signInOptions.password.errorMessage")}
          value={data.password}
          onChange={(password) => change({ password })}
        />
        <SubmitButton
          testId=":sign-in-button"
          instrument="clickSignIn"
          eventProperties={forms.trackingProperties}
          isBusy={work.isSigningIn}
          disabled={work.isBusy}
        >
          {t("signIn:roleSignIn", { currentRoleDisplayName: forms.name })}
        </SubmitButton>
        <ForgotPassword
          email={data.email}
          className={styles.link}
          testId=":forgot-password-button"
          instrument="clickForgotPassword"
          eventProperties={forms.trackingProperties}
        />
      </CheckedForm>
    </>
  );
});
