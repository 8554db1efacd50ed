import type { Database } from "../../database/database";

/**
 * Whether a class is open to families, for queries that read `class`. A school may decide it for all its classes;
 * each keeps its own choice beside that, for the day when teachers decide again.
 */
export const IS_OPEN_TO_FAMILIES = `coalesce(
  (SELECT json_extract(org.settings, '$.default_class_settings.parent_access_enabled') FROM org
   WHERE org.org_id = class.org_id),
  json_extract(class.settings, '$.parent_access'), 1)`;

export function isOpenToFamilies(db: Database, classId: string): boolean {
  return db.has(`SELECT 1 FROM class WHERE class_id = @classId AND ${IS_OPEN_TO_FAMILIES}`, { classId });
}

/**
 * Before a school begins or ceases to decide: classes without a choice of their own keep as theirs what holds for them now.
 * Otherwise those that were made while it kept families out would open at once, before their teachers are ready.
 */
export function keepFamilyAccess(db: Database, orgId: string): void {
  db.run(
    `UPDATE class SET settings = json_set(settings, '$.parent_access', json(iif(${IS_OPEN_TO_FAMILIES}, 'true', 'false')))
     WHERE org_id = @orgId AND json_extract(settings, '$.parent_access') IS NULL`,
    { orgId },
  );
}
