/*
 * Lets a visitor become a teacher or sign in, starting with the sign-up. It supplies the forms
 * with the requests of the account services and ties them all to one abort signal, which fires
 * when the component goes away. Its own onLogin stands between the forms and the screen, to mark
 * the session of a new teacher.
 */
import { useEffect, useState } from "react";
import { changeSession } from "../../console/account/account_session";
import type { Params } from "../../core/api/request";
import { Link } from "../../design/core/link";
import { createAccountService } from "../requests/create_account_service";
import { loginService, type LoginRequest } from "../requests/login_service";
import { CreateEmailAccountForm } from "./create_email_account_form";
import { EmailLoginForm } from "./email_login_form";
import type { EmbeddedLoginProps } from "./embedded_login";
import styles from "./forms.module.css";
import { withSignupSource } from "./signup_source";

/**
 * Sent when an account is created and with Google in both forms, but not with a typed sign-in.
 */
const WITH_SAMPLE_CLASS = { role: "teacher", sample_class: 1, create_sample_class: 1 };

/** Visitors who tried something out become teachers, or sign in. */
export default function TeacherLogin({ onLogin, onAnalyticsEvent }: EmbeddedLoginProps) {
  const [isSignUp, setIsSignUp] = useState(true);
  // Kept in state so that every rendering hands out the same signal; a new controller per
  // rendering would leave earlier requests without anybody to abort them.
  const [visit] = useState(() => new AbortController());
  useEffect(() => () => visit.abort(), [visit]);
  const { signal } = visit;
  const shared = {
    userRole: "teacher" as const,
    signupParams: withSignupSource(WITH_SAMPLE_CLASS),
    onAnalyticsEvent,
    loginRequest: (params: LoginRequest) => loginService.loginUser(params, { signal }),
    googleLoginRequest: (params: Params) => createAccountService.asyncGoogleLoginRequest(params, { signal }),
    onLogin: ({ isNewAccount }: { isNewAccount: boolean }) => {
      // Comes before onLogin, so the screen finds the mark already set when it reacts. A sign-up
      // that ended in an old account arrives with false and sets nothing.
      if (isNewAccount) changeSession({ isNewTeacherAccount: true });
      onLogin({ isNewAccount });
    },
  };
  return (
    <>
      {isSignUp ? (
        <CreateEmailAccountForm
          {...shared}
          createAccountRequest={(params) =>
            createAccountService.asyncCreateTeacherAccount(params, { signal })
          }
        />
      ) : (
        <EmailLoginForm {...shared} />
      )}
      <p className={styles.switch}>
        <Link onClick={() => setIsSignUp(!isSignUp)}>
          {isSignUp ? "Sign In to Existing Account" : "Create New Account"}
        </Link>
      </p>
    </>
  );
}
