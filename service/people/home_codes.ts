import type { Tables } from "../database/tables";
import { randomText, READABLE } from "../secrets";
import { openHomeCode } from "./given";
import type { Service } from "../service";
import { endSessions } from "../sessions";

const LENGTH = 10;
/** Every sheet brings new codes, and those of earlier sheets go on working. */
const MOST_CODES = 50;

/** Children type codes in small letters and with blanks. The key lies outside of the database. */
function hash({ secrets }: Service, code: string): string {
  return secrets.sign(`home code ${code.replace(/\s/g, "").toUpperCase()}`);
}

export function newHomeCode(
  service: Service,
  personId: string,
  classId: string,
  giver_id: string | null = null,
): string {
  const code = randomText(LENGTH, READABLE);
  keepHomeCode(service, { person_id: personId, class_id: classId, giver_id }, code);
  // Whoever came by one goes with it.
  service.db.run(
    `DELETE FROM home_code WHERE person_id = @personId AND rowid NOT IN (
       SELECT rowid FROM home_code WHERE person_id = @personId ORDER BY rowid DESC LIMIT @most)
     AND NOT EXISTS (SELECT 1 FROM session WHERE session.person_id = @personId AND home_code = code_hash)`,
    { personId, most: MOST_CODES },
  );
  return code;
}

export function keepHomeCode(service: Service, holder: Partial<Tables["home_code"]>, code: string): void {
  service.db.put("home_code", { ...holder, code_hash: hash(service, code), create_date: service.now() });
}

/** Whose code it is, as long as they are in a class. */
export function findHomeCode(service: Service, typed: string): Tables["home_code"] | undefined {
  const { db } = service;
  const code = openHomeCode(db, hash(service, typed));
  const isInClass = db.has(
    `SELECT 1 FROM class_student JOIN class USING (class_id) WHERE person_id = @personId AND archive_date IS NULL`,
    { personId: code?.person_id },
  );
  return isInClass ? code : undefined;
}

/**
 * Somebody else may know them: whoever came in with one has to leave, too, and so has the account of a learning platform
 * that they have linked meanwhile.
 */
export function endHomeCodes(service: Service, personId: string): void {
  const { db } = service;
  if (db.remove("home_code", { person_id: personId })) db.remove("lms_user", { person_id: personId });
  endSessions(service, "person_id = @personId AND method IN ('home_learning', 'lms')", { personId });
}
