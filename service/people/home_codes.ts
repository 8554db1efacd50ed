import { randomText, READABLE } from "../secrets";
import { IS_ONLY_STUDENT } from "./only_student";
import type { Service } from "../service";
import { endSession } from "../sessions";

const LENGTH = 10;
/** Every sheet brings new codes, and those of earlier sheets go on working. */
const MOST_CODES = 50;

/** Children type codes in small letters and with blanks. The key lies outside of the database. */
function hash({ secrets }: Service, code: string): string {
  return secrets.sign(`home code ${code.replace(/\s/g, "").toUpperCase()}`);
}

export function newHomeCode(service: Service, personId: string): string {
  const code = randomText(LENGTH, READABLE);
  keepHomeCode(service, personId, code);
  service.db.run(
    `DELETE FROM home_code WHERE person_id = @personId AND rowid NOT IN (
       SELECT rowid FROM home_code WHERE person_id = @personId ORDER BY rowid DESC LIMIT @most)`,
    { personId, most: MOST_CODES },
  );
  return code;
}

export function keepHomeCode(service: Service, person_id: string, code: string): void {
  service.db.put("home_code", { code_hash: hash(service, code), person_id, create_date: service.now() });
}

/** Whose code it is, as long as they are in a class. */
export function findHomeCode(service: Service, typed: string): string | undefined {
  return service.db.get<{ person_id: string }>(
    `SELECT person_id FROM home_code JOIN person USING (person_id)
     WHERE code_hash = @hash AND ${IS_ONLY_STUDENT} AND EXISTS (
       SELECT 1 FROM class_student JOIN class USING (class_id)
       WHERE class_student.person_id = home_code.person_id AND archive_date IS NULL)`,
    { hash: hash(service, typed) },
  )?.person_id;
}

/**
 * Somebody else may know them: whoever came in with one has to leave, too, and so has the account of a learning platform
 * that they have linked meanwhile.
 */
export function endHomeCodes(service: Service, personId: string): void {
  const { db } = service;
  if (db.run("DELETE FROM home_code WHERE person_id = @personId", { personId })) {
    db.run("DELETE FROM lms_user WHERE person_id = @personId", { personId });
  }
  const sessionIds = db.column(
    "SELECT session_id FROM session WHERE person_id = @personId AND method IN ('home_learning', 'lms')",
    { personId },
  );
  for (const sessionId of sessionIds) endSession(service, sessionId);
}
