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
