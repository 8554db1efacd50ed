import type { Database } from "../database/database";

/**
 * Schools decide for some roles how they sign in: with a code from a mail besides the password, or not with a password
 * at all.
 */
export function isRuledBySchool(
  db: Database,
  personId: string,
  rule: "auth_email_2fa_required_roles" | "sso_required_roles",
): boolean {
  return db.has(
    `SELECT 1 FROM org JOIN (
       SELECT scope_id AS org_id, role FROM person_role
         WHERE person_id = @personId AND role IN ('org_admin', 'teacher')
       UNION ALL SELECT org_id, 'student' FROM org_student WHERE person_id = @personId AND archive_date IS NULL
     ) USING (org_id)
     WHERE instr(',' || json_extract(settings, '$.default_class_settings.' || @rule) || ',', ',' || role || ',')`,
    { personId, rule },
  );
}
