import type { Database } from "../database/database";
import type { Tables } from "../database/tables";
import { IS_ONLY_STUDENT } from "./only_student";
import { administersSchoolOf } from "./rights";

/**
 * What lets others in to the students of a class (its codes, those for home and for families, invitations, and devices that
 * came by a code) names the teacher who gave it, and counts while they teach there. What names nobody is the class's own, and
 * outlasts everybody. That is what becomes of it when they leave (the trigger teacher_left), unless others have shut them out:
 * see removeTeacherOf.
 */
const GIVEN = {
  home_code: "giver_id",
  class_code: "giver_id",
  session: "giver_id",
  family_invite: "inviter_id",
};

/** Of what has run out, been answered or never been shown nobody needs a new one. */
const IN_USE: Partial<Record<keyof typeof GIVEN, string>> = {
  class_code: "is_shown AND ifnull(expire_date, 9e99) > @now",
  family_invite: "status = 'pending'",
};

/** Whether others live by what a teacher has given in the class, for queries that read `class_teacher`. */
export const HAS_GIVEN = `(${Object.entries(GIVEN)
  .map(
    ([table, giver]) => `EXISTS (SELECT 1 FROM ${table} AS given
      WHERE given.class_id = class_teacher.class_id AND given.${giver} = class_teacher.person_id
        AND ${IN_USE[table as keyof typeof GIVEN] ?? "true"})`,
  )
  .join(" OR ")})`;

/** For queries that read the table. */
export function isStillGiven(table: keyof typeof GIVEN): string {
  const giver = `${table}.${GIVEN[table]}`;
  return `(${giver} IS NULL OR EXISTS (SELECT 1 FROM class_teacher
    WHERE class_teacher.class_id = ${table}.class_id AND class_teacher.person_id = ${giver}))`;
}

/** A whole school's children hold what its administrators print: that is the school's. */
export function giverOf(db: Database, personId: string, classId: string): string | null {
  return administersSchoolOf(db, personId, classId) ? null : personId;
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
