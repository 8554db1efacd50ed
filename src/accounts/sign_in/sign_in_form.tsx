import { observer } from "mobx-react-lite";
import { runInAction } from "mobx";
import { CheckedForm, FormField } from "../../console/elements/checked_form";
import { focusNextFieldOnEnter } from "../../core/utils/focus_next_field";
import { validateEmail } from "../../core/utils/validate_email";
import { Link } from "../../design/core/link";
import { t } from "../../strings";
import { PasswordField } from "../shared/password_field";
import { SubmitButton } from "../shared/submit_button";
import type { LoginController, LoginRole } from "./login_controller";
import styles from "./role_forms.module.css";

const TITLES: Record<LoginRole, "teacher" | "administrator" | "familyMember"> = {
  teacher: "teacher",
  org_admin: "administrator",
  parent: "familyMember",
};

export const SignInForm = observer(function SignInForm({ page }: { page: LoginController }) {
  const { givenEmail, signInFormData: data } = page;
  const change = (changes: Partial<typeof data>) => runInAction(() => Object.assign(data, changes));
  const properties = { screen: "LoginScreen", role: page.role };
  return (
    <>
      <h1 className={styles.title}>{t(`signIn:signInHeaderOptions.${TITLES[page.role!]}`)}</h1>
      <CheckedForm className={styles.form} onSubmit={page.clickedLogin}>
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
          eventProperties={properties}
          isBusy={page.busyWith === "signIn" || page.cleverRequest?.isLoading}
          disabled={page.isBusy}
        >
          {t("signIn:roleSignIn", { currentRoleDisplayName: page.roleName })}
        </SubmitButton>
        <Link
          className={styles.link}
          href="#/reset_password"
          testId=":forgot-password-button"
          instrument="clickForgotPassword"
          eventProperties={properties}
        >
          {t("signIn:forgotPassword")}
        </Link>
      </CheckedForm>
    </>
  );
});
