/*
 * Creates an account from typed fields or with Google, and signs the person in at once. Submitting
 * runs through the consents, then the creating request, then finishLogin, which reports to the
 * embedding screen through onLogin. If the service says that the email is in use, the same email
 * and password are tried as a sign-in instead. The Google button shares the consent step of the
 * form but makes its own request.
 */
import { observer } from "mobx-react-lite";
import { useEffect, useState } from "react";
import { CheckedForm } from "../../console/elements/checked_form";
import { Divider } from "../../console/elements/divider";
import { SubmitButton } from "../../console/elements/submit_button";
import { pageNotices } from "../../console/alerts/page_notices";
import { OutdatedError, type ApiError } from "../../core/api/api_error";
import type { Params } from "../../core/api/request";
import type { Role } from "../../core/records/account";
import { SIGN_IN_ERRORS, type SignedInPerson } from "../../core/records/sign_in";
import { MIN_PASSWORD_LENGTH } from "../../core/shared/password_lengths";
import { Alert } from "../../design/core/alert";
import { t } from "../../strings";
import { ConsentStep } from "../consents/consent_step";
import type { LoginRequest } from "../requests/login_service";
import type { GoogleRequest } from "../shared/google_sign_in";
import { SignUpFields, type SignUpTexts } from "../shared/sign_up_fields";
import { SignUpForm } from "../shared/sign_up_form";
import { TermsLine } from "../shared/terms_line";
import { attempt, finishLogin, type EmbeddedLoginProps } from "./embedded_login";
import styles from "./forms.module.css";
import { GoogleAuthButton } from "./google_auth_button";

/**
 * Both password texts take the number from MIN_PASSWORD_LENGTH, so the hint and the error can't
 * name different lengths.
 */
const TEXTS: SignUpTexts = {
  first_name: { label: "First Name", placeholder: "Johnny", error: "Enter first name" },
  last_name: { label: "Last Name", placeholder: "Appleseed", error: "Enter last name" },
  email: { label: "Email Address", placeholder: "Email", error: "Enter valid email address" },
  password: {
    label: "Password",
    placeholder: `At least ${MIN_PASSWORD_LENGTH} characters`,
    error: `Password must be at least ${MIN_PASSWORD_LENGTH} characters.`,
    missing: "Choose a password",
  },
  password_confirmation: {
    label: "Confirm Password",
    placeholder: "Confirm Password",
    error: "Confirm your password",
  },
};

interface CreateEmailAccountFormProps extends EmbeddedLoginProps {
  /** Answers the sign-in of the new account, or rejects with an `ApiError`. */
  createAccountRequest: (params: Params) => Promise<SignedInPerson>;
  /** For somebody who turns out to have an account. */
  loginRequest: (params: LoginRequest) => Promise<SignedInPerson>;
  /** Wins over what was typed. */
  signupParams?: Params;
  firstName?: string;
  lastName?: string;
  email?: string;
  userRole: Role;
  googleLoginRequest: GoogleRequest;
}

/** A new account, in a screen that has a reason of its own for it. */
export const CreateEmailAccountForm = observer(function CreateEmailAccountForm(
  props: CreateEmailAccountFormProps,
) {
  const { firstName, lastName, email, signupParams, userRole, onAnalyticsEvent } = props;
  // Made once per mounted form, so the consents survive rendering again. A userRole that changes
  // later doesn't reach it.
  const [consents] = useState(() => new ConsentStep(userRole));
  // The names and the email only fill the fields at the start; changing these props afterwards
  // leaves the form as it is. Undefined becomes an empty string.
  const [form] = useState(
    () => new SignUpForm({ first_name: firstName ?? "", last_name: lastName ?? "", email: email ?? "" }),
  );
  // What load() returns is handed to React as the cleanup of the effect, so the arrow must keep
  // returning it.
  useEffect(() => consents.load(), [consents]);

  const create = async () => {
    onAnalyticsEvent?.("sign_up");
    // Has to be awaited before the request is put together, because consents.accepted goes into
    // it. Without a pass nothing is sent, though the analytics event has been counted already.
    if (!(await consents.pass())) return;
    const typed = form.params;
    // The order of the spreads decides: with a typed first_name "Ann" and a signupParams
    // first_name "Anna", "Anna" is sent. A key of signupParams would replace the accepted consents
    // in the same way.
    const params = { ...typed, data_protection_requirements: consents.accepted, ...signupParams };
    await attempt(async () => {
      // Both handlers go into one then, so the second sees only a refusal of the creating request.
      // The flag records which way succeeded: true for a new account, false for a sign-in to an
      // old one.
      const [reply, isNew] = await props.createAccountRequest(params).then(
        (created) => [created, true] as const,
        async (error: ApiError) => [await signInInstead(typed, error, props.loginRequest), false] as const,
      );
      // Passes isNew explicitly, so the is_new_account of the reply isn't used here. It runs
      // inside attempt, so a failure while signing in is told as well.
      await finishLogin(reply, userRole, props, isNew);
    });
  };
  return (
    <div className={styles.forms}>
      {pageNotices.siteError && <Alert severity="error">{pageNotices.siteError}</Alert>}
      <GoogleAuthButton
        buttonText="Sign Up with Google"
        signupParams={signupParams}
        consents={consents}
        loginRequest={props.googleLoginRequest}
        onLogin={(reply) => finishLogin(reply, userRole, props)}
        onAnalyticsEvent={() => onAnalyticsEvent?.("sign_up_google")}
      />
      <Divider displayText={t("common:or")} color="secondary" />
      <CheckedForm name="createEmailAccountForm" className={styles.form} onSubmit={() => void create()}>
        <SignUpFields form={form} texts={TEXTS} idPrefix="create_account" />
        <SubmitButton>Create Account</SubmitButton>
      </CheckedForm>
      <TermsLine />
    </div>
  );
});

/** Somebody forgot that they have an account. Only with another password they hear of it. */
async function signInInstead(
  { email, password }: { email: string; password: string },
  refusal: ApiError,
  login: (params: LoginRequest) => Promise<SignedInPerson>,
): Promise<SignedInPerson> {
  // Any other refusal goes on unchanged to attempt, which tells it.
  if (refusal.code !== SIGN_IN_ERRORS.emailInUse) throw refusal;
  // When the password doesn't fit, the error of the sign-in is replaced by the first refusal,
  // since the person was creating an account and not signing in. An OutdatedError is kept, as it
  // isn't about the password.
  return login({ email, password }).catch((error: unknown) => {
    throw error instanceof OutdatedError ? error : refusal;
  });
}
