/*
 * Counts a district's active students, switches its full syncs and finds one person by address or
 * ID. Each exported function takes the district from administeredDistrict before it reads or
 * writes anything else, and puts that ID into its queries. toggleFullSync works on the stored
 * settings and answers with districtInfo. lookUpUser finds a person first and then asks whether
 * they belong to the district, for which schoolsOf gathers their place in its schools.
 */
import type { DistrictStats, LookedUpSchool, LookedUpUser } from "../../../src/core/records/district";
import { districtInfo } from "../present_district";
import { noteDeed } from "../../core/deeds";
import { DAY, daysOf } from "../../days";
import type { ApiRequest } from "../../http/api";
import { gone } from "../../http/errors";
import { allow, type PersonSession } from "../../rights";
import { administeredDistrict } from "../../people/administered_district";
import { changeDistrictSettings } from "../../people/district_settings";
import { lastSignIn } from "../../people/present_class";
import { outsideIds } from "../../people/roster_ids";
import type { PersonRow } from "../../people/rows";
import { isStaff, schoolsOfStudent } from "../../people/rights";

/**
 * Within this module the name hides the global Request that belongs to fetch.
 */
type Request = ApiRequest<PersonSession>;
type Named = { id: string; name: string };

/** Who signed in or made a post: on the devices of a class nobody signs in by themselves. */
const ACTIVE_STUDENTS = `
  SELECT person_id FROM org JOIN org_student USING (org_id)
  WHERE district_id = @districtId AND EXISTS (
    SELECT 1 FROM presence WHERE presence.person_id = org_student.person_id AND last_date >= @since)
  UNION
  SELECT author_id FROM org JOIN class USING (org_id) JOIN item USING (class_id)
  JOIN org_student ON org_student.org_id = org.org_id AND person_id = author_id
  WHERE district_id = @districtId AND is_listed = 1 AND is_pinned IN (0, 1) AND item.create_date >= @since`;

export function districtStats(request: Request): { stats: DistrictStats } {
  const { db, service } = request;
  const districtId = administeredDistrict(request);
  // The window ends now and goes back by days * DAY, so it slides with the clock. UNION drops
  // duplicates: a student who is in two schools of the district, signed in and also posted is one
  // row, and counts once.
  const count = (days: number) =>
    db.count(`SELECT count(*) FROM (${ACTIVE_STUDENTS})`, {
      districtId,
      since: service.now() - days * DAY,
    });
  return { stats: { num_7d_active_students: count(7), num_28d_active_students: count(28) } };
}

/** Kivora's staff switch the large syncs off where a roster goes wrong. */
/** Like all such switches: the page says what it wants, as a colleague may have pressed it meanwhile. */
export function toggleFullSync(request: Request) {
  const { db, parameters, session } = request;
  const districtId = administeredDistrict(request);
  // To administer the district isn't enough here. This has to pass before anything is written.
  allow(isStaff(db, session.personId));
  // ?? keeps an explicit false, where || would go on to the flip. Without the flag the switch
  // turns over: from "complete", isOff becomes true.
  const isOff =
    parameters.optionalFlag("is_disabled") ??
    districtInfo(request).clever_sync_status_code !== "disable_full_sync";
  // Switching on writes "complete", also where another code than "disable_full_sync" stood before.
  const clever_sync_status_code = isOff ? "disable_full_sync" : "complete";
  changeDistrictSettings(db, districtId, { clever_sync_status_code });
  noteDeed(request, districtId, `full syncs switched ${isOff ? "off" : "on"}`);
  // Read again after the write, so that the page gets what is stored now.
  return { district: districtInfo(request) };
}

