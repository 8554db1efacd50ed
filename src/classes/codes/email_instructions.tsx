import { observer } from "mobx-react-lite";
import { useEffect, useState } from "react";
import { Button } from "../../design/core/button";
import { CircularProgress } from "../../design/core/circular_progress";
import type { OpenDialog } from "../../design/dialogs/open_dialog";
import { IMAGE_PATHS } from "../../design/pictures/image_paths";
import { openInviteStudentEmailInstructions } from "./dialogs";
import { LoginCode } from "./login_code";
import { joinCodeOf } from "./shown_code";
import { LoginInstruction, openClassList, SignInInstructions } from "./sign_in_steps";
import styles from "./sign_in_steps.module.css";

interface EmailInstructionsProps {
  dialog: OpenDialog;
  classId: string;
}

/** For classes whose students have accounts of their own. */
export default observer(function EmailInstructions({ dialog, classId }: EmailInstructionsProps) {
  const [shown] = useState(() => joinCodeOf(classId));
  useEffect(() => {
    void shown.loadWithClass(classId);
  }, [classId, shown]);
  const { code, isLoading } = shown;
  return (
    <SignInInstructions
      dialog={dialog}
      classId={classId}
      heading="Students have email addresses? Follow the instructions below:"
      otherWays="Want students to scan a QR code or type a text code to sign in?"
      buttons={
        <>
          <Button variant="outlined" color="primary" onClick={() => void openClassList(dialog, classId)}>
            Edit Students
          </Button>
          {(isLoading || code) && (
            <Button
              variant="contained"
              color="primary"
              disabled={isLoading}
              onClick={() =>
                code && openInviteStudentEmailInstructions({ code: code.text, expDate: code.end })
              }
            >
              <span className={styles.onWide}>Email Students with Instructions</span>
              <span className={styles.onNarrow}>Email Instructions</span>
            </Button>
          )}
        </>
      }
    >
      <LoginInstruction
        text="3. Type in this code to join your class. Students will only use this code once."
        warningText={"For security, there is a new code every 7 days.\nNever share codes on social media."}
      >
        {isLoading ? <CircularProgress /> : <LoginCode code={code?.text} expirationDate={code?.end} />}
      </LoginInstruction>
      <LoginInstruction text="4. Sign in with your Google account or create an account with your email address and password.">
        <img src={IMAGE_PATHS.GRAPHICS.chromebook} alt="" />
      </LoginInstruction>
    </SignInInstructions>
  );
});
