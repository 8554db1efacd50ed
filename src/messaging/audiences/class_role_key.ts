import { accountStore } from "../../core/account/account_store";
import { t } from "../../strings";
import type { ClassRecipientRole } from "../graphql/enums";
import type { ClassRecipient } from "../graphql/records";

/** A class that one may write to. */
export interface DirectoryClass {
  id: string;
  className: string;
  /** "Pre-K", "K", "1" to "12", or "other". */
  gradeLevel?: string | null;
  iconUrl?: string | null;
  themeColor?: string | null;
  /** With whom in the class one may start a conversation. */
  canInitiateConversation?: readonly ClassRecipientRole[] | null;
  familyIdsCount?: number;
  studentIdsCount?: number;
  teacherIdsCount?: number;
  teachers?: readonly { id: string; displayName: string }[];
}

/** The teachers, the students or the families of a class, chosen as recipients. Stored with drafts. */
export interface ClassRoleKey {
  __typename: "ClassRoleKey";
  classFilter: DirectoryClass;
  role: ClassRecipientRole;
}

const ROLE_NAMES = {
  TEACHER: "common:teachers",
  FAMILY: "common:familyMembers",
  STUDENT: "common:students",
} as const;

export const roleName = (role: ClassRecipientRole): string => t(ROLE_NAMES[role]);

/** Who teaches these classes beside the signed-in person. */
export function coteachersOf(keys: readonly ClassRoleKey[]): { id: string; displayName: string }[] {
  const teachers = new Map(
    keys.flatMap(({ classFilter }) => classFilter.teachers?.map((one) => [one.id, one] as const) ?? []),
  );
  teachers.delete(accountStore.authUser?.person_id ?? "");
  return [...teachers.values()];
}

/** One for each class, with all its chosen roles. */
export function classRoleKeysToClassRecipients(keys: readonly ClassRoleKey[]): ClassRecipient[] {
  const roles = new Map<string, ClassRecipientRole[]>();
  for (const { classFilter, role } of keys) {
    roles.set(classFilter.id, [...(roles.get(classFilter.id) ?? []), role]);
  }
  return Array.from(roles, ([classId, chosen]) => ({ classId, roles: chosen }));
}
