/*
 * Signs somebody in with email and password or with Google, and reports to the embedding screen
 * through onLogin. The requests come from that screen as props; the form keeps only the typed
 * values. Both ways end in finishLogin, here without a fourth argument, so the reply itself says
 * whether the account is new. A refusal of the typed sign-in is told first and then handed to
 * onLoginError, which lets the screen offer something else.
 */
import { useState } from "react";
import { CheckedForm, FormField } from "../../console/elements/checked_form";
import { Divider } from "../../console/elements/divider";
import { SubmitButton } from "../../console/elements/submit_button";
import type { ApiError } from "../../core/api/api_error";
import type { Params } from "../../core/api/request";
import type { Role } from "../../core/records/account";
import type { SignedInPerson } from "../../core/records/sign_in";
import { focusNextFieldOnEnter } from "../../core/utils/focus_next_field";
import { validateEmail } from "../../core/shared/validate_email";
import { t } from "../../strings";
import type { LoginRequest } from "../requests/login_service";
import { ForgotPassword } from "../shared/forgot_password";
import type { GoogleRequest } from "../shared/google_sign_in";
import { PasswordField } from "../shared/password_field";
import { attempt, finishLogin, type EmbeddedLoginProps } from "./embedded_login";
import styles from "./forms.module.css";
import { GoogleAuthButton } from "./google_auth_button";

interface EmailLoginFormProps extends EmbeddedLoginProps {
  userRole: Role;
  /**
   * Goes only with the Google request; the typed sign-in sends just email and password.
   */
  signupParams?: Params;
  email?: string;
  invitation?: string;
  onLoginError?: (error: ApiError, email: string) => void;
  loginRequest: (params: LoginRequest) => Promise<SignedInPerson>;
  googleLoginRequest: GoogleRequest;
}

/** Signs in, in a screen that has a reason of its own for it. */
export function EmailLoginForm(props: EmailLoginFormProps) {
  const { userRole, onAnalyticsEvent, loginRequest } = props;
  // The prop is only the starting value. A screen that wants to put in another email later has to
  // mount the form anew.
  const [email, setEmail] = useState(props.email ?? "");
  const [password, setPassword] = useState("");

  const login = async () => {
    onAnalyticsEvent?.("sign_in");
    // Spaces around the email are cut off, as in the validation of the field, while the password
    // goes out exactly as typed. Since finishLogin runs inside attempt too, a failure after the
    // service has accepted the password also counts as a refusal.
    const refusal = await attempt(async () =>
      finishLogin(await loginRequest({ email: email.trim(), password }), userRole, props),
    );
    // Doesn't wait until the message is closed, so the screen may change behind it. The email is
    // passed on as typed, with any spaces around it.
    if (refusal) props.onLoginError?.(refusal, email);
  };
  return (
    <div className={styles.forms}>
      <GoogleAuthButton
        buttonText="Sign In with Google"
        signupParams={props.signupParams}
        loginRequest={props.googleLoginRequest}
        onLogin={(reply) => finishLogin(reply, userRole, props)}
        onAnalyticsEvent={() => onAnalyticsEvent?.("sign_in_google")}
      />
      <Divider displayText={t("common:or")} color="secondary" />
      <CheckedForm name="emailLoginForm" className={styles.form} onSubmit={() => void login()}>
        <FormField
          type="email"
          autoComplete="username"
          required
          autoFocus
          label="Email Address"
          placeholder="Email"
          errorMessage={email ? "Enter valid email address" : "Enter your email address"}
          isWrong={!validateEmail(email.trim())}
          value={email}
          onChange={setEmail}
          onKeyDown={focusNextFieldOnEnter}
        />
        <PasswordField
          label="Password"
          placeholder="Password"
          errorMessage="Enter your password"
          value={password}
          onChange={setPassword}
        />
        <ForgotPassword email={email} invitation={props.invitation} />
        <SubmitButton>Sign In</SubmitButton>
      </CheckedForm>
    </div>
  );
}
