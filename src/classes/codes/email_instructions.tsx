/*
 * Fills the shared sign-in steps for classes whose students use their own email accounts. One load
 * refreshes the class and then fetches the join code. That code is shown in the third step and,
 * with its end date, is handed to the dialog that invites students by mail.
 */
import { observer } from "mobx-react-lite";
import { classDataManager } from "../../console/data/class_data_manager";
import { useLoaded } from "../../core/store/use_loaded";
import { Button } from "../../design/core/button";
import type { OpenDialog } from "../../design/dialogs/open_dialog";
import { IMAGE_PATHS } from "../../design/pictures/image_paths";
import { askForJoinCode } from "./class_codes";
import { openInviteStudentEmailInstructions } from "./dialogs";
import { LoginCode } from "./login_code";
import { LoginInstruction, openClassList, SignInInstructions } from "./sign_in_steps";
import styles from "./sign_in_steps.module.css";

interface EmailInstructionsProps {
  dialog: OpenDialog;
  classId: string;
}

/** For classes whose students have accounts of their own. */
export default observer(function EmailInstructions({ dialog, classId }: EmailInstructionsProps) {
  // The class is refreshed before the code is asked for, and both share one loading state. A
  // failure in either leaves `loaded` without a new code.
  const loaded = useLoaded(async () => {
    // A colleague may have changed how the students sign in.
    await classDataManager.load(classId, { fresh: true });
    // The service gives the end as seconds since 1970, which `askForJoinCode` multiplies by 1000
    // for `Date`: 86400 becomes 2 January 1970, UTC. The result serves both `LoginCode` and the
    // invitation.
    return askForJoinCode(classId);
  });
  // These two steer the mail button: disabled while loading, usable once there is a code, and
  // absent if the load failed without one.
  const { value: code, isLoading } = loaded;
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
        <LoginCode loaded={loaded} />
      </LoginInstruction>
      <LoginInstruction text="4. Sign in with your Google account or create an account with your email address and password.">
        <img src={IMAGE_PATHS.GRAPHICS.chromebook} alt="" />
      </LoginInstruction>
    </SignInInstructions>
  );
});
