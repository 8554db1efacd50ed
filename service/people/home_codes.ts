import { randomText, READABLE } from "../secrets";
import { isOpenAtHome } from "./rights";
import type { Service } from "../service";
import { endSessions } from "../sessions";

const LENGTH = 10;
/** Every sheet brings new codes, and those of earlier sheets go on working. */
const MOST_CODES = 50;

/** Children type codes in small letters and with blanks. The key lies outside of the database. */
function hash({ secrets }: Service, code: string): string {
  return secrets.sign(`home code ${code.replace(/\s/g, "").toUpperCase()}`);
}

export function newHomeCode(service: Service, personId: string, classId: string, giverId?: string): string {
  const code = randomText(LENGTH, READABLE);
  keepHomeCode(service, { person_id: personId, class_id: classId, giver_id: giverId }, code);
  service.db.run(
    `DELETE FROM home_code WHERE person_id = @personId AND rowid NOT IN (
       SELECT rowid FROM home_code WHERE person_id = @personId ORDER BY rowid DESC LIMIT @most)`,
    { personId, most: MOST_CODES },
  );
  return code;
}

interface Holder {
  person_id: string;
  class_id: string | null;
  giver_id?: string;
}

export function keepHomeCode(service: Service, holder: Holder, code: string): void {
  service.db.put("home_code", { ...holder, code_hash: hash(service, code), create_date: service.now() });
}

/** Whose code it is, as long as they are in a class. */
export function findHomeCode(service: Service, typed: string): Holder | undefined {
  const holder = service.db.get<Holder>(
    `SELECT person_id, class_id FROM home_code
     WHERE code_hash = @hash AND EXISTS (
       SELECT 1 FROM class_student JOIN class USING (class_id)
       WHERE class_student.person_id = home_code.person_id AND archive_date IS NULL)`,
    { hash: hash(service, typed) },
  );
  return holder && isOpenAtHome(service.db, holder.person_id, holder.class_id) ? holder : undefined;
}

/**
 * Somebody else may know them: whoever came in with one has to leave, too, and so has the account of a learning platform
 * that they have linked meanwhile.
 */
export function endHomeCodes(service: Service, personId: string, only: Partial<Holder> = {}): void {
  const { db } = service;
  if (db.remove("home_code", { ...only, person_id: personId })) {
    db.remove("lms_user", { person_id: personId });
  }
  endSessions(service, "person_id = @personId AND method IN ('home_learning', 'lms')", { personId });
}

/** Those that a teacher has printed for a class. */
export function endHomeCodesFrom(service: Service, class_id: string, giver_id: string): void {
  const given = { class_id, giver_id };
  const personIds = service.db.column(
    "SELECT DISTINCT person_id FROM home_code WHERE class_id = @class_id AND giver_id = @giver_id",
    given,
  );
  for (const personId of personIds) endHomeCodes(service, personId, given);
}
