import { accountStore } from "../../core/account/account_store";
import type { SchoolStudent } from "../../core/records/class_students";
import { dialog } from "../../design/dialogs/open_dialog";

/** How administrators change who is at their school. What changed something closes with more than nothing. */

const forAdministrators: typeof dialog = (load, options) => dialog(load, options, accountStore.isAnyAdmin);

const PAGES = { maxWidth: "sm", fullWidth: true, fillsPhones: true } as const;

const existingTeachers = forAdministrators(() => import("./existing_teachers/existing_teachers_dialog"), {
  name: "existingTeachers",
  ...PAGES,
});

/** Those with an account elsewhere. Closes with what became of the pending ones. */
export const openAddExistingTeachers = (orgId: string, firstTab: "pendingTeachers" | "bulkMerge") =>
  existingTeachers({ orgId, firstTab });

/** Closes with true once the teachers are at the school. */
export const openConfirmTransfer = forAdministrators(() => import("./existing_teachers/confirm_transfer"), {
  name: "confirmTransfer",
  ...PAGES,
});

const newClass = forAdministrators(() => import("./new_class/new_school_class_dialog"), {
  name: "newSchoolClass",
  ...PAGES,
});
export const openNewSchoolClass = (orgId: string) => newClass({ orgId });

const newStudent = forAdministrators(() => import("./students/new_student_dialog"), {
  name: "newStudent",
  ...PAGES,
});
export const openNewStudent = (orgId: string) => newStudent({ orgId });

const editStudent = forAdministrators(() => import("./students/edit_student_dialog"), {
  name: "editStudent",
  ...PAGES,
});
export const openEditStudent = (orgId: string, student: SchoolStudent) => editStudent({ orgId, student });

const archiveStudents = forAdministrators(() => import("./archive_students"), {
  name: "archiveStudents",
  maxWidth: "xs",
  fullWidth: true,
});
/** Those who are in no class any more. */
export const openArchiveStudents = (orgId: string) => archiveStudents({ orgId });

const activationMails = forAdministrators(() => import("./activation_mails"), {
  name: "activationMails",
  maxWidth: "xs",
  fullWidth: true,
});
export const openActivationMails = (orgId: string) => activationMails({ orgId });
