import { openStudentPicker } from "../../accounts";
import { accountStore } from "../../core/account/account_store";
import type { StudentRecord } from "../../core/records/class_info";

/** On a device that a whole class shares, somebody picks their name first. Nothing when they turn back. */
export async function pickStudent(classId: string | undefined): Promise<StudentRecord | undefined> {
  return classId ? openStudentPicker({ classId }).result : undefined;
}

/** Who likes, comments and draws here: the person who is signed in, else a student of the class. */
export async function getActingPersonId(classId: string | undefined): Promise<string | undefined> {
  return accountStore.personId ?? (await pickStudent(classId))?.person_id;
}
