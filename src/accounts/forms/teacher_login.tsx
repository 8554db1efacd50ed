import { useState } from "react";
import { changeSession } from "../../console/account/account_session";
import { Link } from "../../design/core/link";
import { createAccountService } from "../requests/create_account_service";
import { CreateEmailAccountForm } from "./create_email_account_form";
import { EmailLoginForm } from "./email_login_form";
import type { EmbeddedLoginProps } from "./embedded_login";
import styles from "./forms.module.css";
import { withSignupSource } from "./signup_source";

const WITH_SAMPLE_CLASS = { role: "teacher", sample_class: 1, create_sample_class: 1 };

/** Visitors who tried something out become teachers, or sign in. */
export default function TeacherLogin({ onLogin, onAnalyticsEvent }: EmbeddedLoginProps) {
  const [isSignUp, setIsSignUp] = useState(true);
  const shared = {
    userRole: "teacher" as const,
    signupParams: withSignupSource(WITH_SAMPLE_CLASS),
    onAnalyticsEvent,
    onLogin: ({ isNewAccount }: { isNewAccount: boolean }) => {
      if (isNewAccount) changeSession({ isNewTeacherAccount: true });
      onLogin({ isNewAccount });
    },
  };
  return (
    <>
      {isSignUp ? (
        <CreateEmailAccountForm
          {...shared}
          createAccountRequest={createAccountService.asyncCreateTeacherAccount}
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
