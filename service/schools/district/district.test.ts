/*
 * Tries the routes for districts and school administrators against a running test service, as
 * several demo people and as the administrator of another district. The tests share one database
 * and one outbox and run in order, so what one changes stays for the next: a class ends, ids are
 * given, posts vanish. Counts are therefore compared with a number taken just before. The last
 * test takes the school administrator's role away, so tests that need that role belong above it.
 */
import { expect, test, vi } from "vitest";
import type { LookedUpUser, UnknownStudentPage } from "../../../src/core/records/district";
import { DEMO } from "../../people/demo";
import { startTestService, type Caller } from "../../test_service";

const kivora = await startTestService();
const { db, now, outbox } = kivora.service;
const admin = kivora.as(DEMO.schoolAdmin);
const district = kivora.as(DEMO.districtAdmin);
const staff = kivora.as(DEMO.staff);
const SCHOOL = { org_id: DEMO.school };
const DISTRICT = { district_id: DEMO.district };

// Another district, whose administrator may do nothing in the first one.
db.put("district", { district_id: "district.other", name: "Other District", create_date: now() });
db.put("person_role", { person_id: DEMO.newTeacher, role: "district_admin", scope_id: "district.other" });
const stranger = kivora.as(DEMO.newTeacher);
const MESSAGES = { ...DISTRICT, setting_group_key: "messaging" };

// The third value names the callers let in, in the order in which the callers are listed below.
test.each<[request: string, params: Record<string, string>, admitted: string]>([
  ["get /api/district/dashboard_stats", DISTRICT, "district staff"],
  ["get /api/district/look_up_user", { ...DISTRICT, query: "teacher@kivora.test" }, "district staff"],
  ["get /api/district/settings", MESSAGES, "district staff"],
  ["post /api/district/toggle_disable_full_sync", DISTRICT, "staff"],
  ["post /api/district/bulk_archive_classes", { ...DISTRICT, end_timestamp: "1" }, "district staff"],
  ["get /api/org/get_class_dates", SCHOOL, "admin district staff"],
  ["get /api/org/unknown_student_list", SCHOOL, "admin district staff"],
  ["get /api/org/overview", SCHOOL, "admin district staff"],
])("%s is for those who administer it", async (request, params, admitted) => {
  const callers: Record<string, Caller> = {
    admin,
    district,
    staff,
    stranger,
    teacher: kivora.as(DEMO.teacher),
  };
  const [method, path] = request.split(" ") as ["get" | "post", string];
  const found = [];
  for (const [who, caller] of Object.entries(callers)) {
    // Whatever isn't a 403 counts as let in, also a 400: the archiving row may find no class older
    // than its timestamp of 1 and still pass.
    if ((await caller[method](path, params)).outcome !== 403) found.push(who);
  }
  expect(found.join(" ")).toBe(admitted);
});

test("a district finds its own people, whatever they are at which school, and nobody else", async () => {
  // The query may be an email address, in whatever case, or a person's id; the calls below try
  // each.
  const find = (query: string) =>
    district.get<{ user: LookedUpUser }>("/api/district/look_up_user", { ...DISTRICT, query });
  const { response } = await find("TwoSchools@kivora.test");
  expect(response.user.schools.map(({ name, roles }) => [name, ...roles])).toEqual([
    ["Harbour Lane School", "teacher"],
    ["Willowbrook Primary", "teacher"],
  ]);
  const felix = await find("person.felix");
  expect(felix.response.user.schools[0]).toMatchObject({ families: [{ name: "Rosa Marchetti" }] });
  // The other district's administrator, a member of staff and an unknown address get the same
  // answer, so it doesn't tell whether such a person exists.
  for (const other of [DEMO.newTeacher, DEMO.staff, "nobody@kivora.test"]) {
    expect((await find(other)).error?.error_title).toBe("Nobody found");
  }
});

