import { personSettings } from "../../accounts/person_settings";
import type { Database } from "../../database/database";
import { outsideIds, type PersonRow } from "../../school/presenters";

/** With what somebody signs in: "google", a roster, or "kivora" for a password. */
export function accountTypeOf(db: Database, row: PersonRow): string {
  if (row.account_type) return row.account_type;
  const isKnownToGoogle =
    personSettings(row).awaits_google || outsideIds(db, row.person_id, "google").length > 0;
  return row.password_hash === null && isKnownToGoogle ? "google" : "kivora";
}
