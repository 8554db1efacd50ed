import { accountStore } from "../../../core/account/account_store";
import { dialog } from "../../../design/dialogs/open_dialog";

const newTeacher = dialog(
  () => import("./new_teacher_dialog"),
  { name: "newTeacher", maxWidth: "sm", fillsPhones: true },
  accountStore.isAnyAdmin,
);

/** Closes with the teacher. `skipsClasses` is for callers who have a class for them. */
export const openAddTeacher = (orgId: string, skipsClasses = false) => newTeacher({ orgId, skipsClasses });
