/*
 * Draws the sign-up page of a class link, one part for each step of SignupController: the children
 * of the class, the account forms, or the button that leads home. The parts hold no state of their
 * own. They read the controller and call its methods, and a change of step or isNewAccount there
 * swaps what is shown. Both account forms write to the same form object, so what was typed in one
 * is still there in the other unless the controller clears it.
 */
import { observer } from "mobx-react-lite";
import {
  ForgotPassword,
  FormPage,
  GoogleButton,
  Linked,
  PasswordField,
  SignUpFields,
  TermsLine,
  type SignUpTexts,
} from "../../../accounts";
import { CheckedForm, FormField } from "../../../console/elements/checked_form";
import { Divider } from "../../../console/elements/divider";
import { SubmitButton } from "../../../console/elements/submit_button";
import { defineScreen } from "../../../console/screen";
import type { ParentClassInfo } from "../../../core/records/family";
import { MIN_PASSWORD_LENGTH } from "../../../core/shared/password_lengths";
import { focusNextFieldOnEnter } from "../../../core/utils/focus_next_field";
import { validateEmail } from "../../../core/shared/validate_email";
import { Button } from "../../../design/core/button";
import { t } from "../../../strings";
import { SignupController } from "./signup_controller";
import styles from "./signup_screen.module.css";

type Props = { controller: SignupController };

export default defineScreen(
  SignupController,
  observer(function SignupScreen({ controller }) {
    // The steps exclude each other, so one of the three parts is drawn at a time. The list of
    // children waits inside Linked for classInfo, whereas the other two need nothing more to load.
    const { step, classInfo } = controller;
    return (
      <FormPage>
        {step === "child" && (
          <Linked loaded={classInfo}>
            {({ students }) => <Children students={students} controller={controller} />}
          </Linked>
        )}
        {step === "account" && <Account controller={controller} />}
        {step === "waiting" && (
          <SubmitButton
            type="button"
            isBusy={controller.work.busyWith === "home"}
            onClick={() => void controller.goHome()}
          >
            Go To Account Home
          </SubmitButton>
        )}
      </FormPage>
    );
  }),
  {
    // The frame's title comes from the controller and is empty in the child step until the class
    // name is known. The window's title counts that step as a sign-up even for someone signed in:
    // "child" with isNewAccount false gives signUp, "account" with the same gives signIn.
    frame: ({ title, classInfo, step, isNewAccount }) => ({
      // A link that has ended names no class.
      fillsWindow: Boolean(classInfo.error),
      title,
      windowTitle: {
        i18nKey: `signIn:pageTitle.${isNewAccount || step === "child" ? "signUp" : "signIn"}.parent` as const,
      },
      hidesAccount: true,
      isWhite: true,
    }),
  },
);

/**
 * A press doesn't move on by itself: choose asks for confirmation first, and a no leaves this list
 * as it is. A class without students shows just the two lines of text.
 */
function Children({ students, controller }: Props & Pick<ParentClassInfo, "students">) {
  return (
    <>
      <p>Choose your child from the list to connect to their Kivora journal!</p>
      <ul className={styles.children}>
        {students.map((child) => (
          <li key={child.student_id}>
            <Button variant="outlined" fullWidth onClick={() => void controller.choose(child)}>
              {child.name}
            </Button>
          </li>
        ))}
      </ul>
      <p>Don't see your child? Ask your teacher to create his or her account.</p>
    </>
  );
}

/**
 * While any task runs, work.isBusy disables the Google button, the switch and the form's own
 * button, so a form can't be swapped under a running request. The spinner on the Google button
 * depends on busyWith instead, and so stays away while a form is being sent.
 */
const Account = observer(function Account({ controller }: Props) {
  const { isNewAccount, work } = controller;
  return (
    <>
      {isNewAccount ? <NewAccount controller={controller} /> : <SignIn controller={controller} />}
      <GoogleButton
        mode={isNewAccount ? "signUp" : "signIn"}
        isBusy={work.busyWith === "google"}
        disabled={work.isBusy}
        onClick={() => void controller.signInWithGoogle()}
        onToken={controller.takeGoogleToken}
      >
        {isNewAccount ? "Sign Up with Google" : "Sign In with Google"}
      </GoogleButton>
      <Divider displayText={t("common:or")} color="secondary" />
      <Button variant="outlined" fullWidth disabled={work.isBusy} onClick={controller.switchForm}>
        {isNewAccount ? "Sign In To Family Member Account" : "Create New Family Account"}
      </Button>
    </>
  );
});

/**
 * The length in the password's message comes from the shared constant, so the text follows when
 * that changes.
 */
const TEXTS: SignUpTexts = {
  first_name: { label: "First Name", error: "First name is required." },
  last_name: { label: "Last Name", error: "Last name is required." },
  email: { label: "Email", error: "A valid email address is required." },
  password: {
    label: "Password",
    error: `Password of at least ${MIN_PASSWORD_LENGTH} characters is required.`,
  },
  password_confirmation: { label: "Confirm Password", error: "Confirm your password." },
};

/**
 * createAccount can be passed on bare because it is an arrow function in a field and keeps its
 * this; a plain method would lose it here.
 */
const NewAccount = observer(function NewAccount({ controller }: Props) {
  return (
    <CheckedForm name="createParentForm" className={styles.form} onSubmit={controller.createAccount}>
      <SignUpFields form={controller.form} texts={TEXTS} idPrefix="add_parent" />
      <SubmitButton disabled={controller.work.isBusy}>Create Family Member Account</SubmitButton>
      <TermsLine />
    </CheckedForm>
  );
});

/**
 * Uses just email and password of the shared form; the names and the confirmation remain in it
 * untouched.
 */
const SignIn = observer(function SignIn({ controller }: Props) {
  const { form, work } = controller;
  // Exactly one field gets autoFocus: the password if an email is there already, as for someone
  // signed in, otherwise the email. Spaces around the email don't count in its check, though the
  // field keeps them as typed.
  const { email, password } = form.values;
  return (
    <CheckedForm name="addParentForm" className={styles.form} onSubmit={controller.signIn}>
      <FormField
        type="email"
        autoComplete="username"
        required
        autoFocus={!email}
        label="Email"
        errorMessage="A valid email address is required."
        isWrong={!validateEmail(email.trim())}
        value={email}
        onChange={(value) => form.set("email", value)}
        onKeyDown={focusNextFieldOnEnter}
      />
      <PasswordField
        autoFocus={Boolean(email)}
        label="Password"
        errorMessage="A password is required to register for updates."
        value={password}
        onChange={(value) => form.set("password", value)}
      />
      <SubmitButton disabled={work.isBusy}>Sign in</SubmitButton>
      <ForgotPassword email={email} />
    </CheckedForm>
  );
});
