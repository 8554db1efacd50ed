import type { Database } from "../database/database";
import { isOnlyStudent } from "./only_student";
import { personSettings } from "./person_settings";
import { personRow } from "./rows";

/**
 * Whether somebody has only looked in by the students' entrance, with Google: they have nothing yet, and no password either.
 * Many who press "I'm a Student" there are none, or a child whose class knows them by another address.
 */
export function isUntouchedStudent(db: Database, personId: string): boolean {
  return isOnlyStudent(db, personId) && isUntouched(db, personId);
}

/** Who has gone on by another entrance may have pressed the wrong one only then. */
export function maySwitchEntrance(db: Database, personId: string): boolean {
  const hasSwitched = personSettings(personRow(db, personId)!).began_as_student === true;
  return (hasSwitched || isOnlyStudent(db, personId)) && isUntouched(db, personId);
}

function isUntouched(db: Database, personId: string): boolean {
  return !db.has(
    `SELECT 1 FROM person WHERE person_id = @personId
       AND (password_hash IS NOT NULL OR account_type IS NOT NULL OR school_record_id IS NOT NULL)
     UNION ALL SELECT 1 FROM class_member WHERE person_id = @personId
     UNION ALL SELECT 1 FROM org_student WHERE person_id = @personId
     UNION ALL SELECT 1 FROM person_role WHERE person_id = @personId
       AND (scope_id != '' OR role NOT IN ('student', 'teacher', 'parent', 'org_admin'))
     UNION ALL SELECT 1 FROM family WHERE @personId IN (parent_id, child_id)
     UNION ALL SELECT 1 FROM lms_user WHERE person_id = @personId
     UNION ALL SELECT 1 FROM item WHERE author_id = @personId
     UNION ALL SELECT 1 FROM activity WHERE author_id = @personId`,
    { personId },
  );
}
