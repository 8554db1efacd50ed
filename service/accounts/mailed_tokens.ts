import { randomBytes } from "node:crypto";
import { ServiceError } from "../http/errors";
import { SIGN_IN_ERRORS } from "../../src/core/records/sign_in";
import { hashToken } from "../secrets";
import type { Service } from "../service";

type Purpose = "password" | "activation" | "verification" | "deletion" | "home_codes" | "family_invites";

const HOUR = 3600;
const LIVES: Record<Purpose, number> = {
  password: HOUR,
  activation: 14 * 24 * HOUR,
  verification: 14 * 24 * HOUR,
  deletion: 24 * HOUR,
  home_codes: 24 * HOUR,
  family_invites: 24 * HOUR,
};

/** The secret part of a mailed link. */
export function newMailedToken({ db, now }: Service, purpose: Purpose, personId: string): string {
  const token = randomBytes(32).toString("hex");
  db.run("DELETE FROM mailed_token WHERE expire_date < @now", { now: now() });
  db.put("mailed_token", {
    token_hash: hashToken(token),
    purpose,
    person_id: personId,
    expire_date: now() + LIVES[purpose],
  });
  return token;
}

/** How many such links the person was sent within the last hour, unless one of them was used. */
export function countLatestTokens({ db, now }: Service, purpose: Purpose, personId: string): number {
  return db.count(
    `SELECT count(*) FROM mailed_token
     WHERE person_id = @personId AND purpose = @purpose AND expire_date > @latest`,
    { personId, purpose, latest: now() + LIVES[purpose] - HOUR },
  );
}

/** Whose link it is, as long as it holds. */
export function mailedTokenOwner(
  { db, now }: Service,
  token: string,
  ...purposes: Purpose[]
): string | undefined {
  const row = db.get<{ person_id: string; purpose: Purpose }>(
    "SELECT person_id, purpose FROM mailed_token WHERE token_hash = @hash AND expire_date > @now",
    { hash: hashToken(token), now: now() },
  );
  return row && purposes.includes(row.purpose) ? row.person_id : undefined;
}

/** All links that the person was sent, or those of the purposes. */
export function endMailedTokens({ db }: Service, personId: string, ...purposes: Purpose[]): void {
  db.run(
    `DELETE FROM mailed_token WHERE person_id = @personId
     AND (@purposes = '[]' OR purpose IN (SELECT value FROM json_each(@purposes)))`,
    { personId, purposes: JSON.stringify(purposes) },
  );
}

/** Ends the link with all others of its purpose, and says whose it was. */
export function useMailedToken(service: Service, token: string, ...purposes: Purpose[]): string {
  const personId = mailedTokenOwner(service, token, ...purposes);
  if (!personId) {
    throw new ServiceError(
      SIGN_IN_ERRORS.invalidPasswordToken,
      "This link has ended.",
      "Please ask for a new one and use the newest mail.",
    );
  }
  endMailedTokens(service, personId, ...purposes);
  return personId;
}
