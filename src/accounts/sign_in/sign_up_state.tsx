import { observer } from "mobx-react-lite";
import { CheckedForm } from "../../console/elements/checked_form";
import { Button } from "../../design/core/button";
import { CircularProgress } from "../../design/core/circular_progress";
import { Scan } from "../../design/icons/scan";
import { t } from "../../strings";
import { ScannerView } from "../shared/scanner_view";
import { SignUpFields, signUpTexts } from "../shared/sign_up_fields";
import { SubmitButton } from "../shared/submit_button";
import type { LoginController } from "./login_controller";
import styles from "./role_forms.module.css";

export const SignUpState = observer(function SignUpState({ page }: { page: LoginController }) {
  if (page.signUp.needsCode) return <FamilyCode page={page} />;
  const { role, signUp } = page;
  return (
    <>
      {role !== "parent" && (
        <h1 className={styles.title}>
          {t(role === "teacher" ? "signIn:signUpTeacher" : "signIn:signUpAdmin")}
        </h1>
      )}
      <CheckedForm className={styles.form} onSubmit={page.clickedCreateAccount}>
        <SignUpFields form={signUp.form} texts={signUpTexts()} />
        <SubmitButton
          testId=":create-account-button"
          instrument="clickCreateAccountButton"
          eventProperties={{ screen: "LoginScreen", role }}
          isBusy={page.busyWith === "signUp"}
          disabled={page.isBusy}
        >
          {t("signIn:createAccount.btnText", { currentRoleDisplayName: page.roleName })}
        </SubmitButton>
      </CheckedForm>
    </>
  );
});

/** The code of the handout tells whose family it is. */
const FamilyCode = observer(function FamilyCode({ page }: { page: LoginController }) {
  const { scanner } = page.signUp;
  return (
    <>
      <h1 className={styles.title}>{t("signIn:scanQrCode")}</h1>
      {scanner.isReading && <CircularProgress className={styles.busy} />}
      {scanner.isShown && <ScannerView scanner={scanner} />}
      {!scanner.isShown && !scanner.isReading && (
        <Button
          variant="contained"
          color="primary"
          size="large"
          fullWidth
          startIcon={<Scan />}
          testId=":scan-qr"
          instrument="clickScanQRCode"
          eventProperties={{ screen: "LoginScreen", role: page.role }}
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
