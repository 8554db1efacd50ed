/*
 * Tests the staff's addresses together, against one service with demo data. The routes of all
 * staff consoles are collected first, so that other roles can be tried on them and the replies
 * searched for secrets. The remaining tests look at single pages: statistics, active classes,
 * districts, schools and surveys. Marks and notes set by one test stay for those after it.
 */
import { Hono } from "hono";
import { describe, expect, test } from "vitest";
import type {
  DailyStatistics,
  StaffDistrictPage,
  StaffSchoolPage,
  SurveyPage,
} from "../../src/core/records/staff";
import { Api } from "../http/api";
import { DEMO } from "../people/demo";
import { startTestService } from "../test_service";
import { staff as staffConsoles } from ".";

const kivora = await startTestService();
const staff = kivora.as(DEMO.staff);
/**
 * Newest first, so the first entry is the deed just done.
 */
const deeds = () =>
  kivora.service.db.all<Record<string, string>>(
    "SELECT staff_id, subject_id, deed FROM staff_deed ORDER BY deed_id DESC",
  );

/** All that this folder answers, wherever the address begins. */
const own = new Api(new Hono(), kivora.service);
// This Api serves only to collect the paths; the requests themselves go to kivora. A console added
// to the list is thereby tested without a change here.
for (const part of staffConsoles) part.addRoutes?.(own, kivora.service);

/** Ids and words for which most addresses have an answer. */
const known = {
  class_id: DEMO.room12,
  org_id: DEMO.school,
  district_id: DEMO.district,
  student_id: "person.felix",
  person_id: DEMO.teacher,
  user_q: DEMO.teacher,
  query: DEMO.teacher,
  display_name: "priya",
  prompt_id: "prompt.room-12-leaf",
  object_id: DEMO.teacher,
};

// Each path is tried by GET and POST in each role. A role passes if at least one of the two
// replies isn't a 404 and those that remain are all 403.
describe("nobody else gets anything from the addresses of the staff", () => {
  // The staff's consoles register these too, so they have to be taken out by name, spelt just as
  // they are registered.
  const notOnlyForStaff = [
    // Everybody may see how a domain uses Kivora, see domains.
    "/api/admin/util/lookup_domain",
    "/api/infographic/generate_domain_infographic",
    "/api/infographic/email_iste_infographic",
    "/pages/infographic/:id",
    // Schools take a child out of an account, too.
    "/api/org/remove_child_tool",
  ];
  // These are listed by hand and held to the same rule. An address that no staff console registers
  // is tested only if it is added here.
  const elsewhere = [
    "/api/class/delete",
    "/api/class/edit_third_party_ids",
    "/api/district/toggle_disable_full_sync",
    "/api/org/add_domain",
    "/api/org/remove_domain",
    "/api/org/get_roster_sync_log_file",
    "/api/person/student/edit_clever_ids",
    "/api/person/student/edit_classlink_ids",
    "/api/prompt/editorial/settings",
  ];
  const callers = {
    teacher: kivora.as(DEMO.teacher),
    schoolAdmin: kivora.as(DEMO.schoolAdmin),
    districtAdmin: kivora.as(DEMO.districtAdmin),
    family: kivora.as(DEMO.family),
    student: kivora.as(DEMO.student),
    sharedDevice: kivora.asClass(DEMO.room3, "person.obi"),
    support: kivora.as(DEMO.support),
  };
  const paths = [...own.paths].filter((path) => !notOnlyForStaff.includes(path));
  test.each([...paths, ...elsewhere])("%s", async (path) => {
    const admitted = [];
    for (const [role, caller] of Object.entries(callers)) {
      // Support has addresses of its own under this prefix. On the others it must be refused like
      // everybody else.
      if (role === "support" && path.startsWith("/api/support/")) continue;
      const replies = [await caller.get(path, known), await caller.post(path, known)];
      // Most are either a GET or a POST; the other isn't there.
      const outcomes = replies.map(({ outcome }) => outcome).filter((outcome) => outcome !== 404);
      // Two 404s count as a failure as well, since they would prove nothing about rights. So 403
      // with 404 passes, while 404 with 404, or 403 with OK, is noted.
      if (!outcomes.length || outcomes.some((outcome) => outcome !== 403)) admitted.push({ role, outcomes });
    }
    // Comparing the list itself, not its length, makes a failure show the role and its outcomes.
    expect(admitted).toEqual([]);
    const visitors = [await kivora.visitor.get(path, known), await kivora.visitor.post(path, known)];
    // Somebody who isn't signed in may be turned away with another outcome than 403, so only
    // success is ruled out.
    expect(visitors.map(({ outcome }) => outcome)).not.toContain("OK");
  });
});

