/*
 * Asks for the code of the second step and leaves the rules to `TwoFactorLogin`. Each change of
 * the input goes there by `setCode`; a complete code submits itself, and the button takes the same
 * way. The code is not checked here: it becomes the result with which the dialog closes.
 */
import { observer } from "mobx-react-lite";
import { useEffect, useState } from "react";
import { InputOtp } from "../../console/elements/input_otp";
import { ModalHeader } from "../../console/elements/modal_header";
import { SubmitButton } from "../../console/elements/submit_button";
import { DialogContent } from "../../design/core/dialog";
import { Form } from "../../design/core/form";
import { useText } from "../../strings";
import { ResendLink } from "./resend_link";
import { TwoFactorLogin, type TwoFactorLoginProps } from "./two_factor_login";
import styles from "./two_factor_login_dialog.module.css";

const FIELD = "twoFactorAuthenticationCode";

export default observer(function TwoFactorLoginDialog(props: TwoFactorLoginProps) {
  const t = useText("multiFactorAuth");
  // Made once, at the first drawing. Props that change later don't reach it.
  const [login] = useState(() => new TwoFactorLogin(props));
  // `start` returns its own ending, which React calls on unmount. That stops the timers of the
  // mailed code and a submission still waiting out its 700 ms, so a dialog already gone isn't
  // closed again.
  useEffect(() => login.start(), [login]);
  const { mfaMethod, redactedEmail } = props;
  return (
    <>
      <ModalHeader title={t("multiFactorAuth:verifyTitle")} />
      <DialogContent>
        <Form className={styles.form} onSubmit={login.submitCode}>
          <p>{t(`multiFactorAuth:verifyMessage.${mfaMethod}`, { email: redactedEmail })}</p>
          <InputOtp
            fullWidth
            id={FIELD}
            name={FIELD}
            inputClassName={styles.code}
            disabled={login.isSubmitting}
            onChange={login.setCode}
            onComplete={login.submitCode}
          />
          <SubmitButton isBusy={login.isSubmitting} disabled={login.isSubmitDisabled}>
            {t("multiFactorAuth:submitCode")}
          </SubmitButton>
          {login.mailedCode && <ResendLink mailedCode={login.mailedCode} />}
        </Form>
      </DialogContent>
    </>
  );
});
