import type { Database } from "../database/database";

/**
 * SQL for people whom somebody has added and who have never come, for queries that read `person`: whoever has, did so with a
 * password, a roster or another service.
 */
export const IS_AWAITED = `(email IS NOT NULL AND password_hash IS NULL AND account_type IS NULL AND NOT email_verified
  AND NOT EXISTS (SELECT 1 FROM presence WHERE presence.person_id = person.person_id))`;

export function isAwaited(db: Database, personId: string): boolean {
  return db.has(`SELECT 1 FROM person WHERE person_id = @personId AND ${IS_AWAITED}`, { personId });
}