test("no page of the staff tells what lets somebody into an account or a class", async () => {
  // People without a password are left out because includes would turn a null into the text
  // "null", which may well occur in JSON.
  const secrets = kivora.service.db.all<{ secret: string }>(
    `SELECT password_hash AS secret FROM person WHERE password_hash IS NOT NULL
     UNION SELECT code FROM class_code UNION SELECT token_hash FROM session UNION SELECT code_hash FROM home_code`,
  );
  const manager = kivora.as(DEMO.staffManager);
  // This lookup is sent by POST and so has a request of its own; the loop below uses GET alone.
  const replies = [(await manager.post("/api/admin/util/lookup_user", known)).response];
  for (const path of own.paths) replies.push((await manager.get(path, known)).response);
  // Paths without a GET add nothing to search. This makes sure that enough pages did answer, or
  // the checks below would pass on empty replies.
  expect(replies.filter(Boolean).length).toBeGreaterThan(20);
  const told = JSON.stringify(replies);
  // The column's name is looked for too, which catches a person's row sent whole even if its hash
  // is null.
  expect(told).not.toContain("password_hash");
  expect(secrets.filter(({ secret }) => told.includes(secret))).toEqual([]);
});

test("the figures of a day before Kivora began are nothing, not a division by it", async () => {
  const { response } = await staff.get<DailyStatistics>("/api/admin/dashboard/stats2", {
    date: "2001-02-03",
  });
  expect(response.date).toBe("2001-02-03");
  expect(response.dod_class_growth.engaged_classes.num_total).toBe(0);
  // A comparison with an empty week has to give 0. A NaN would arrive as null, because JSON has no
  // such number.
  expect(response.wow_counts.num_new_items_7d).toEqual({ cur_val: 0, wow: 0 });
  expect((await staff.get("/api/admin/dashboard/stats2", { date: "yesterday" })).outcome).toBe(400);
});

test("the most active class comes first, with its teachers", async () => {
  const { response } = await staff.get("/api/admin/dashboard", { start_date: 0, count: 10, start: 0 });
  const counts = response.top_classes.map(({ count }: { count: number }) => count);
  // toSorted works on a copy. With sort the list would be put in order in place and then compared
  // with itself, which can't fail.
  expect(counts).toEqual(counts.toSorted((one: number, other: number) => other - one));
  expect(response.top_classes[0].obj.teachers.objects[0].email).toContain("@kivora.test");
  // Beyond the last class the page is empty, but the total stays the same.
  const behindItsEnd = (await staff.get("/api/admin/dashboard", { start: 250 })).response;
  expect(behindItsEnd).toMatchObject({ total: response.total, top_classes: [] });
});

test("a district of high value is found as one, and who marked it is kept", async () => {
  const find = async () => {
    const params = { high_value: true, search_term: "WILLOW" };
    return (await staff.get<StaffDistrictPage>("/api/admin/districts_dashboard", params)).response.hits_count;
  };
  // Nothing is found before the mark is set, so the later hit is due to the mark and not to the
  // search term alone.
  expect(await find()).toBe(0);
  const mark = { district_id: DEMO.district, high_value: true };
  const { response } = await staff.post("/api/admin/util/update_district_high_value", mark);
  expect(response.district.high_value).toBe(true);
  expect(await find()).toBe(1);
  // The deed names both the member of staff and the district.
  expect(deeds()[0]).toMatchObject({ staff_id: DEMO.staff, subject_id: DEMO.district });
});

test("a school's note and mark are for staff alone", async () => {
  const org_id = DEMO.school;
  const note = { org_id, internal_note: "Moves to a new building in May" };
  expect((await kivora.as(DEMO.schoolAdmin).post("/api/org/edit_internal_note", note)).outcome).toBe(403);
  await staff.post("/api/org/edit_internal_note", note);
  // former_note is the text that the writer believes to be there. The note has been filled in
  // since, so this one is refused and doesn't overwrite it.
  const late = { org_id, internal_note: "Call them", former_note: "" };
  expect((await staff.post("/api/org/edit_internal_note", late)).outcome).toBe(409);
  await staff.post("/api/admin/util/update_org_high_value", { org_id, high_value: true });
  const { response } = await staff.get<StaffSchoolPage>("/api/admin/schools_dashboard", {
    high_value: true,
    hide_archived_schools: 1,
    search_term: org_id,
  });
  // Spreading the first note in here also shows that the refused one changed nothing.
  expect(response).toMatchObject({ hits_count: 1, schools: [{ ...note, high_value: true }] });
  expect(response.schools[0]!.approx_percent_engaged_students).toBeGreaterThan(0);
  // Unlike hits_count, this figure isn't narrowed down to the one school searched for.
  expect(response.school_count).toBeGreaterThan(1);
  const { response: info } = await kivora.as(DEMO.teacher).get("/api/org/info", { org_id });
  // The whole reply is searched as text, so the note can't hide under another field's name.
  expect(JSON.stringify(info)).not.toContain(note.internal_note);
});

test("surveys are found by wave, role and person", async () => {
  const find = async (params: object) =>
    (await staff.get<SurveyPage>("/api/admin/survey_dashboard", { ...params })).response;
  // The statistics are optional in the reply, so they are asked for here and read below.
  const all = await find({ load_stats: 1 });
  expect(all.survey_count).toBe(5);
  expect(all.satisfaction_survey_stats!.teacher_satisfaction_score_28d_rolling).toBe(4);
  // The filter is sent as the text "false" and must leave the one survey that has another tag.
  const rolling = await find({ initial_tag_filter: "false", role_filter: "parent" });
  expect(rolling.surveys).toMatchObject([{ user_id: DEMO.family2, tags: ["180"] }]);
  // The search term may be a person's id.
  expect((await find({ survey_type: "nps", search_term: DEMO.teacher })).survey_count).toBe(1);
});
