/*
 * Finds school records for staff, by id or by words, and sets two of them side by side. A search
 * tries the whole term as an id first; failing that, it walks the table in slices, ranks each row
 * against the words and keeps the best. A comparison adds counts of classes, students and items to
 * both records. Either way a row goes out through presentRecord.
 */
import {
  MOST_RECORDS,
  type ComparedSchool,
  type SchoolMerge,
  type StaffSchoolRecord,
} from "../../../src/core/records/school_records";
import { folded } from "../../../src/core/shared/search_text";
import { inSlices } from "../../core/slices";
import type { Database } from "../../database/database";
import { gone } from "../../http/errors";
import type { SchoolRecordRow } from "../../people/school_records";
import { countryName, regionName } from "../../schools/directory/places";
import type { Service } from "../../service";
import type { StaffRequest } from "../rights";

/**
 * In seconds: 2,419,200, taken from now() to get the moment after which an item counts as recent.
 */
const FOUR_WEEKS = 28 * 24 * 3600;

/** A word in the name says more than one in the place. */
const WEIGHTS = { name: 5, city: 3, state: 2, zip: 1, country: 1 } as const;

/**
 * Throws where there is no row, so callers use the result unchecked.
 */
export function recordRow(db: Database, id: string): SchoolRecordRow {
  const row = db.get<SchoolRecordRow>("SELECT * FROM school_record WHERE school_record_id = @id", { id });
  if (!row) throw gone("This school record no longer exists.", `There is none with the id ${id}.`);
  return row;
}

/**
 * Nulls become empty strings, and the codes of state and country become names, so the result can't
 * be compared column by column with a row.
 */
export function presentRecord(row: SchoolRecordRow): StaffSchoolRecord {
  return {
    school_record_id: row.school_record_id,
    name: row.name,
    street: row.street ?? "",
    city: row.city ?? "",
    zip: row.zip ?? "",
    state: regionName(row.country, row.state ?? ""),
    country: countryName(row.country),
    parent_id: row.parent_id ?? "",
    org: row.org_id ?? "",
    external_id: row.external_id ?? "",
    national_id: row.national_id ?? "",
    website: row.website ?? "",
    is_closed: Boolean(row.is_closed),
  };
}

/** An id finds its record alone. Of a text, every word must occur. Without one there is nothing to find. */
export async function searchRecords({
  db,
  parameters,
}: StaffRequest): Promise<{ schools: StaffSchoolRecord[] }> {
  const term = parameters.optionalText("search_term")?.trim() ?? "";
  const known = db.get<SchoolRecordRow>("SELECT * FROM school_record WHERE school_record_id = @term", {
    term,
  });
  if (known) return { schools: [presentRecord(known)] };
  const words = folded(term)
    .split(/[\s,]+/)
    .filter(Boolean);
  // With no words every rank would be 0, and the whole table would be read to find nothing.
  if (!words.length) return { schools: [] };
  const found: { row: SchoolRecordRow; rank: number; name: string }[] = [];
  await inSlices(allRecords(db), (row) => {
    const rank = rankOf(row, words);
    // The id behind the folded name gives schools of the same name a fixed order.
    if (rank > 0) found.push({ row, rank, name: `${folded(row.name)} ${row.school_record_id}` });
  });
  found.sort((one, other) => other.rank - one.rank || (one.name < other.name ? -1 : 1));
  // Cut only after sorting, since the best match may be among the last rows read.
  return { schools: found.slice(0, MOST_RECORDS).map(({ row }) => presentRecord(row)) };
}

/**
 * Each page starts behind the last rowid of the one before, so rows deleted between two pages
 * don't make later ones slip through, as they would with an OFFSET.
 */
function* allRecords(db: Database): Generator<SchoolRecordRow> {
  for (let last: number | undefined = 0; last !== undefined;) {
    const rows: (SchoolRecordRow & { place: number })[] = db.all(
      "SELECT rowid AS place, * FROM school_record WHERE rowid > @last ORDER BY rowid LIMIT 500",
      { last },
    );
    yield* rows;
    // An empty page has no last row, which leaves undefined and ends the loop. 1,200 rows take
    // four queries: 500, 500, 200 and none.
    last = rows.at(-1)?.place;
  }
}

/**
 * A word earns the weights of all fields that contain it, even as part of a longer word, and the
 * words' sums are added up.
 */
function rankOf(row: SchoolRecordRow, words: readonly string[]): number {
  const { name, city, state, zip, country } = row;
  // State and country are searched by their codes as well as by their names.
  const texts = {
    name,
    city,
    zip,
    state: `${state ?? ""} ${regionName(country, state ?? "")}`,
    country: `${country} ${countryName(country)}`,
  };
  const fields = Object.entries(WEIGHTS).map(
    ([field, weight]) => [folded(texts[field as keyof typeof WEIGHTS] ?? ""), weight] as const,
  );
  const ranks = words.map((word) =>
    fields.reduce((sum, [text, weight]) => sum + (text.includes(word) ? weight : 0), 0),
  );
  // One word found nowhere makes the whole rank 0, which the search drops. The words may be in
  // different fields: one only in the name and one only in the country give 5 + 1 = 6.
  return ranks.includes(0) ? 0 : ranks.reduce((sum, rank) => sum + rank, 0);
}

/** Two records side by side, for whoever decides what of each stays. */
export function compareRecords({ service, db, parameters }: StaffRequest): SchoolMerge {
  const [school_a, school_b] = ["school_id_a", "school_id_b"].map((name) =>
    withFigures(service, recordRow(db, parameters.text(name).trim())),
  );
  return { school_a: school_a!, school_b: school_b! };
}

/** Of the school's account, and of the teachers who say that they work there. */
function withFigures({ db, now }: Service, row: SchoolRecordRow): ComparedSchool {
  // A class that belongs to the account and also has a teacher of this record is counted once, as
  // both conditions stand in one SELECT. Without an account org_id is null, which equals nothing
  // in SQL, so only the teachers' classes remain. Students are made distinct because one may be in
  // several classes.
  const figures = db.get<Omit<ComparedSchool, keyof StaffSchoolRecord>>(
    `WITH own AS (
       SELECT class_id, archive_date FROM class WHERE org_id = @org_id OR class_id IN (
         SELECT class_id FROM class_teacher JOIN person USING (person_id)
         WHERE school_record_id = @id)),
     student AS (
       SELECT DISTINCT person_id FROM class_student JOIN own USING (class_id)),
     post AS (SELECT item.create_date FROM item JOIN own USING (class_id) WHERE is_listed = 1)
     SELECT
       (SELECT count(*) FROM post WHERE create_date > @since) AS approx_28d_items,
       (SELECT count(*) FROM post) AS approx_total_class_items,
       (SELECT count(*) FROM own WHERE archive_date IS NULL) AS approx_num_active_classes,
       (SELECT count(*) FROM own) AS approx_num_total_classes,
       (SELECT count(*) FROM student) AS approx_total_class_students,
       (SELECT count(DISTINCT parent_id) FROM connected_family JOIN student ON child_id = person_id)
         AS approx_total_class_parents`,
    { id: row.school_record_id, org_id: row.org_id, since: now() - FOUR_WEEKS },
  )!;
  return { ...presentRecord(row), ...figures, create_date: row.create_date ?? undefined };
}
