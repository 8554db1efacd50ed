import { classDataManager } from "../../console/data/class_data_manager";
import { post } from "../../core/api/request";
import { STUDENT_SEPARATOR, type AddedStudents } from "../../core/records/class_students";
import type { ClassSignInMode } from "../../core/records/enums";
import type { ClassInfo, StudentRecord } from "../../core/records/class_info";

/** All in one request. Rejects when none of them came in. */
export async function addStudents(names: readonly string[], classId: string): Promise<void> {
  const params = { student_names: names.join(STUDENT_SEPARATOR), class_id: classId };
  takeAddedStudents(await post<AddedStudents>("/api/class/bulk_add_students", params));
}

/** The class that all screens share has its new students before anybody hears of them. */
export function takeAddedStudents(reply: AddedStudents): void {
  classDataManager.updateClassInfo(reply.class.class_id, reply.class);
  classDataManager.noteStudentsChange();
}

export function hasSampleStudent(students: readonly StudentRecord[]): boolean {
  return students.some(({ is_sample_student }) => is_sample_student);
}

/** Where students sign in with an account, those who have no address here open another one. */
export function lacksAddresses(students: readonly StudentRecord[] = []): boolean {
  return students.some(
    ({ email, integration_type, is_sample_student }) => !email && !integration_type && !is_sample_student,
  );
}

/** For their teachers. */
export const GIVE_ADDRESSES =
  "Give them their email address, and a password if they don't use Google. Whoever makes a new account instead is in this class twice, with an empty journal.";

/** So few students that screens help with adding some. The sample student doesn't count. */
export function isNewClass(classInfo: Partial<ClassInfo> | null, most: number): boolean {
  const students = classInfo?.students?.objects;
  return students !== undefined && students.length <= most + Number(hasSampleStudent(students));
}

/** Students are signed out by it. */
export function editClassSignInMode(mode: ClassSignInMode, classId: string): Promise<ClassInfo> {
  return classDataManager.edit(classId, { student_sign_in_mode: mode });
}
