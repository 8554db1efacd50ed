import type { Database } from "../database/database";

/** A school can ask all its teachers for a mailed code at every sign-in. */
export function requiresEmailCode(db: Database, personId: string): boolean {
  return db.has(
    `SELECT 1 FROM person_role JOIN org ON org_id = scope_id
     WHERE person_id = @personId AND role IN ('teacher', 'org_admin')
       AND json_extract(org.settings, '$.email_two_factor_required')`,
    { personId },
  );
}
