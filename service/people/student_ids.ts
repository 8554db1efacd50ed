import type { Database } from "../database/database";

export const LONGEST_STUDENT_ID = 200;

/** The name of somebody else whom the school knows by the same number. */
export function holderOfStudentId(...others: Parameters<typeof othersWithStudentId>): string | undefined {
  return othersWithStudentId(...others)[0]?.display_name;
}

export function othersWithStudentId(
  db: Database,
  orgId: string,
  studentId: string,
  personId?: string,
): { person_id: string; display_name: string }[] {
  return db.all(
    // In this order: a school has more students than an ID has owners.
    `SELECT person_id, person.display_name FROM person CROSS JOIN home_school USING (person_id)
     WHERE org_person_id = @studentId AND org_id = @orgId AND person_id IS NOT @personId`,
    { studentId, orgId, personId },
  );
}
