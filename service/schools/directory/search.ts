/*
 * Answers two lookups in the school directory: one record by its id, and up to 50 records whose
 * name or place holds the words typed. The single lookup adds a few names of people there, if a
 * teacher or staff asks. The search first gets ids in their final order, then loads and presents
 * the row of each, with email domains added for staff.
 */
import type { SchoolRecord } from "../../../src/core/records/school";
import { folded } from "../../../src/core/shared/search_text";
import type { ApiRequest } from "../../http/api";
import { gone } from "../../http/errors";
import { personSettings } from "../../people/person_settings";
import { list } from "../../http/record_list";
import { orgRow, type PersonRow } from "../../people/rows";
import { presentSchoolRecord, schoolRecord } from "../../people/school_records";
import { isStaff } from "../../people/rights";
import { rolesOf } from "../../people/roles";
import { schoolSettings } from "../../people/school_settings";

const MOST_SCHOOLS = 50;

type SchoolRecordRow = Parameters<typeof presentSchoolRecord>[1];

/** Who is there is for other teachers: it isn't told to anybody else who looks a school up. */
export function school({ db, parameters, session }: ApiRequest): { school_record: SchoolRecord } {
  const id = parameters.text("school_record_id");
  const record = schoolRecord(db, id);
  if (!record) throw gone("This school isn't in the directory.");
  // The session may be missing or not a person's; then no people are read and both samples stay
  // empty.
  const isColleague =
    session?.kind === "person" &&
    (isStaff(db, session.personId) || rolesOf(db, session.personId).includes("teacher"));
  const people = isColleague
    ? db.all<PersonRow>("SELECT * FROM person WHERE school_record_id = @id ORDER BY display_name", { id })
    : [];
  const listed = people
    .map((row) => ({ display_name: row.display_name, ...personSettings(row) }))
    .filter(({ include_in_school_directory }) => include_in_school_directory);
  // Three at most, and only the display name: the settings merged in above must not go out with
  // it.
  const some = (people: typeof listed) =>
    list(people.slice(0, 3).map(({ display_name }) => ({ display_name })));
  return {
    school_record: {
      ...record,
      sample_teachers: some(listed),
      sample_ambassadors: some(listed.filter(({ community_status }) => community_status === "ambassador")),
    },
  };
}

/** As the index "school_record_text" holds it, so that a search reads only that. */
const PLACE = `folded(name || ' ' || coalesce(city, '') || ' ' || coalesce(state, '') || ' ' || country)`;
/**
 * Each word adds a condition to the query. Words after the tenth no longer filter, though the
 * order still compares the whole text.
 */
const MOST_WORDS = 10;

/** Every word must occur in the school's name or place; names that begin with the whole text come first. */
export function searchSchools({ db, parameters, session }: ApiRequest): { school_results: SchoolRecord[] } {
  const typed = folded(parameters.text("school_name"));
  const words = typed
    .split(/[\s,]+/)
    .filter(Boolean)
    .slice(0, MOST_WORDS);
  // TRUE keeps the condition valid when no word was typed. "lane harbour" finds "harbour lane
  // school", but not at position 1, so the comparison gives 1 and sorts it after names where it
  // gives 0.
  const found = db.column(
    `SELECT school_record_id FROM school_record
     WHERE ${["TRUE", ...words.map((_, index) => `instr(${PLACE}, @word${index})`)].join(" AND ")}
     ORDER BY instr(${PLACE}, @typed) != 1, ${PLACE} LIMIT ${MOST_SCHOOLS}`,
    { typed, ...Object.fromEntries(words.map((word, index) => [`word${index}`, word])) },
  );
  const staffSees = isStaff(db, session?.personId);
  return {
    school_results: found.map((id) => {
      const row = db.get<SchoolRecordRow>("SELECT * FROM school_record WHERE school_record_id = @id", {
        id,
      })!;
      return {
        ...presentSchoolRecord(db, row),
        ...(staffSees && { email_domains: schoolSettings(orgRow(db, row.org_id)).valid_domains }),
      };
    }),
  };
}
