/*
 * Offers a new account in two ways, by the Google button or by filling in `signUpForm`. The form
 * object belongs to the controller and goes whole to the fields; the submit button reads
 * `isComplete` from the same object and stays disabled until that is true.
 */
import { observer } from "mobx-react-lite";
import { CheckedForm } from "../../console/elements/checked_form";
import { SubmitButton } from "../../console/elements/submit_button";
import { t } from "../../strings";
import { SignUpFields, signUpTexts } from "../shared/sign_up_fields";
import { TermsLine } from "../shared/terms_line";
import { StudentGoogleButton } from "./student_google_button";
import type { StudentLoginController } from "./student_login_controller";
import styles from "./student_login_screen.module.css";

/** For a student who has a code to join a class, but no account to join with. */
export const StudentSignUpForm = observer(function StudentSignUpForm({
  page,
}: {
  page: StudentLoginController;
}) {
  // The spinner stands for the task `signUp` alone, while any work at all blocks the button. Other
  // work therefore disables it without a spinner.
  const { signUpForm, work } = page;
  return (
    <div className={styles.content}>
      <StudentGoogleButton page={page} />
      <p className={styles.words}>{t("signIn:createEmailAccount")}</p>
      <CheckedForm className={styles.form} onSubmit={page.clickedCreateStudentAccount}>
        <SignUpFields form={signUpForm} texts={signUpTexts()} idPrefix="student_sign_up" />
        <SubmitButton
          testId=":create-account-button"
          isBusy={work.task === "signUp"}
          disabled={work.isBusy || !signUpForm.isComplete}
        >
          Create Account
        </SubmitButton>
      </CheckedForm>
      <TermsLine />
    </div>
  );
});
