/*
 * Lays out the dialog that explains how students sign in, as a frame that the different sign-in
 * modes fill. It supplies the title, the first two steps and the link for changing the mode; the
 * caller adds the heading, the remaining steps and the buttons. Both ways out of it, to the home
 * learning codes and to the class settings, dismiss the dialog before opening the next place. A
 * separate helper hides the dialog while the class list is open.
 */
import type { ReactNode } from "react";
import { accountSession } from "../../console/account/account_session";
import { ModalHeader } from "../../console/elements/modal_header";
import { navService } from "../../console/navigation/nav_service";
import { isMobileWebviewApp } from "../../core/environment/environment";
import { DialogActions, DialogContent } from "../../design/core/dialog";
import { Link } from "../../design/core/link";
import type { OpenDialog } from "../../design/dialogs/open_dialog";
import { IMAGE_PATHS } from "../../design/pictures/image_paths";
import { openManageClassModal } from "../dialogs";
import { openAddStudentsModal } from "../students/dialogs";
import { HomeLearningBanner } from "./home_learning/home_learning_banner";
import styles from "./sign_in_steps.module.css";

interface SignInInstructionsProps {
  dialog: OpenDialog;
  classId: string;
  /**
   * Stands above the steps, below the banner where there is one.
   */
  heading: string;
  /** The steps after the first two, which are the same for all classes. */
  children: ReactNode;
  /** Leads to the other ways to sign in. */
  otherWays: string;
  /**
   * Placed in the row of actions at the bottom; the frame adds none of its own.
   */
  buttons: ReactNode;
}

/** How the students of a class get in, step by step, to read out or to show. */
export function SignInInstructions(props: SignInInstructionsProps) {
  const { dialog, classId, heading, children, otherWays, buttons } = props;
  // Both must hold: the page runs outside the mobile app's web view, and the account may generate
  // these codes. Otherwise the banner is left out.
  const offersHomeCodes = !isMobileWebviewApp() && accountSession.canGenerateHomeStudentLoginCodes;
  return (
    <>
      <ModalHeader title="Get Students Signed In" />
      <DialogContent className={styles.content}>
        {offersHomeCodes && (
          <HomeLearningBanner
            onPressHomeLearningBanner={() => {
              dialog.dismiss();
              navService.goToPath("/home-learning/");
            }}
          />
        )}
        <h3 className={styles.heading}>{heading}</h3>
        <ol className={styles.steps}>
          <LoginInstruction
            text={`1. Open the Kivora Learner app on iOS or Android. Or go to ${location.host} on any computer in Chrome or Firefox browser.`}
          >
            <img src={IMAGE_PATHS.GRAPHICS.devices_3x} alt="" />
          </LoginInstruction>
          <LoginInstruction text="2. Choose I’m a Student.">
            <img src={IMAGE_PATHS.GRAPHICS.select_student_button} alt="" />
          </LoginInstruction>
          {children}
        </ol>
        <p className={styles.otherWays}>
          {otherWays}{" "}
          <Link
            onClick={() => {
              // Dismissed first, so the settings don't open on top of instructions that a new mode
              // would make outdated.
              dialog.dismiss();
              openManageClassModal("edit_sign_in_mode", classId);
            }}
          >
            Change sign in mode
          </Link>
        </p>
      </DialogContent>
      <DialogActions className={styles.buttons}>{buttons}</DialogActions>
    </>
  );
}

interface LoginInstructionProps {
  text: string;
  /**
   * Drawn as a second paragraph below the text; without it there is no empty paragraph.
   */
  warningText?: string;
  /** The picture, and what else one needs for the step. */
  children: ReactNode;
}

/**
 * Exported so that callers can build their further steps in the same layout as the first two, with
 * the picture beside the words.
 */
export function LoginInstruction({ text, warningText, children }: LoginInstructionProps) {
  return (
    <li className={styles.step}>
      <div className={styles.picture}>{children}</div>
      <div>
        <p>{text}</p>
        {warningText && <p className={styles.warning}>{warningText}</p>}
      </div>
    </li>
  );
}

/** The class list lies in front until it is closed. */
export async function openClassList(dialog: OpenDialog, classId: string): Promise<void> {
  // Hidden, not dismissed, so the same dialog can come back afterwards.
  dialog.isHidden = true;
  // Waits for the list to be closed, not just opened; without the await the dialog would show
  // again at once.
  await openAddStudentsModal({ classId }).closed;
  dialog.isHidden = false;
}
