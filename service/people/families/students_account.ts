import type { Database } from "../../database/database";
import { refused, type ServiceError } from "../../http/errors";
import { isOnlyStudent } from "../only_student";

/**
 * Whether an account can't be family, as it is a child's own. It often has a parent's address: with another child's family in
 * it, the codes for home would end, and its teacher couldn't help with the password any more. Who has come in by the students'
 * entrance and never went further may still accept what was mailed to them.
 */
export function isStudentsAccount(
  db: Database,
  personId: string,
  { isInvited }: { isInvited: boolean },
): boolean {
  return isOnlyStudent(db, personId) && !(isInvited && isUnused(db, personId));
}

function isUnused(db: Database, personId: string): boolean {
  return !db.has(
    `SELECT 1 FROM present_member WHERE person_id = @personId
     UNION ALL SELECT 1 FROM item_person WHERE person_id = @personId
     UNION ALL SELECT 1 FROM item WHERE author_id = @personId`,
    { personId },
  );
}

/** Names the ways out, as both the sign-in and the sign-up end here. */
export function studentsAccountRefused(): ServiceError {
  return refused(
    "This is a student's account",
    "Please sign up as family with another email address, or ask the teacher to change the student's.",
  );
}
