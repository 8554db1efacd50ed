import { observer } from "mobx-react-lite";
import { runInAction } from "mobx";
import { CheckedForm, FormField } from "../../console/elements/checked_form";
import { focusNextFieldOnEnter } from "../../core/utils/focus_next_field";
import { validateEmail } from "../../core/utils/validate_email";
import { Link } from "../../design/core/link";
import { t } from "../../strings";
import { PasswordField } from "../shared/password_field";
import { SubmitButton } from "../shared/submit_button";
import type { LoginRole } from "./login_controller";
import styles from "./role_forms.module.css";
import type { RoleSignIn } from "./role_sign_in";

const TITLES: Record<LoginRole, "teacher" | "administrator" | "familyMember"> = {
  teacher: "teacher",
  org_admin: "administrator",
  parent: "familyMember",
};

export const SignInForm = observer(function SignInForm({ forms }: { forms: RoleSignIn }) {
  const { page, signInFormData: data, work } = forms;
  const { givenEmail } = page;
  const change = (changes: Partial<typeof data>) => runInAction(() => Object.assign(data, changes));
  return (
    <>
      <h1 className={styles.title}>{t(`signIn:signInHeaderOptions.${TITLES[forms.role]}`)}</h1>
      <CheckedForm className={styles.form} onSubmit={forms.clickedLogin}>
        <FormField
          name="email"
          type="email"
          autoComplete="username"
          required
          autoFocus={!givenEmail}
          disabled={page.reLogin}
          label={t("signIn:signUpOptions.email.text")}
          placeholder={t("signIn:signInOptions.email.placeholder")}
          errorMessage={t("signIn:signInOptions.email.errorMessage")}
          isWrong={!validateEmail(data.email.trim())}
          value={data.email}
          onChange={(email) => change({ email })}
          onKeyDown={focusNextFieldOnEnter}
        />
        <PasswordField
          name="password"
          autoFocus={Boolean(givenEmail)}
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
          isBusy={work.task === "signIn" || work.isBusyWithClever}
          disabled={work.isBusy}
        >
          {t("signIn:roleSignIn", { currentRoleDisplayName: forms.name })}
        </SubmitButton>
        <Link
          className={styles.link}
          href="#/reset_password"
          testId=":forgot-password-button"
          instrument="clickForgotPassword"
          eventProperties={forms.trackingProperties}
        >
          {t("signIn:forgotPassword")}
        </Link>
      </CheckedForm>
    </>
  );
});
