import { orTell } from "../../console/alerts/or_tell";
import { ADD_STUDENTS_NUX_THRESHOLDS } from "../../console/constants/hints";
import { classDataManager } from "../../console/data/class_data_manager";
import { watchPlace } from "../../console/router/watch_place";
import { accountStore } from "../../core/account/account_store";
import { ClassSignInMode } from "../../core/records/enums";
import type { ClassInfo } from "../../core/records/class_info";
import { LatestOnly } from "../../core/utils/latest_only";
import { dialog } from "../../design/dialogs/open_dialog";
import {
  openClassCodeInstructions,
  openEmailInstructions,
  openLoginInstructionsModal,
} from "../codes/dialogs";
import { isNewClass } from "./add_students";

const openFirstStudents = dialog(() => import("./first_run/first_students_dialog"), {
  name: "firstStudents",
  maxWidth: "sm",
});

/** Helps a new class to its first students, and goes on with how they sign in. */
export async function openAddStudentNuxModal(classId: string): Promise<void> {
  const mode = await openFirstStudents({ classId }).result;
  if (mode === ClassSignInMode.ACCOUNT_SIGN_IN) openEmailInstructions({ classId });
  else if (mode) openClassCodeInstructions({ classId });
}

const presses = new LatestOnly();

/** For what opens by a press and depends on the whole class. Nothing once somebody has pressed again, or gone on. */
export async function loadPressedClass(classId: string): Promise<ClassInfo | undefined> {
  const isHere = watchPlace();
  const isLatest = presses.start();
  const classInfo = await orTell(classDataManager.load(classId));
  return isLatest() && isHere() ? classInfo : undefined;
}

/** With a class that has begun, teachers need its sign-in more often than new students: the list is one press away. */
export async function openAddStudents(classId: string): Promise<void> {
  const classInfo = await loadPressedClass(classId);
  if (!classInfo) return;
  if (isIntroductionDue(classInfo)) await openAddStudentNuxModal(classId);
  else openLoginInstructionsModal(classId);
}

/** Schools add their students themselves. */
export function isIntroductionDue(classInfo: Partial<ClassInfo>): boolean {
  return (
    !accountStore.isOrgTeacher() && isNewClass(classInfo, ADD_STUDENTS_NUX_THRESHOLDS.addStudentsModalNux)
  );
}

/** The students of a class, to add, change and remove. */
export const openAddStudentsModal = dialog(() => import("./class_list/class_list_dialog"), {
  name: "manageStudents",
  maxWidth: "sm",
  fillsPhones: true,
});

/** The students of a school, to choose some for the class. Closes with what came of it. */
export const openSchoolDirectory = dialog(() => import("./directory/school_directory_dialog"), {
  name: "schoolDirectory",
  maxWidth: "lg",
  fillsPhones: true,
});

/** For a student whom a teacher has looked up by an id or address. Closes with their id once they are in the class. */
export const openClassStudent = dialog(() => import("./class_student/class_student_dialog"), {
  name: "classStudent",
  maxWidth: "xs",
});

/** For a student whom that list lacks. */
export const openNewSchoolStudent = dialog(() => import("./directory/new_school_student_dialog"), {
  name: "newSchoolStudent",
  maxWidth: "xs",
});

export const openManageStudentGroupsModal = dialog(() => import("./groups/student_groups_dialog"), {
  name: "manageStudentGroups",
  fillsPhones: true,
});

/** Two accounts of one child. The first one stays; closes with true once the merge has begun. */
export const openMergeStudents = dialog(() => import("./merge_students/merge_students_dialog"), {
  name: "mergeStudents",
  maxWidth: "md",
  fillsPhones: true,
  closesOnEscape: false,
});
