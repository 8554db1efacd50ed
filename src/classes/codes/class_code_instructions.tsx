/*
 * Fills the shared sign-in steps for classes that use a QR code or an hourly text code. A single
 * load refreshes the class and then fetches the text code. The code travels through `loaded`,
 * while the QR address and the sign-in mode are read from `classDataManager`. Together they decide
 * which steps and buttons appear.
 */
import { observer } from "mobx-react-lite";
import { classDataManager } from "../../console/data/class_data_manager";
import { isMobileWebviewApp } from "../../core/environment/environment";
import { ClassSignInMode } from "../../core/records/enums";
import { useLoaded } from "../../core/store/use_loaded";
import { Button } from "../../design/core/button";
import type { OpenDialog } from "../../design/dialogs/open_dialog";
import { IMAGE_PATHS } from "../../design/pictures/image_paths";
import { openClassCodePoster } from "../printed_sheets";
import { askForTextCode } from "./class_codes";
import { LoginCode, useIsOver } from "./login_code";
import { LoginInstruction, openClassList, SignInInstructions } from "./sign_in_steps";
import styles from "./sign_in_steps.module.css";

interface ClassCodeInstructionsProps {
  dialog: OpenDialog;
  classId: string;
}

/** For classes whose students pick their name on a device that knows the class. */
export default observer(function ClassCodeInstructions({ dialog, classId }: ClassCodeInstructionsProps) {
  // The two requests run in order under one loading state. If refreshing the class fails, no code
  // is asked for and the error ends up in `loaded`.
  const loaded = useLoaded(async () => {
    // A colleague may have changed how the students sign in.
    await classDataManager.load(classId, { fresh: true });
    return askForTextCode(classId);
  });
  // The mode decides on the fourth step: picking a name appears only for
  // `CLASS_CODE_SINGLE_DEVICE`.
  const { qr_code_url, student_sign_in_mode_v2 } = classDataManager.get(classId);
  const { value: code, isLoading } = loaded;
  // There is no end until a code has come, hence the `?.`. A code fetched at 10:00 with an age of
  // 3600 seconds ends at 11:00. Once it is over, the poster button goes, unless a load is running,
  // when it stays but is disabled. After a failed load there is neither a code nor loading, so it
  // is missing as well.
  const isOver = useIsOver(code?.end);
  return (
    <SignInInstructions
      dialog={dialog}
      classId={classId}
      heading="In the class? Follow the sign up instructions below:"
      otherWays="Want students to use Google or email to sign in?"
      buttons={
        <>
          <Button variant="outlined" color="primary" onClick={() => void openClassList(dialog, classId)}>
            Add Students
          </Button>
          {/* It keeps its place while the code comes. */}
          {(isLoading || (code && !isOver)) && !isMobileWebviewApp() && (
            <Button variant="contained" disabled={isLoading} onClick={() => openClassCodePoster(classId)}>
              <span className={styles.onWide}>Print Student Sign In Poster</span>
              <span className={styles.onNarrow}>Print Sign In Poster</span>
            </Button>
          )}
        </>
      }
    >
      <LoginInstruction
        text="3. Scan this code using Kivora’s QR code reader or type in the text code."
        warningText={
          "For security, there is a new text code every hour.\nQR codes do not expire. Never share codes on social media."
        }
      >
        {qr_code_url && <img src={qr_code_url} alt="Class QR Code" width={120} height={120} />}
        <LoginCode loaded={loaded} isRenewable />
      </LoginInstruction>
      {student_sign_in_mode_v2 === ClassSignInMode.CLASS_CODE_SINGLE_DEVICE && (
        <LoginInstruction text="4. Pick your name">
          <img src={IMAGE_PATHS.GRAPHICS.tablet} alt="" />
        </LoginInstruction>
      )}
    </SignInInstructions>
  );
});
