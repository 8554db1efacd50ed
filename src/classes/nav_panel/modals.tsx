/*
 * Adds the dialogs of the class panel to the shared modal service, under the names of their
 * functions. Importing the module is what registers them, and the module declaration gives the
 * service matching types. The student list is built here and closes itself when the route's path
 * changes; the folder selector is passed on as it is.
 */
import { reaction } from "mobx";
import { openDialog, type OpenDialog } from "../../console/dialogs/dialog_list";
import { registerModals } from "../../console/dialogs/modal_service";
import { ExitButton } from "../../console/elements/exit_button";
import { ModalHeader } from "../../console/elements/modal_header";
import { services } from "../../console/services";
import { ClassNavContentStudents } from "./class_nav_content_students";
import styles from "./modals.module.css";
import { openFolderSelector } from "./folder_selector";
import { StaffTools } from "./staff_tools";

/** On windows without room for the panel of the class its list comes as a dialog. A choice leads to other posts. */
function openStudentList(classId: string, showClassList: boolean, feedType: string): OpenDialog {
  const list = openDialog(
    (dialog) => (
      <div className={styles.list}>
        <ModalHeader title="Class List">
          <ExitButton onClick={() => dialog.close()} />
        </ModalHeader>
        {services.accountService.isAdmin() && <StaffTools classId={classId} />}
        <ClassNavContentStudents {...{ classId, showClassList, feedType }} />
      </div>
    ),
    { name: "classList", maxWidth: "xs", fullWidth: true },
  );
  // A MobX reaction does not run its effect for the first value, so the list stays open until the
  // path differs from the one it was opened on.
  const stop = reaction(
    () => services.router.location.path,
    () => list.close(),
  );
  // Ends the reaction however the list was closed. Otherwise it would go on watching the router
  // and call close on a list that is gone.
  void list.closed.then(stop);
  return list;
}

/**
 * The keys become the method names on the modal service, so renaming a function here renames it
 * for callers.
 */
const own = { openStudentList, openFolderSelector };

/**
 * Built on typeof own, so a function added to that object is typed on the service without a second
 * edit.
 */
type OwnModals = typeof own & {
  openAddStudentsModal(classId: string): OpenDialog<unknown>;
};

declare module "../../console/dialogs/modal_service" {
  // eslint-disable-next-line typescript/no-empty-object-type
  interface ModalService extends OwnModals {}
}
registerModals(own);
