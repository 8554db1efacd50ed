/*
 * Turns rows of the school directory into the records that the app shows, and finds the school to
 * show for a teacher. schoolOfTeacher tries the directory first, through schoolRecord, and builds
 * a bare record from the org itself when the directory gives none.
 */
import type { SchoolRecord } from "../../src/core/records/school";
import type { Database } from "../database/database";
import type { Tables } from "../database/tables";
import type { PersonRow } from "./rows";

export type SchoolRecordRow = Tables["school_record"];

/**
 * The count is made anew at each call, of the people whose own row names this record; being listed
 * in person_role doesn't count.
 */
export function presentSchoolRecord(db: Database, row: SchoolRecordRow): SchoolRecord {
  return {
    school_record_id: row.school_record_id,
    name: row.name,
    street: row.street ?? undefined,
    city: row.city ?? undefined,
    state: row.state ?? undefined,
    zip: row.zip ?? undefined,
    country: row.country,
    normalized_state: row.state ?? undefined,
    normalized_country: row.country,
    teacher_count: db.count("SELECT count(*) FROM person WHERE school_record_id = @id", {
      id: row.school_record_id,
    }),
    is_closed: Boolean(row.is_closed),
    org_id: row.org_id,
  };
}

export function schoolRecord(db: Database, schoolRecordId: string | null): SchoolRecord | null {
  const row = db.get<SchoolRecordRow>(
    "SELECT * FROM school_record WHERE school_record_id = @schoolRecordId",
    {
      schoolRecordId,
    },
  );
  return row ? presentSchoolRecord(db, row) : null;
}

/** Where a teacher says they are, or else a school that lists them: it needn't be named once more. */
export function schoolOfTeacher(
  db: Database,
  { person_id, school_record_id }: Pick<PersonRow, "person_id" | "school_record_id">,
): SchoolRecord | null {
  // The left join keeps schools without a directory entry; for these listed_id is null, but the
  // name is still there to fall back on.
  const listing = db.get<{ org_id: string; name: string; listed_id: string | null }>(
    `SELECT org_id, org.name, school_record_id AS listed_id
     FROM person_role JOIN org ON org_id = scope_id LEFT JOIN school_record USING (org_id)
     WHERE person_id = @person_id AND role = 'teacher' ORDER BY org.name`,
    { person_id },
  );
  // What the person states goes before what the listing says.
  const known = schoolRecord(db, school_record_id ?? listing?.listed_id ?? null);
  // Without a listing there is no name to build a record from, so the result is null.
  if (known || !listing) return known;
  // Those that come from a roster aren't in the directory.
  const { org_id, name } = listing;
  // The empty strings fill fields that can't be left out.
  const nowhere = { country: "", normalized_country: "" };
  return { school_record_id: "", org_id, name, ...nowhere, teacher_count: 0, is_closed: false };
}
