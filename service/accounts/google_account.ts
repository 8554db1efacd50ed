import type { Database } from "../database/database";
import { outsideIds } from "../people/roster_ids";
import { personRow } from "../people/rows";
import { changePersonSettings, personSettings } from "../people/person_settings";

/** Whoever signs in with Google has no password here. */
export function usesGoogle(db: Database, personId: string): boolean {
  const row = personRow(db, personId)!;
  const isKnownToGoogle = personSettings(row).awaits_google || outsideIds(db, personId, "google").length > 0;
  return row.password_hash === null && Boolean(isKnownToGoogle);
}

/** The former Google account would still let somebody in. `awaitsOther` when they will come with another. */
export function leaveGoogle(db: Database, personId: string, awaitsOther: boolean): void {
  db.remove("outside_id", { provider: "google", owner_id: personId });
  changePersonSettings(db, personId, { awaits_google: awaitsOther || null });
}
