/*
 * Keeps short-lived codes in the outside_code table, each for one provider and account. Making a
 * code also clears expired rows; taking one looks it up and removes it.
 */
import { randomBytes } from "node:crypto";
import type { Tables } from "../database/tables";
import type { Service } from "../service";

type OutsideCode = Tables["outside_code"];

export function newOutsideCode(
  { db, now }: Service,
  provider: string,
  account: string | null,
  { code = randomBytes(20).toString("hex"), lives = 60 } = {},
): string {
  db.run("DELETE FROM outside_code WHERE expire_date < @now", { now: now() });
  db.put("outside_code", { code, provider, account, expire_date: now() + lives });
  return code;
}

/** Whom a code stands for. It answers once. */
export function takeOutsideCode({ db, now }: Service, provider: string, code: string): string | undefined {
  const row = db.get<OutsideCode>("SELECT * FROM outside_code WHERE code = @code AND provider = @provider", {
    code,
    provider,
  });
  // Removed before the expiry is checked, so a late try uses the code up too.
  db.remove("outside_code", { code });
  // A null account gives undefined, just as an unknown or expired code does.
  return row && row.expire_date > now() ? (row.account ?? undefined) : undefined;
}
