import type { Database } from "../database/database";
import type { PersonRow } from "../people/rows";

/** Longer numbers are no longer filled up with zeros. */
const LONGEST = 20;

/** Spreadsheets take numbers for amounts: when one has saved the file, 00123 comes back as 123. */
export function hasLostZeros(stored: string, text: string): boolean {
  return /^0\d+$/.test(stored) && stored.replace(/^0+(?=\d)/, "") === text;
}

/** The student whom the school knows by this number, or by the only one that it can have been. */
export function studentWithNumber(
  db: Database,
  orgId: string,
  number: string,
  /** Whether somebody else goes by the whole number. */
  isTaken: (whole: string) => boolean,
): PersonRow | undefined {
  const find = (numbers: string[]) =>
    db.all<PersonRow>(
      // In this order: a school has more students than an ID has owners.
      `SELECT person.* FROM person CROSS JOIN home_school USING (person_id)
       WHERE org_person_id IN (SELECT value FROM json_each(@numbers)) AND org_id = @orgId LIMIT 2`,
      { numbers: JSON.stringify(numbers), orgId },
    );
  const numbered = find([number]);
  // Older databases hold some that differ in case alone.
  const same = numbered.find(({ org_person_id }) => org_person_id === number) ?? numbered[0];
  if (same || !/^(0|[1-9]\d*)$/.test(number)) return same;
  const whole = Array.from({ length: Math.max(0, LONGEST - number.length) }, (_, zeros) =>
    number.padStart(number.length + zeros + 1, "0"),
  );
  const [found, other] = find(whole.filter((one) => !isTaken(one)));
  return other ? undefined : found;
}

/** The ids of all at the school who go by the name. */
export function studentsCalled(db: Database, orgId: string, name: string): string[] {
  return db.column(
    "SELECT person_id FROM home_school WHERE org_id = @orgId AND folded(display_name) = folded(@name)",
    { orgId, name },
  );
}
