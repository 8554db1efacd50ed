/*
 * Switches between creating a family account and signing in to one, and holds what both forms
 * share. The invitation is accepted by creating the account through onAcceptInvite, or by
 * loginRequest when the person has one already. The email lives here and not only in the forms, so
 * that it can be carried from a failed sign-in into the sign-up.
 */
import { useState } from "react";
import { nameWindow } from "../../console/frame/window_title";
import type { Params } from "../../core/api/request";
import { SIGN_IN_ERRORS, type SignedInPerson } from "../../core/records/sign_in";
import { Link } from "../../design/core/link";
import { CreateEmailAccountForm } from "./create_email_account_form";
import { EmailLoginForm } from "./email_login_form";
import type { EmbeddedLoginProps } from "./embedded_login";
import styles from "./forms.module.css";
import { withSignupSource } from "./signup_source";

interface FamilyLoginProps extends EmbeddedLoginProps {
  onAcceptInvite: (params: Params) => Promise<SignedInPerson>;
  /** For both, an address with a password and a sign-in with Google. */
  loginRequest: (params: Params) => Promise<SignedInPerson>;
  signupParams?: Params;
  initialEmail?: string;
  /** To which a new password leads back. */
  invitation?: string;
  initialState?: "signup" | "login";
  /** Offers the other of both. */
  showRegistrationOption?: boolean;
}

/** Family members get an account or sign in, wherever they were invited. */
export default function FamilyLogin(props: FamilyLoginProps) {
  const { loginRequest, onAnalyticsEvent, showRegistrationOption } = props;
  const [state, setState] = useState(props.initialState ?? "signup");
  const [email, setEmail] = useState(props.initialEmail);
  const isSignUp = state === "signup";
  // Adds the ref of the current route as signup_source, if there is one; it then wins over a
  // signup_source passed in.
  const signupParams = withSignupSource(props.signupParams);

  // Used by the link only. It renames the window along with the form, which the first rendering
  // leaves alone.
  const switchTo = (next: typeof state) => {
    setState(next);
    const i18nKey = next === "signup" ? "signIn:pageTitle.signUp.parent" : "signIn:pageTitle.signIn.parent";
    nameWindow({ i18nKey });
  };
  // One loginRequest serves Google in both forms, the typed sign-in, and the second try of a
  // sign-up whose email is in use.
  const shared = {
    userRole: "parent" as const,
    email,
    signupParams,
    googleLoginRequest: loginRequest,
    onAnalyticsEvent,
    onLogin: props.onLogin,
  };
  return (
    <>
      <h1 className={styles.title}>{isSignUp ? "Create Family Account" : "Sign In"}</h1>
      {showRegistrationOption && (
        <p className={styles.switch}>
          {isSignUp ? "Already have a family account?" : "New to Kivora?"}{" "}
          <Link onClick={() => switchTo(isSignUp ? "login" : "signup")}>
            {isSignUp ? "Sign In" : "Create a Family Account"}
          </Link>
        </p>
      )}
      {isSignUp ? (
        <CreateEmailAccountForm
          {...shared}
          createAccountRequest={props.onAcceptInvite}
          loginRequest={loginRequest}
        />
      ) : (
        <EmailLoginForm
          {...shared}
          invitation={props.invitation}
          loginRequest={loginRequest}
          onLoginError={({ code }, typedEmail) => {
            // Any other refusal, such as a wrong password, leaves the person on the sign-in form.
            // For an unknown email the typed one is stored before the switch, because the sign-up
            // form reads its email only when it mounts.
            if (code !== SIGN_IN_ERRORS.unknownEmail) return;
            setEmail(typedEmail);
            setState("signup");
          }}
        />
      )}
    </>
  );
}
