import type { Database } from "../database/database";

export const LONGEST_STUDENT_ID = 200;

/** The name of somebody else whom the school knows by the same number. */
export function holderOfStudentId(
  db: Database,
  orgId: string,
  studentId: string,
  personId?: string,
): string | undefined {
  return db.get<{ display_name: string }>(
    // In this order: a school has more students than an ID has owners.
    `SELECT person.display_name FROM person CROSS JOIN home_school USING (person_id)
     WHERE org_person_id = @studentId AND org_id = @orgId AND person_id IS NOT @personId`,
    { studentId, orgId, personId },
  )?.display_name;
}
