import type { Database } from "../database/database";
import type { Tables } from "../database/tables";
import { IS_ONLY_STUDENT } from "./only_student";
import { administersSchoolOf } from "./rights";

/**
 * What lets others in to the students of a class (its codes, those for home and for families, invitations, and devices that
 * came by a code) names the teacher who gave it, and counts while they teach the class or belong to its school. So nobody has
 * to end it. What names nobody is the class's own, and outlasts everybody.
 */
const GIVEN = {
  home_code: "giver_id",
  class_code: "giver_id",
  session: "giver_id",
  family_invite: "inviter_id",
};

/** For queries that read the table. */
export function isStillGiven(table: keyof typeof GIVEN): string {
  const giver = `${table}.${GIVEN[table]}`;
  return `(${giver} IS NULL OR EXISTS (SELECT 1 FROM class_giver
    WHERE class_giver.class_id = ${table}.class_id AND class_giver.person_id = ${giver}))`;
}

/** A whole school's children hold what its administrators print: that is the school's. */
export function giverOf(db: Database, personId: string, classId: string): string | null {
  return administersSchoolOf(db, personId, classId) ? null : personId;
}

/**
 * Whoever goes by themselves hands their classes over, with all that they have given there. What a school's own teachers
 * have given goes on as long as they belong to it.
 */
export function handOver(db: Database, personId: string, classId?: string): void {
  for (const [table, giver] of Object.entries(GIVEN)) {
    db.run(
      `UPDATE ${table} SET ${giver} = NULL WHERE ${giver} = @personId AND class_id IN (
         SELECT class_id FROM class_teacher JOIN class USING (class_id)
         WHERE person_id = @personId AND class_id = ifnull(@classId, class_id)
           AND NOT EXISTS (SELECT 1 FROM person_role WHERE person_id = @personId AND scope_id = org_id))`,
      { personId, classId },
    );
  }
}

/**
 * A student's code for home, as long as it opens their account: while the class that gave it, or its school, looks after
 * them, and they are nothing but a student. Whoever came by it stays as long.
 */
export function openHomeCode(db: Database, codeHash: string): Tables["home_code"] | undefined {
  return db.get(
    `SELECT home_code.* FROM home_code JOIN person USING (person_id)
     WHERE code_hash = @codeHash AND ${isStillGiven("home_code")} AND ${IS_ONLY_STUDENT}
       AND (home_code.class_id IS NULL OR EXISTS (
         SELECT 1 FROM home_class JOIN class USING (class_id)
         WHERE home_class.person_id = home_code.person_id AND (class_id = home_code.class_id
           OR org_id = (SELECT org_id FROM class AS giver WHERE giver.class_id = home_code.class_id))))`,
    { codeHash },
  );
}
