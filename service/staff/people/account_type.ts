import { usesGoogle } from "../../accounts/google_account";
import type { Database } from "../../database/database";
import type { PersonRow } from "../../people/rows";

/** With what somebody signs in: "google", a roster, or "kivora" for a password. */
export function accountTypeOf(db: Database, row: PersonRow): string {
  if (row.account_type) return row.account_type;
  return usesGoogle(db, row.person_id) ? "google" : "kivora";
}
