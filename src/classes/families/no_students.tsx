/*
 * Tells that a class has no students yet and offers to add some. It adds nobody itself but reports
 * the choice to whoever opened the dialog.
 */
import { ExitButton } from "../../console/elements/exit_button";
import { Button } from "../../design/core/button";
import { DialogContent, DialogTitle } from "../../design/core/dialog";
import type { OpenDialog } from "../../design/dialogs/open_dialog";
import { ImageAssets } from "../../design/pictures/image_assets";
import styles from "./no_students.module.css";

/** Before there are students, nobody can be their family. */
export default function NoStudents({ dialog }: { dialog: OpenDialog<true> }) {
  // The exit button dismisses the dialog without a value, the other closes it with true. Whoever
  // opens it must act on true, or the press on "Add Students" does no more than close the dialog.
  return (
    <>
      <ExitButton
        testId=":no-students-in-class-exit-button"
        className={styles.exit}
        onClick={() => dialog.dismiss()}
      />
      <DialogContent className={styles.words}>
        <img src={ImageAssets.Icons.students_in_class} alt="" />
        <DialogTitle>
          There Aren't Any Students
          <br />
          in Your Class Yet!
        </DialogTitle>
        <p>Add students first and then invite their families.</p>
        <Button
          variant="contained"
          testId=":no-students-in-class-add-students"
          onClick={() => dialog.close(true)}
        >
          Add Students
        </Button>
      </DialogContent>
    </>
  );
}
