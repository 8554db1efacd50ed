import { accountStore } from "../../core/account/account_store";
import { dialog } from "../../design/dialogs/open_dialog";

/** How administrators change who is at their school. What changed something closes with more than nothing. */

const forAdministrators: typeof dialog = (load, options) => dialog(load, options, accountStore.isAnyAdmin);

const PAGES = { maxWidth: "sm", fillsPhones: true } as const;

/** Those with an account elsewhere. */
export const openAddExistingTeachers = forAdministrators(
  () => import("./existing_teachers/existing_teachers_dialog"),
  { name: "existingTeachers", ...PAGES },
);

/** Closes with true once the teachers are at the school. */
export const openConfirmTransfer = forAdministrators(() => import("./existing_teachers/confirm_transfer"), {
  name: "confirmTransfer",
  ...PAGES,
});

export const openNewSchoolClass = forAdministrators(() => import("./new_class/new_school_class_dialog"), {
  name: "newSchoolClass",
  ...PAGES,
});

export const openNewStudent = forAdministrators(() => import("./students/new_student_dialog"), {
  name: "newStudent",
  ...PAGES,
});

export const openEditStudent = forAdministrators(() => import("./students/edit_student_dialog"), {
  name: "editStudent",
  ...PAGES,
});

/** Those who are in no class any more. */
export const openArchiveStudents = forAdministrators(() => import("./archive_students"), {
  name: "archiveStudents",
  maxWidth: "xs",
});

export const openActivationMails = forAdministrators(() => import("./activation_mails"), {
  name: "activationMails",
  maxWidth: "xs",
});
