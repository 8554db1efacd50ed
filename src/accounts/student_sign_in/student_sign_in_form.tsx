/*
 * Draws the ways in for a student: email and password, the buttons of the providers, and a class
 * code, typed or scanned. What is typed goes at once into `signInFormData` or `inputData` of the
 * controller, whose handlers also do the submitting. All ways look at the same `page.work`: while
 * it is busy, the sign-in button, the code box and the scan button are disabled, so that no second
 * attempt starts beside the first.
 */
import { runInAction } from "mobx";
import { observer } from "mobx-react-lite";
import { CheckedForm } from "../../console/elements/checked_form";
import { SubmitButton } from "../../console/elements/submit_button";
import { ScannerView } from "../../console/scan/scanner_view";
import { deviceInfo } from "../../core/environment/device_info";
import { flagStore } from "../../core/flags/flag_store";
import { Button } from "../../design/core/button";
import { Scan } from "../../design/icons/scan";
import { drawing } from "../../design/pictures/picture_address";
import { t } from "../../strings";
import { EmailField } from "../shared/email_field";
import { ForgotPassword } from "../shared/forgot_password";
import { PasswordField } from "../shared/password_field";
import { ClassLinkButton, CleverLink } from "../shared/provider_buttons";
import { ClassCodeBox } from "./class_code_box";
import { StudentGoogleButton } from "./student_google_button";
import { PASSWORD_ID, type StudentLoginController } from "./student_login_controller";
import styles from "./student_login_screen.module.css";

/**
 * The parts get the whole controller instead of single values, so that each observer reads for
 * itself what it shows and is redrawn for that alone.
 */
interface Props {
  page: StudentLoginController;
}

/** Above for those with an account, below, under the thumb, for the youngest. In wide low windows both stand side by side. */
export const StudentSignInForm = observer(function StudentSignInForm({ page }: Props) {
  // In an LTI session the lower half is left out completely, code box and scanner included. The
  // account form and the providers remain.
  return (
    <div className={styles.waysIn}>
      <div className={styles.content}>
        <Account page={page} />
        <Providers page={page} />
      </div>
      {!page.isLtiSession && (
        <div className={styles.classCode}>
          {/* The camera takes its room: over the buttons above it would hide them. */}
          {!page.scanner.isShown && <img src={drawing("sign_in_table")} alt="" className={styles.table} />}
          <ClassCode page={page} />
        </div>
      )}
    </div>
  );
});

const Account = observer(function Account({ page }: Props) {
  const { signInFormData: data } = page;
  // Merges a single field into the data: `{ email }` leaves the password as it is. The handlers
  // run outside of any MobX action, hence `runInAction`, which also makes one batch of the
  // changes.
  const change = (changes: Partial<typeof data>) => runInAction(() => Object.assign(data, changes));
  return (
    <CheckedForm className={styles.form} onSubmit={page.clickedStudentLogin}>
      <EmailField
        // On touch screens the keyboard would cover the box for the youngest.
        autoFocus={!deviceInfo.isTouchEnabled}
        disabled={page.isEmailFixed}
        placeholder={t("signIn:signUpOptions.email.text")}
        value={data.email}
        onChange={(email) => change({ email })}
      />
      <PasswordField
        id={PASSWORD_ID}
        name="password"
        label={t("signIn:signUpOptions.password.text")}
        placeholder={t("signIn:signUpOptions.password.text")}
        errorMessage={t("signIn:signInOptions.password.errorMessage")}
        value={data.password}
        onChange={(password) => change({ password })}
      />
      <SubmitButton
        testId=":student-sign-in-button"
        isBusy={page.work.isSigningIn}
        disabled={page.work.isBusy || !data.email || !data.password}
      >
        {t("signIn:studentSignIn")}
      </SubmitButton>
      <ForgotPassword className={styles.link} email={data.email} />
    </CheckedForm>
  );
});

const Providers = observer(function Providers({ page }: Props) {
  // Only the ClassLink button depends on a flag here. The buttons get `work` itself and not a
  // boolean, so they can follow the shared progress on their own.
  const { work } = page;
  return (
    <div className={styles.form}>
      <StudentGoogleButton page={page} />
      {flagStore.isOn("enable-classlink-sso-button") && (
        <ClassLinkButton testId=":student-sign-in-classlink" work={work}>
          {t("signIn:signInWithClasslink")}
        </ClassLinkButton>
      )}
      <CleverLink work={work} />
    </div>
  );
});

const ClassCode = observer(function ClassCode({ page }: Props) {
  // Takes out the objects and not their values: `onChange` below has to write to `inputData`
  // itself, which a copied `classCode` would not reach. While the scanner is shown, it stands in
  // the place of its button, and the code box stays above it, so that a code can still be typed.
  // The spinner of the box belongs to the task `code`, but any work disables it.
  const { inputData, scanner } = page;
  return (
    <div className={styles.sheet}>
      <div className={styles.form}>
        <ClassCodeBox
          id="class_code"
          testId=":student-sign-in-text-code"
          code={inputData.classCode}
          onChange={(code) => (inputData.classCode = code)}
          isBusy={page.work.task === "code"}
          disabled={page.work.isBusy}
          onSubmit={page.clickedClassCodeLogin}
        />
        {scanner.isShown ? (
          <ScannerView scanner={scanner} />
        ) : (
          <Button
            variant="outlined"
            fullWidth
            className={styles.scan}
            startIcon={<Scan className={styles.scanIcon} />}
            testId=":scan-qr"
            disabled={page.work.isBusy}
            onClick={() => void scanner.open()}
          >
            {t("common:scanQrCodeTitle")}
          </Button>
        )}
      </div>
    </div>
  );
});
