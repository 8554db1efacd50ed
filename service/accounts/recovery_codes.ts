/*
 * Issues a six-character recovery code for a person and redeems it. The table keeps a signature
 * over person and code, which a later attempt recomputes and compares, so the plain code is handed
 * out just once, as the return value.
 */
import { DIGITS, isSameText, randomText } from "../secrets";
import type { Service } from "../service";

/** Seconds. */
const LIFE = 1800;

const signed = ({ secrets }: Service, personId: string, code: string) =>
  secrets.sign(`recovery ${personId} ${code}`);

/** Stands in for a lost second factor, once. */
export function newRecoveryCode(service: Service, personId: string): string {
  const code = randomText(6, DIGITS);
  service.db.put("recovery_code", {
    person_id: personId,
    code_hash: signed(service, personId, code),
    expire_date: service.now() + LIFE,
  });
  return code;
}

export function useRecoveryCode(service: Service, personId: string, code: string): boolean {
  const { db, now } = service;
  const row = db.get<{ code_hash: string }>(
    "SELECT code_hash FROM recovery_code WHERE person_id = @personId AND expire_date > @now",
    { personId, now: now() },
  );
  if (!row || !isSameText(row.code_hash, signed(service, personId, code))) return false;
  // Without this the same code would match again until its expire_date.
  db.remove("recovery_code", { person_id: personId });
  return true;
}
