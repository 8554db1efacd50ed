/*
 * Opens a dialog that points teachers of young classes to the activity library. `welcomeTeacher`
 * first asks whether the person and the class fit, then whether the hint is still due, then
 * whether another dialog is open. Only after that does it note the hint as seen and open its own
 * dialog, whose button leads on to the library.
 */
import { accountSession } from "../../console/account/account_session";
import { addSeenFeatureNux, shouldShowFeatureNux } from "../../console/account/seen_hints";
import { accountStore } from "../../core/account/account_store";
import { NUX_KEYS } from "../../console/constants/hints";
import { ModalHeader } from "../../console/elements/modal_header";
import { classService } from "../../console/navigation/class_service";
import { Button } from "../../design/core/button";
import { DialogContent } from "../../design/core/dialog";
import { dialogStack, openDialog, type OpenDialog } from "../../design/dialogs/open_dialog";
import { drawing } from "../../design/pictures/picture_address";
import { t } from "../../strings";
import styles from "./library_modal.module.css";

/** For these the library has most to offer. */
const GRADES = ["Pre-K", "K", "1", "2", "3", "4", "5"];

/** Tells teachers once that there are activities ready for their class. */
export function welcomeTeacher(): void {
  // The grade must match an entry exactly. A class with grade "6" is left out, and so is one
  // without a grade, which becomes "" here.
  const { KIVORA_LIBRARY_AWARENESS } = NUX_KEYS;
  // Some students and families sign in by the form for teachers.
  const isFor =
    accountStore.isTeacher() &&
    !accountSession.isNewTeacherAccount &&
    GRADES.includes(accountStore.getClassGrade() ?? "");
  if (!isFor || !shouldShowFeatureNux(KIVORA_LIBRARY_AWARENESS)) return;
  // What went wrong comes first, and this the next time.
  if (dialogStack.open.length > 0) return;
  // Noted only after all the returns above: any earlier, the hint would be used up for a teacher
  // who never saw it. Opening it is what counts, even if it is closed without browsing.
  addSeenFeatureNux(KIVORA_LIBRARY_AWARENESS);
  openDialog((dialog) => <LibraryModal dialog={dialog} />, {
    name: "kivoraLibrary",
    maxWidth: "xs",
    fullWidth: true,
  });
}

function LibraryModal({ dialog }: { dialog: OpenDialog }) {
  const browse = () => {
    // Closed first, so that the dialog doesn't stay open over the library page.
    dialog.close();
    classService.openActivityLibraryPage();
  };
  return (
    <>
      <ModalHeader title="Activities for your class" />
      <DialogContent className={styles.content}>
        <img src={drawing("activities_library")} alt="" className={styles.drawing} />
        <p>Kivora's library is full of activities that other teachers have made, ready for your students.</p>
        <Button variant="contained" size="large" fullWidth onClick={browse}>
          {t("signIn:browseClassActivities")}
        </Button>
      </DialogContent>
    </>
  );
}
