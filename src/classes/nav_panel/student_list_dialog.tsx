import { reaction } from "mobx";
import { ModalHeader } from "../../console/elements/modal_header";
import { router } from "../../console/router/console_router";
import { openDialog, type OpenDialog } from "../../design/dialogs/open_dialog";
import { ClassNavContentStudents } from "./class_nav_content_students";
import styles from "./student_list_dialog.module.css";

/** On windows without room for the panel of the class its list comes as a dialog. A choice leads to other posts. */
export function openStudentList(
  classId: string,
  showClassList: boolean,
  feedType: string,
  hideFolders = false,
): OpenDialog {
  const list = openDialog(
    () => (
      <>
        <ModalHeader title="Class List" />
        <ClassNavContentStudents {...{ classId, showClassList, feedType, hideFolders }} isDialog />
      </>
    ),
    { name: "classList", maxWidth: "xs", fullWidth: true, paperClassName: styles.list },
  );
  const stop = reaction(
    () => router.location.path,
    () => list.dismiss(),
  );
  void list.closed.then(stop);
  return list;
}
