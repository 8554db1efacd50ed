/*
 * Builds the staff's table of schools with counts of their use, and lets staff mark a school or
 * edit its internal note. One function joins the schools with their grouped counts and derives the
 * engagement, for the whole table or for a single school. The table filters and pages those rows,
 * but takes its totals from all schools. Both ways of editing end in the same step: it stores the
 * change, records the deed and then counts that school anew, so the answer shows the state after
 * the change.
 */
import type { StaffSchool, StaffSchoolPage } from "../../../src/core/records/staff";
import { folded } from "../../../src/core/shared/search_text";
import { noteDeed } from "../../core/deeds";
import { inSlices } from "../../core/slices";
import { DAY } from "../../days";
import { gone, overtaken } from "../../http/errors";
import type { OrgRow } from "../../people/rows";
import { schoolSettings } from "../../people/school_settings";
import { pageOf } from "../../schools/tables/table_page";
import type { Service } from "../../service";
import type { StaffRequest } from "../rights";
import { administratorsOf } from "./administrators";

const FOUR_WEEKS = 28 * DAY;

/** All schools at once, or the one that changed: one by one it would take as many queries as there are schools. */
const countsIn = (schools: string) => ({
  students: `SELECT org_id AS id, count(DISTINCT person_id) AS count FROM class JOIN class_student USING (class_id)
    WHERE archive_date IS NULL AND ${schools} GROUP BY org_id`,
  // "CROSS" keeps this order: each new post once, not for each student of its class.
  engagedStudents: `SELECT org_id AS id, count(DISTINCT person_id) AS count
    FROM class CROSS JOIN item USING (class_id) CROSS JOIN item_person USING (item_id)
      CROSS JOIN class_student USING (class_id, person_id)
    WHERE is_listed = 1 AND item.create_date > @since AND archive_date IS NULL AND ${schools} GROUP BY org_id`,
  classes: `SELECT org_id AS id, count(*) AS count FROM class WHERE ${schools} GROUP BY org_id`,
  items: `SELECT org_id AS id, count(*) AS count FROM item JOIN class USING (class_id)
    WHERE is_listed = 1 AND item.create_date > @since AND ${schools} GROUP BY org_id`,
  parents: `SELECT org_id AS id, count(DISTINCT parent_id) AS count
    FROM class JOIN class_student USING (class_id) JOIN connected_family ON child_id = person_id
    WHERE archive_date IS NULL AND ${schools} GROUP BY org_id`,
  visits: `SELECT org_id AS id, count(*) AS count FROM org_student JOIN family_visit ON child_id = person_id
    WHERE day > @since / ${DAY} AND ${schools} GROUP BY org_id`,
});

interface SchoolRow extends OrgRow {
  /**
   * Null when the school has no row in org_note, since the left join keeps such schools. It then
   * reads as not high value.
   */
  is_high_value: number | null;
  internal_note: string | null;
  /**
   * 0 or 1 from SQLite. A school without any class has 0: the first EXISTS asks for at least one
   * class, the second that none is left unarchived.
   */
  is_archived: number;
  is_rostered: number;
}

/**
 * The keys of the counts are taken from countsIn, so a query added there becomes a count here too.
 * Engagement is a share from 0 to 1, because the engaged students are found among the students of
 * the same unarchived classes.
 */
interface CountedSchool extends SchoolRow {
  counts: Record<keyof ReturnType<typeof countsIn>, number>;
  engagement: number;
}

const SCHOOLS = `SELECT org.*, is_high_value, internal_note,
    EXISTS (SELECT 1 FROM class WHERE class.org_id = org.org_id)
      AND NOT EXISTS (SELECT 1 FROM class WHERE class.org_id = org.org_id AND archive_date IS NULL) AS is_archived,
    EXISTS (SELECT 1 FROM outside_id WHERE owner_id = org.org_id) AS is_rostered
  FROM org LEFT JOIN org_note USING (org_id)`;

/**
 * Runs each count once for all wanted schools, then joins the results in memory by org_id. With an
 * orgId the same path yields one school, or an empty list when there is none.
 */
async function countedSchools({ db, now }: Service, orgId?: string): Promise<CountedSchool[]> {
  const since = now() - FOUR_WEEKS;
  // Both conditions go into the counts and into the query on org. Without an orgId, the second one
  // leaves out classes that belong to no school.
  const schools = orgId ? "org_id = @orgId" : "org_id IS NOT NULL";
  const counts: [string, Map<string, number>][] = [];
  // The name travels with its result, so nothing depends on the order in which the queries finish.
  await inSlices(Object.entries(countsIn(schools)), ([name, sql]) => {
    const rows = db.all<{ id: string; count: number }>(sql, { since, orgId });
    counts.push([name, new Map(rows.map(({ id, count }) => [id, count]))]);
  });
  // The org_id breaks ties, so schools of the same name keep a fixed order.
  return db
    .all<SchoolRow>(`${SCHOOLS} WHERE ${schools} ORDER BY folded(name), org_id`, { orgId })
    .map((row) => {
      // A grouped query returns no row for a school with nothing to count, so a missing entry
      // means 0.
      const own = Object.fromEntries(
        counts.map(([name, byId]) => [name, byId.get(row.org_id) ?? 0]),
      ) as CountedSchool["counts"];
      // With 30 engaged of 40 students this is 0.75. A school without students gets 0 instead of a
      // division by zero.
      return { ...row, counts: own, engagement: own.students ? own.engagedStudents / own.students : 0 };
    });
}