/** Only people of the district, by all of an address or id. */
export function lookUpUser(request: Request): { user: LookedUpUser } {
  const { db, parameters, service } = request;
  const districtId = administeredDistrict(request);
  const query = parameters.text("query").trim();
  // This search goes over people of any district. The check of role and schools below is what
  // keeps strangers out, so nothing of this row may be answered before it.
  const person = db.get<PersonRow>(
    `SELECT * FROM person WHERE email = @query OR person_id = @query
       OR person_id IN (SELECT owner_id FROM outside_id WHERE outside_id = @query) LIMIT 1`,
    { query },
  );
  const isDistrictAdmin = db.has(
    "SELECT 1 FROM person_role WHERE person_id = @id AND scope_id = @districtId AND role = 'district_admin'",
    { id: person?.person_id, districtId },
  );
  const schools = person ? schoolsOf(request, districtId, person) : [];
  // One tie to one school is enough: a role, a class they teach, a child, or being a student
  // there. Somebody of another district gets the same answer as nobody at all, so the reply
  // doesn't tell that such an account exists.
  if (!person || (!isDistrictAdmin && !schools.length)) {
    throw gone("Nobody found", "Nobody in your district has this email or ID.");
  }
  const { person_id, display_name, email } = person;
  const days = daysOf(request);
  const lastSeen = lastSignIn(db, person_id) ?? 0;
  // Who has no sign-in has 0 here, which lies before the window. Their last_seen_time stays empty,
  // like that of somebody last seen 40 days ago.
  const isRecent = lastSeen > service.now() - 28 * DAY;
  // The rows are reduced to distinct days below: two on a Monday and one on the Tuesday make
  // num_times_seen_28d 2, not 3.
  const seen = db.all<{ last_date: number }>(
    "SELECT last_date FROM presence WHERE person_id = @person_id AND last_date >= @since",
    { person_id, since: service.now() - 28 * DAY },
  );
  return {
    user: {
      person_id,
      display_name,
      email: email ?? "",
      is_district_admin: isDistrictAdmin,
      schools,
      clever_ids: outsideIds(db, person_id, "clever"),
      classlink_ids: outsideIds(db, person_id, "classlink"),
      last_seen_time: isRecent ? days.wordsFor(lastSeen, "medium") : "",
      num_times_seen_28d: new Set(seen.map(({ last_date }) => days.dayOf(last_date))).size,
    },
  };
}

/**
 * Goes through the district's schools by name and collects what ties the person to each. Schools
 * without a tie drop out, so an empty list means no place in any of them, and lookUpUser relies on
 * that.
 */
function schoolsOf({ db }: Request, districtId: string, person: PersonRow): LookedUpSchool[] {
  const { person_id: personId, org_person_id } = person;
  const find = (sql: string, org_id: string) => db.all<Named>(sql, { personId, org_id });
  // Asked once before the loop, as the answer covers all schools.
  const attended = schoolsOfStudent(db, personId);
  return db
    .all<{ org_id: string; name: string }>(
      "SELECT org_id, name FROM org WHERE district_id = @districtId ORDER BY name",
      {
        districtId,
      },
    )
    .flatMap(({ org_id, name }) => {
      // Archived classes are left out, so somebody whose classes here are all archived is a
      // teacher only by a stored role.
      const classes = (role: string) =>
        db.all<Named>(
          `SELECT class_id AS id, class_name AS name FROM present_member JOIN class USING (class_id)
           WHERE person_id = @personId AND org_id = @org_id AND role = @role
             AND archive_date IS NULL ORDER BY counted(folded(class_name))`,
          { personId, org_id, role },
        );
      // The stored roles come first. Those that follow from classes, attendance and children are
      // added behind them.
      const roles = db.column(
        "SELECT role FROM person_role WHERE person_id = @personId AND scope_id = @org_id ORDER BY role",
        { personId, org_id },
      );
      const isStudent = attended.includes(org_id);
      const teaches = classes("teacher");
      const children = find(
        // CROSS JOIN begins with their few children: SQLite would go through all students of the school.
        `SELECT person_id AS id, person.display_name AS name FROM connected_family CROSS JOIN home_school
          ON person_id = child_id
         JOIN person USING (person_id) WHERE parent_id = @personId AND org_id = @org_id`,
        org_id,
      );
      // Somebody can teach a class without a stored role. Where both hold, the check keeps
      // "teacher" from being listed twice.
      if (teaches.length && !roles.includes("teacher")) roles.push("teacher");
      if (isStudent) roles.push("student");
      if (children.length) roles.push("family");
      // flatMap turns the empty array into no entry.
      if (!roles.length) return [];
      // Spreading false adds no key. teaches depends on the role and may be an empty list, while
      // children is missing when there are none.
      return {
        id: org_id,
        name,
        roles,
        ...(roles.includes("teacher") && { teaches }),
        ...(children.length && { children }),
        ...(isStudent && {
          student_id: org_person_id ?? undefined,
          attends: classes("student"),
          families: find(
            `SELECT parent_id AS id, display_name AS name FROM connected_family JOIN person ON person_id = parent_id
             WHERE child_id = @personId`,
            org_id,
          ),
        }),
      };
    });
}
