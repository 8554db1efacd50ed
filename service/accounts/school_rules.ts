import type { Database } from "../database/database";
import { schoolSettings } from "../people/school_settings";

/**
 * Schools decide for some roles how they sign in: with a code from a mail besides the password, or not with a password
 * at all.
 */
export function isRuledBySchool(
  db: Database,
  personId: string,
  rule: "auth_email_2fa_required_roles" | "sso_required_roles",
): boolean {
  const places = db.all<{ role: string; settings: string }>(
    `SELECT role, settings FROM person_role JOIN org ON org_id = scope_id
       WHERE person_id = @personId AND role IN ('org_admin', 'teacher')
     UNION ALL SELECT 'student', settings FROM org_student JOIN org USING (org_id)
       WHERE person_id = @personId AND archive_date IS NULL`,
    { personId },
  );
  return places.some(({ role, settings }) =>
    schoolSettings({ settings }).default_class_settings[rule]?.split(",").includes(role),
  );
}