/** A school is archived when all its classes are. */
export async function schoolTable(request: StaffRequest): Promise<StaffSchoolPage> {
  const { service, parameters } = request;
  const schools = await countedSchools(service);
  const term = folded(parameters.optionalText("search_term")?.trim() ?? "");
  const hidesArchived = parameters.flag("hide_archived_schools");
  const onlyHighValue = parameters.flag("high_value");
  // A name matches by any part of it, an id only as a whole. The two flags then narrow the result
  // further, and an absent flag narrows nothing.
  const found = schools.filter(
    ({ name, org_id, is_archived, is_high_value }) =>
      (folded(name).includes(term) || org_id === term) &&
      !(hidesArchived && is_archived) &&
      !(onlyHighValue && !is_high_value),
  );
  // These keys are the field names that presentSchool gives out, each with the value it shows
  // there. Keep the two in step.
  const page = pageOf(request, found, {
    approx_percent_engaged_students: ({ engagement }) => engagement,
    approx_total_classes: ({ counts }) => counts.classes,
    create_date_timestamp: ({ create_date }) => create_date,
    approx_num_students: ({ counts }) => counts.students,
    approx_28d_items: ({ counts }) => counts.items,
    approx_num_parents: ({ counts }) => counts.parents,
    approx_28d_parent_visits: ({ counts }) => counts.visits,
  });
  // Counts over all schools and not over those found, so the totals below stay the same whatever
  // is searched or hidden.
  const numberOf = (isCounted: (school: CountedSchool) => unknown) => schools.filter(isCounted).length;
  // Exactly 0.5 counts as engaged and exactly 0.2 falls in the middle group. That group is what
  // remains, so the three add up: of 10 schools, 4 engaged and 3 inactive leave 3 between. Schools
  // without students have engagement 0 and are inactive.
  const engaged = numberOf(({ engagement }) => engagement >= 0.5);
  const inactive = numberOf(({ engagement }) => engagement < 0.2);
  return {
    schools: page.map((row) => presentSchool(service, row)),
    hits_count: found.length,
    school_count: schools.length,
    percent_engaged_schools: schools.length ? engaged / schools.length : 0,
    num_schools_over_fifty_percent_engagement: engaged,
    num_schools_between_49_and_20_percent_engagement: schools.length - engaged - inactive,
    num_schools_under_20_percent_engagement: inactive,
    num_schools_with_no_roster_import: numberOf(
      (school) => !school.is_rostered && schoolSettings(school).import_status_code === "empty",
    ),
  };
}

/**
 * Looks up the administrators with a call for each school, which is why the table calls it after
 * paging and not for every school found.
 */
function presentSchool({ db }: Service, row: CountedSchool): StaffSchool {
  const { org_id, name, create_date, counts, engagement } = row;
  return {
    org_id,
    name,
    admins: administratorsOf(db, org_id),
    create_date_timestamp: create_date,
    high_value: Boolean(row.is_high_value),
    internal_note: row.internal_note ?? "",
    approx_percent_engaged_students: engagement,
    approx_engaged_students: counts.engagedStudents,
    approx_num_students: counts.students,
    approx_total_classes: counts.classes,
    approx_28d_items: counts.items,
    approx_num_parents: counts.parents,
    approx_28d_parent_visits: counts.visits,
  };
}

/**
 * Takes one of the two columns at a time, so a caller changes either the mark or the note. The
 * deed is the wording kept in the record of who changed what.
 */
async function changeNote(
  request: StaffRequest,
  change: { is_high_value: boolean } | { internal_note: string },
  deed: string,
): Promise<{ org: StaffSchool }> {
  const { service, db, parameters } = request;
  const org_id = parameters.text("org_id");
  // Thrown in two places: before anything is written, and after the counting, which is awaited and
  // may find the school gone by then.
  const noSchool = gone("This school no longer exists.");
  // Has to come before the put, or an unknown id would get a note and a deed.
  if (!db.has("SELECT 1 FROM org WHERE org_id = @org_id", { org_id })) throw noSchool;
  db.put("org_note", { org_id, ...change });
  noteDeed(request, org_id, deed);
  // Read after the put, so the answer carries the new value.
  const [school] = await countedSchools(service, org_id);
  if (!school) throw noSchool;
  return { org: presentSchool(service, school) };
}

/**
 * Here the flag is the new state to store, while schoolTable reads a flag of the same name as a
 * filter. An unset flag removes the mark.
 */
export function markSchool(request: StaffRequest): Promise<{ org: StaffSchool }> {
  const is_high_value = request.parameters.flag("high_value");
  const deed = is_high_value ? "marked as high value" : "no longer marked as high value";
  return changeNote(request, { is_high_value }, deed);
}

/**
 * The page may send along the note it started from, and a save is refused if another one has been
 * stored since. Without former_note nothing is compared.
 */
export async function editInternalNote(request: StaffRequest): Promise<{ org: StaffSchool }> {
  const { db, parameters } = request;
  const internal_note = parameters.typed("internal_note") ?? "";
  const former = parameters.typed("former_note");
  // Undefined without a row and null without a note. Both are compared with the former note as an
  // empty text.
  const stored = db.get<{ internal_note: string | null }>(
    "SELECT internal_note FROM org_note WHERE org_id = @org_id",
    { org_id: parameters.text("org_id") },
  )?.internal_note;
  // If the page began with "A" and "B" is stored by now, saving "C" is refused. Saving "B" passes,
  // as nothing of the colleague's would be lost.
  if (former !== undefined && former !== (stored ?? "") && internal_note !== stored) {
    throw overtaken(
      "A colleague has changed these notes meanwhile.",
      "Theirs are added below yours. Please save what you want to keep.",
    );
  }
  return changeNote(request, { internal_note }, "internal note changed");
}
