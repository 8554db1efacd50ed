import { accountStore } from "../../core/account/account_store";
import { get } from "../../core/api/request";
import { ClassSignInMode } from "../../core/records/enums";

/**
 * Whose work may be offered here: that of the person who is signed in, and on a device that a class shares what nobody has
 * put a name to. A device that still waits for its student's name is nobody's.
 */
export function whoIsHere(): string | undefined {
  const { personId, authClass } = accountStore;
  if (personId) return personId;
  const isShared = authClass?.student_sign_in_mode === ClassSignInMode.CLASS_CODE_SHARED_DEVICE;
  return isShared ? authClass!.class_id : undefined;
}

/** The device of one student, who is yet to give their name: their home asks for it. */
export function awaitsName(): boolean {
  return accountStore.isClassCodeSharedStudent() && !whoIsHere();
}

/** Whose a post is while it is made. On a shared device a student may have given their name for this one. */
export function authorOf(studentId?: string): string | undefined {
  return accountStore.personId ?? studentId ?? whoIsHere();
}

/**
 * Its author has left the class, or the class them. The device of a class knows none of their others, so it asks. What is made
 * for messages and activities has no class.
 */
export async function isClassLost({ classId }: { classId: string }): Promise<boolean> {
  const { authUser, authClass } = accountStore;
  if (!authUser || !classId.startsWith("class")) return false;
  if (accountStore.canAccessToClass(classId) || accountStore.canAccessToClassStudent(classId)) return false;
  if (!authClass) return true;
  const params = { class_id: classId };
  const reply = get<{ has_left: boolean }>("/api/item/has_left_class", params, { movesNobody: true });
  return reply.then(
    ({ has_left }) => has_left,
    () => false,
  );
}
