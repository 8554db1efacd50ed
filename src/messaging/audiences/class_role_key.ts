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

/** One for each class, with all its chosen roles. */
export function classRoleKeysToClassRecipients(keys: readonly ClassRoleKey[]): ClassRecipient[] {
  const roles = new Map<string, ClassRecipientRole[]>();
  for (const { classFilter, role } of keys) {
    roles.set(classFilter.id, [...(roles.get(classFilter.id) ?? []), role]);
  }
  return Array.from(roles, ([classId, chosen]) => ({ classId, roles: chosen }));
}