test("students are active who signed in, also if they have left, or who made a post on a device of their class", async () => {
  const count = async () => {
    const { response } = await district.get("/api/district/dashboard_stats", DISTRICT);
    return response.stats.num_7d_active_students;
  };
  const before = await count();
  // Were nobody active to begin with, the drop by one below would mean nothing.
  expect(before).toBeGreaterThan(0);
  // Amara counted through posts alone, so without them the number falls by one.
  db.run("DELETE FROM item WHERE author_id = 'person.amara'");
  expect(await count()).toBe(before - 1);
  // Signing out needs a session first. That visit makes Amara active again, though no session is
  // left afterwards.
  await kivora.as("person.amara").post("/api/auth/logout");
  expect(await count()).toBe(before);
});

test("the days on which somebody was there stay when they sign out", async () => {
  const DAY = 24 * 3600;
  const lastTime = now();
  // The spy lets the real clock through until a value is set. The time above was taken before, as
  // the point from which days are counted back.
  const clock = vi.spyOn(kivora.service, "now");
  const seen = async () => {
    const query = "twoschools@kivora.test";
    const { user } = (await district.get("/api/district/look_up_user", { ...DISTRICT, query })).response;
    const { teacher_list } = (await admin.get("/api/org/teacher_list", SCHOOL)).response;
    const row = teacher_list.find(({ teacher_info }: any) => teacher_info.person_id === DEMO.twoSchools);
    return [user.num_times_seen_28d, row.teacher_info.last_seen_time];
  };
  // Nobody has been there yet: no days, and no last time at all.
  expect(await seen()).toEqual([0, undefined]);
  // Forty days ago lies outside the 28 days, the two visits of one day count once, and today adds
  // another: two days in all.
  for (const daysAgo of [40, 2, 2, 0]) {
    clock.mockReturnValue(lastTime - daysAgo * DAY);
    await kivora.as(DEMO.twoSchools).post("/api/auth/logout");
  }
  expect(await seen()).toEqual([2, lastTime]);
  // Later tests compare with the real time, so the clock must run again.
  clock.mockRestore();
});

test("a district's choice counts for its schools at once, and can be given back to them", async () => {
  const choose = (value: string) =>
    district.post("/api/district/settings", {
      ...MESSAGES,
      updated_settings: { students_can_msg_enum: value },
    });
  // Asked as the school's administrator, to see the district's choice from the school's side.
  const locked = async () => (await admin.get("/api/org/info", SCHOOL)).response.locked_settings as string[];
  await choose("NONE");
  expect(await locked()).toEqual(["students_can_msg_enum"]);
  // This value lifts the lock instead of fixing a setting, so the list is empty again.
  await choose("SCHOOLS_DECIDE");
  expect(await locked()).toEqual([]);
});

test("only classes from before a day that has passed are archived", async () => {
  const count = () =>
    db.count("SELECT count(*) FROM class WHERE org_id = @org_id AND archive_date IS NULL", SCHOOL);
  const archive = (end_timestamp?: number) =>
    admin.post("/api/org/bulk_archive_classes", { ...SCHOOL, end_timestamp });
  const before = count();
  // Neither a missing day nor one still to come may end a class, which the unchanged count
  // confirms.
  expect((await archive()).outcome).toBe(400);
  expect((await archive(now() + 1000)).outcome).toBe(400);
  expect(count()).toBe(before);
  const club = { id: DEMO.readingClub };
  // Puts this class alone before the cut: 100 is less than 100.5, while the other classes began
  // later, so the count falls by exactly one.
  db.run("UPDATE class SET create_date = 100 WHERE class_id = @id", club);
  // As many devices as a large school has.
  db.run(
    `INSERT INTO session (session_id, token_hash, class_id, create_date, last_used)
     SELECT key, key, @id, 1, 1 FROM json_each(@devices)`,
    { ...club, devices: JSON.stringify(Array(2500).fill(1)) },
  );
  expect((await archive(100.5)).outcome).toBe("OK");
  expect(count()).toBe(before - 1);
  // Ending the class must also remove the sessions of its devices, all 2500 of them.
  expect(db.has("SELECT 1 FROM session WHERE class_id = @id", club)).toBe(false);
  // The same day a second time finds the class already archived, which is an error and not a
  // silent success.
  expect((await archive(100.5)).error?.error_title).toBe(
    "No classes from before this day are left to archive.",
  );
});

