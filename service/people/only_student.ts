import type { Database } from "../database/database";

/**
 * Whether somebody is a student and nothing else, for queries that read `person`. Adults learn in classes, too, and what
 * teachers give their students to sign in with must never open a colleague's or an administrator's account.
 */
export const IS_ONLY_STUDENT = `NOT EXISTS (
  SELECT 1 FROM account_role WHERE account_role.person_id = person.person_id AND role != 'student')`;

export function isOnlyStudent(db: Database, personId: string): boolean {
  return db.has(`SELECT 1 FROM person WHERE person_id = @personId AND ${IS_ONLY_STUDENT}`, { personId });
}
