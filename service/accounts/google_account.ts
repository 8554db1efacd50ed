import type { Database } from "../database/database";
import { isOnlyStudent } from "../people/only_student";
import { outsideIds } from "../people/roster_ids";
import { personRow, type PersonRow } from "../people/rows";
import { changePersonSettings, personSettings } from "../people/person_settings";
import { hashToken } from "../secrets";

/** Whoever signs in with Google has no password here, or one that ends as soon as they do. */
export function usesGoogle(db: Database, personId: string): boolean {
  const row = personRow(db, personId)!;
  const isKnownToGoogle = personSettings(row).awaits_google || outsideIds(db, personId, "google").length > 0;
  return (row.password_hash === null || endsWithGoogle(row)) && Boolean(isKnownToGoogle);
}

/** The password opens the account until they have come in with Google: it may be the wrong person's, who can't. */
export function moveToGoogle(db: Database, { person_id, password_hash }: PersonRow): void {
  changePersonSettings(db, person_id, {
    awaits_google: true,
    password_before_google: password_hash && hashToken(password_hash),
  });
}

/** Whoever has chosen another one since wants to keep that. */
function endsWithGoogle({ settings, password_hash }: PersonRow): boolean {
  const { awaits_google, password_before_google } = personSettings({ settings });
  return (
    Boolean(awaits_google) && password_hash !== null && hashToken(password_hash) === password_before_google
  );
}

export function arriveWithGoogle(db: Database, personId: string): void {
  if (endsWithGoogle(personRow(db, personId)!)) {
    db.change("person", { person_id: personId, password_hash: null });
  }
}

/** Before an address changes. The owner may press "Sign in with Google" all the same, and would open an empty account. */
export function rememberGoogle(db: Database, personId: string): void {
  for (const outside_id of outsideIds(db, personId, "google")) {
    db.put("former_google", { outside_id, person_id: personId });
  }
}

export function hasOtherAddress(db: Database, outsideId: string, role: string): boolean {
  const [owner] = db.column<string>(
    "SELECT person_id FROM former_google JOIN person USING (person_id) WHERE outside_id = @outsideId AND email IS NOT NULL",
    { outsideId },
  );
  // Parents may have come into their child's account, while it had their address. It isn't what they look for.
  return owner !== undefined && (role === "student" || !isOnlyStudent(db, owner));
}

/** The former Google account would still let somebody in. `awaitsOther` when they will come with another. */
export function leaveGoogle(db: Database, personId: string, awaitsOther: boolean): void {
  db.remove("outside_id", { provider: "google", owner_id: personId });
  changePersonSettings(db, personId, { awaits_google: awaitsOther || null });
}