test("ids are given to all or to nobody", async () => {
  const list = async () => {
    const { response } = await admin.get<UnknownStudentPage>("/api/org/unknown_student_list", SCHOOL);
    return response.students.objects.map(({ person_id }) => person_id);
  };
  // Needs at least three students without an id; the first gets one, the others stay for the
  // requests that fail.
  const [first, second, third] = await list();
  const give = (ids: Record<string, string>) =>
    admin.post("/api/org/bulk_update_student_ids", { ...SCHOOL, student_id_data: ids });
  expect((await give({ [first!]: "A-1" })).outcome).toBe("OK");
  // A-2 would be fine by itself, but A-1 is taken, so neither may be stored.
  expect((await give({ [second!]: "A-2", [third!]: "A-1" })).outcome).not.toBe("OK");
  // Here the ids clash within one request, though neither is in use yet.
  expect((await give({ [second!]: "A-2", [third!]: "A-2" })).outcome).toBe(400);
  // A colleague was faster.
  expect((await give({ [second!]: "A-2", [first!]: "A-3" })).outcome).toBe(400);
  // Each failed request held a valid id for the second student. That they are still listed shows
  // that nothing was stored in part.
  expect(await list()).toEqual(expect.arrayContaining([second, third]));
  expect(await list()).not.toContain(first);
});

test("the activity report counts what was handed in this week, also for older activities, and no drafts", async () => {
  const DAY = 24 * 3600;
  const class_id = "class.report";
  db.put("class", { class_id, org_id: DEMO.school, class_name: "Report", create_date: 0 });
  db.put("person", { person_id: "person.kim", display_name: "Kim", create_date: 0 });
  db.put("class_member", { class_id, person_id: "person.kim", role: "student", join_date: 0 });
  // Each activity tries one case: assigned long ago but answered this week, begun with status -2,
  // and not answered at all.
  const works: [prompt: string, assignedDaysAgo: number, status?: number][] = [
    ["older", 10, 1],
    ["begun", 3, -2],
    ["new", 2],
  ];
  for (const [prompt_id, days, approval_status] of works) {
    const create_date = now() - days * DAY;
    db.put("activity", {
      prompt_id,
      class_id,
      state: "published",
      publish_date: create_date,
      create_date,
      share_token: "",
    });
    // The activity without a status stays without an answer.
    if (approval_status === undefined) continue;
    const item = {
      item_id: `item.${prompt_id}`,
      class_id,
      primary_item_type: "note",
      approval_status,
      share_token: "",
    };
    // Two days ago lies outside the last day but within the week, which keeps the two columns
    // apart.
    db.put("item", { ...item, create_date: now() - 2 * DAY, in_response_to_prompt_id: prompt_id });
    db.put("item_person", { item_id: item.item_id, person_id: "person.kim" });
  }
  await admin.get("/api/org/send_student_activity_email", SCHOOL);
  const report = await (await admin.fetch(outbox.to("schooladmin@kivora.test")!.link!)).text();
  // Posts of a day and of a week, activities done and left.
  expect(report).toMatch(/Kim,.*,0,1,1,2\r/);
});

test("the activity report comes by mail, for whoever asked alone", async () => {
  await admin.get("/api/org/send_student_activity_email", SCHOOL);
  const { text, link } = outbox.to("schooladmin@kivora.test")!;
  // The mail holds one line for each report; its own link is the first of them, by student.
  const [, byClass] = /Report by Student: .*\nReport by Class: (.*)/.exec(text)!;
  const report = await (await admin.fetch(link!)).text();
  expect(report).toContain("Hana Sato");
  const rooms = (await (await admin.fetch(byClass!)).text()).match(/Room \d+/g);
  // The set keeps the order of first appearance. Room 3 comes before Room 12 by number, where
  // plain text order would turn them round.
  expect([...new Set(rooms)]).toEqual(["Room 3", "Room 12"]);
  // Signed in, but not the person sealed into the link.
  expect((await stranger.fetch(link!)).ok).toBe(false);
  // A day later they may have left the school.
  db.remove("person_role", { person_id: DEMO.schoolAdmin });
  // The link's day isn't over and the person is the right one; only the lost role closes it.
  expect((await admin.fetch(link!)).ok).toBe(false);
});
