/*
 * Shows either the request for a family code or the form for a new account, as `needsCode`
 * decides. Both parts read the observable state of the `SignUp` they are given and call its
 * methods, so a confirmed scan brings up the form without any call from here.
 */
import { observer } from "mobx-react-lite";
import { CheckedForm } from "../../console/elements/checked_form";
import { SubmitButton } from "../../console/elements/submit_button";
import { ScannerView } from "../../console/scan/scanner_view";
import { Button } from "../../design/core/button";
import { CircularProgress } from "../../design/core/circular_progress";
import { Scan } from "../../design/icons/scan";
import { t } from "../../strings";
import { SignUpFields, signUpTexts } from "../shared/sign_up_fields";
import styles from "./role_forms.module.css";
import type { SignUp } from "./sign_up";

export const SignUpState = observer(function SignUpState({ signUp }: { signUp: SignUp }) {
  const { forms } = signUp;
  // `work.task` names the running attempt, so the button looks busy for the sign-up alone, while
  // `work.isBusy` locks it during other attempts, too.
  const { role, work } = forms;
  // A parent gets past this line only with a confirmed child.
  if (signUp.needsCode) return <FamilyCode signUp={signUp} />;
  return (
    <>
      {role !== "parent" && <h1>{t(role === "teacher" ? "signIn:signUpTeacher" : "signIn:signUpAdmin")}</h1>}
      <CheckedForm className={styles.form} onSubmit={() => void signUp.create()}>
        <SignUpFields form={signUp.form} texts={signUpTexts()} />
        <SubmitButton
          testId=":create-account-button"
          instrument="clickCreateAccountButton"
          eventProperties={forms.trackingProperties}
          isBusy={work.task === "signUp"}
          disabled={work.isBusy}
        >
          {t("signIn:createAccount.btnText", { currentRoleDisplayName: forms.name })}
        </SubmitButton>
      </CheckedForm>
    </>
  );
});

/** The code of the handout tells whose family it is. */
const FamilyCode = observer(function FamilyCode({ signUp }: { signUp: SignUp }) {
  // The button to open the scanner appears only when neither the scanner is shown nor a code is
  // being read, so a second scan can't be started from here during the first.
  const { forms, scanner } = signUp;
  return (
    <>
      <h1>{t("signIn:scanQrCode")}</h1>
      {scanner.reading.isBusy && <CircularProgress className={styles.busy} />}
      {scanner.isShown && <ScannerView scanner={scanner} />}
      {!scanner.isShown && !scanner.reading.isBusy && (
        <Button
          variant="contained"
          size="large"
          fullWidth
          startIcon={<Scan />}
          testId=":scan-qr"
          instrument="clickScanQRCode"
          eventProperties={forms.trackingProperties}
          onClick={() => void scanner.open()}
        >
          {t("signIn:scanCodeBtn")}
        </Button>
      )}
      <p className={styles.help}>{t("signIn:qrCodeBlurb.blurb1")}</p>
      <p className={styles.help}>{t("signIn:qrCodeBlurb.blurb2")}</p>
    </>
  );
});
