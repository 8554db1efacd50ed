/*
 * Runs the dialog in which the students of a post are chosen. The controller, made once per
 * opening, loads the class and the groups, holds the tagged students and saves them. The ticks get
 * that state from it directly, and the check button submits what it holds. Until the class is
 * there, and again during saving, a waiting sign replaces the ticks.
 */
import { observer } from "mobx-react-lite";
import { useEffect, useState } from "react";
import { ModalHeader } from "../../console/elements/modal_header";
import { CheckButton } from "../../console/elements/square_buttons";
import { APPROVAL_STATUS } from "../../core/records/enums";
import { DialogContent } from "../../design/core/dialog";
import type { OpenDialog } from "../../design/dialogs/open_dialog";
import { Waiting } from "../making/waiting";
import type { Post } from "../records/posts";
import { ManageTaggedStudentsController } from "./manage_tagged_students_controller";
import { StudentTicks } from "../../console/elements/student_ticks";
import styles from "./tagging.module.css";

interface TaggedStudentsEditorProps {
  item: Post;
  /** The journal on show no longer holds the post. */
  onLeftFeed?: () => void;
  dialog: OpenDialog;
}

export default observer(function TaggedStudentsEditor(props: TaggedStudentsEditorProps) {
  const { item, onLeftFeed, dialog } = props;
  // Later changes of the props do not reach the controller, as the initializer runs once.
  const [controller] = useState(() => new ManageTaggedStudentsController(item, onLeftFeed, dialog));
  useEffect(() => {
    void controller.start();
  }, [controller]);
  // These are read during the render so that the observer draws again when one of them changes.
  // Only classInfo decides whether the ticks can be shown.
  const { classInfo, keptStudentId, saving, studentGroups, taggedStudents } = controller;
  return (
    <>
      <ModalHeader
        title="Select Students"
        endButton={
          <CheckButton
            disabled={!classInfo || saving.isBusy}
            onClick={() => void controller.submitNewTags()}
          />
        }
      />
      <DialogContent className={styles.ground}>
        {classInfo && !saving.isBusy ? (
          <StudentTicks
            {...{ classInfo, taggedStudents, studentGroups, keptStudentId }}
            isForDraft={item.approval_status === APPROVAL_STATUS.DRAFT}
          />
        ) : (
          <Waiting>{saving.isBusy ? "Saving..." : undefined}</Waiting>
        )}
      </DialogContent>
    </>
  );
});
