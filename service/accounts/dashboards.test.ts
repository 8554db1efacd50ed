/*
 * Checks who may read and change classes, accounts and dashboards, by sending requests as
 * different demo people and comparing outcomes and answers. One service with its demo data serves
 * all the tests, so changes made by one are seen by those after it. Some tests therefore undo what
 * they set, and others depend on their place: the class is renamed halfway through, and an
 * outsider becomes a member at the end. The database, codes and feature flags are touched directly
 * where a request wouldn't show or prepare enough.
 */
import sharp from "sharp";
import { expect, test, vi } from "vitest";
import type { ClassInfo } from "../../src/core/records/class_info";
import { setFeatureFlag } from "../core/feature_flags";
import { classCode, familySignupUrl, shownCode } from "../people/class_codes";
import { DEMO } from "../people/demo";
import { startTestService, type Caller } from "../test_service";

/**
 * Started once for the whole run and not reset between tests.
 */
const kivora = await startTestService();
const { service, visitor } = kivora;

/** Everybody who tries each address below. */
const PEOPLE: Record<string, Caller> = {
  teacher: kivora.as(DEMO.teacher),
  family: kivora.as(DEMO.family),
  pending: kivora.as(DEMO.pendingFamily),
  student: kivora.as(DEMO.student),
  room12: kivora.asClass(DEMO.room12),
  felix: kivora.asClass(DEMO.room12, "person.felix"),
  room3: kivora.asClass(DEMO.room3),
  schoolAdmin: kivora.as(DEMO.schoolAdmin),
  districtAdmin: kivora.as(DEMO.districtAdmin),
  staff: kivora.as(DEMO.staff),
  visitor,
};

const CLASS = { class_id: DEMO.room12 };

// Each row holds a request, its parameters and the names of those admitted. The names must stand
// in the same order as in PEOPLE, because they are compared as one joined text.
test.each<[path: string, params: Record<string, string>, admitted: string]>([
  ["GET /api/person/teacher/get_dashboard_info_v3", {}, "teacher staff"],
  ["GET /api/person/parent/dashboard_v3", {}, "family pending"],
  ["GET /api/person/student/get_dashboard_info_v3", {}, "student felix"],
  ["GET /api/class/get_dashboard_info", {}, "room12 felix room3"],
  ["GET /api/person/org_admin/get_dashboard_info", {}, "schoolAdmin districtAdmin"],
  ["GET /api/class/info_v2", CLASS, "teacher family room12 felix schoolAdmin districtAdmin staff"],
  ["GET /api/class/students", CLASS, "teacher family room12 felix schoolAdmin districtAdmin staff"],
  ["GET /api/class/student_groups", CLASS, "teacher family room12 felix schoolAdmin districtAdmin staff"],
  [
    "GET /api/class/feed/students_filter",
    CLASS,
    "teacher family room12 felix schoolAdmin districtAdmin staff",
  ],
  ["POST /api/class/tags/add", { ...CLASS, tag_name: "Art" }, "teacher schoolAdmin districtAdmin staff"],
  [
    "POST /api/person/student/edit",
    { student_id: "person.felix", first_name: "Felix" },
    "teacher schoolAdmin districtAdmin staff",
  ],
  [
    "POST /api/person/set_profile_photo",
    { person_id: "person.felix", photo_id: "sun" },
    "teacher felix schoolAdmin districtAdmin staff",
  ],
  ["GET /api/person/parent/child_classes", { child_id: "person.felix" }, "family"],
  ["GET /api/org/info", { org_id: DEMO.school }, "teacher schoolAdmin districtAdmin staff"],
  ["GET /api/district/info", { district_id: DEMO.district }, "districtAdmin staff"],
  [
    "GET /api/app/location_data",
    {},
    "teacher family pending student room12 felix room3 schoolAdmin districtAdmin staff visitor",
  ],
])("%s is for those it concerns", async (request, params, admitted) => {
  const [method, path] = request.split(" ") as ["GET" | "POST", string];
  const outcomes: [string, unknown][] = [];
  for (const [name, caller] of Object.entries(PEOPLE)) {
    // One caller after another, so the outcomes keep the order of PEOPLE. In the POST rows each
    // admitted caller really writes, with the same values every time.
    const { outcome } = await (method === "GET" ? caller.get(path, params) : caller.post(path, params));
    outcomes.push([name, outcome]);
  }
  expect(
    outcomes
      .filter(([, outcome]) => outcome === "OK")
      .map(([name]) => name)
      .join(" "),
  ).toBe(admitted);
  // Everybody else hears why: not signed in, or no access.
  expect(
    outcomes.every(([name, outcome]) => outcome === "OK" || outcome === (name === "visitor" ? 610 : 403)),
  ).toBe(true);
});

test("a class shows its codes and addresses only to those who manage it", async () => {
  const info = async (caller: Caller) => (await caller.get<ClassInfo>("/api/class/info_v2", CLASS)).response;
  const forTeacher = await info(PEOPLE.teacher!);
  expect(forTeacher).toMatchObject({ name: "Room 12", num_students: 8, pending_parent_signup_count: 1 });
  expect(forTeacher.teachers.objects[0]!.email).toBe("teacher@kivora.test");
  // A plain fetch carries no caller's session: the address of the picture has to be enough by
  // itself.
  const picture = await fetch(forTeacher.qr_code_url!);
  expect(await picture.text()).toContain("<svg");
  // The address mustn't contain the code, or whoever reads the address could sign in with it.
  expect(forTeacher.qr_code_url).not.toContain(shownCode(service, "qr", DEMO.room12, DEMO.teacher).code);
  for (const name of ["family", "room12", "felix"]) {
    const text = JSON.stringify(await info(PEOPLE[name]!));
    // Searching the whole answer as text also finds fields nested in teachers or students.
    expect(text).not.toMatch(/qr_code_url|@kivora|org_person_id|clever_ids|last_name/);
  }
});

test("an outsider reads the name of a class by its sign-up link, and no more", async () => {
  // The token is the last part of the sign-up link's path.
  const class_signup_token = familySignupUrl(service, DEMO.room12).split("/").at(-1);
  const ask = (caller: Caller, class_id: string) =>
    caller.get("/api/class/info_v2", { class_id, class_signup_token });
  for (const [caller, refusal] of [
    [visitor, 610],
    [kivora.as(DEMO.newTeacher), 403],
  ] as const) {
    // An exact comparison: one more field in the answer would fail here.
    expect((await ask(caller, DEMO.room12)).response).toEqual({ class_id: DEMO.room12, name: "Room 12" });
    // The token belongs to Room 12. For another class it counts for nothing, and the caller gets
    // the usual refusal: 610 when not signed in, 403 when signed in.
    expect((await ask(caller, DEMO.room3)).outcome).toBe(refusal);
  }
});

test("a class is edited one setting at a time, with values it knows", async () => {
  const edit = (changes: object) => PEOPLE.teacher!.post("/api/class/edit", { ...CLASS, ...changes });
  const { response } = await edit({ auto_approval: "1" });
  // The second value shows that changing one setting leaves another as it was.
  expect([response.class.auto_approval, response.class.student_editing_enabled]).toEqual([true, true]);
  // The new name stays for the rest of the run, so tests that expect "Room 12" have to come before
  // this one.
  expect((await edit({ class_name: "Room 12 Explorers" })).response.class.name).toBe("Room 12 Explorers");
  // A name of nothing but blanks counts as missing.
  expect((await edit({ class_name: "  " })).outcome).toBe(400);
  expect((await edit({ theme_id: "theme.pine" })).response.theme.name).toBe("Pine");
  expect((await edit({ folder_selection_mode: "everybody" })).outcome).toBe(400);
  expect((await edit({ student_sign_in_mode: "anything" })).outcome).toBe(400);
  expect((await edit({ icon_id: "https://elsewhere.test/a.png" })).outcome).toBe(400);
  // The sample student is counted like any other, which makes 9 of 8. Switching it off again
  // restores the number for later tests.
  expect((await edit({ sample_student_enabled: "1" })).response.class.num_students).toBe(9);
  expect((await edit({ sample_student_enabled: "0" })).response.class.num_students).toBe(8);
});

test("consent is asked for once, where the law wants it", async () => {
  const path = "/api/person/teacher/get_dashboard_info_v3";
  const teacher = kivora.as(DEMO.coteacher);
  // With no country played, the visitor counts as coming from the United States, where no consent
  // is asked for.
  expect((await teacher.get(path)).response.data_protections).toBeUndefined();
  setFeatureFlag(service, "spoof_country_of_origin", "FR");
  const both = { tos_and_privacy_policy: true, parental_consent: true };
  expect((await teacher.get(path)).response.data_protections).toEqual(both);
  // The order differs from the service's own list on purpose of the check: consents are recognised
  // by name, not by position.
  const data_protection_requirements = "parental_consent,tos_and_privacy_policy";
  await teacher.post("/api/person/update_settings", { data_protection_requirements });
  expect((await teacher.get(path)).response.data_protections).toBeUndefined();
  // "IP" stands for no played country, so visits come from the United States again. Left at "FR",
  // later dashboards would ask for consents too.
  setFeatureFlag(service, "spoof_country_of_origin", "IP");
});

// The first student has an account, the second comes through a class session. The offer in the
// settings must agree with what the address then does, so that nobody is offered a download that
// ends in a 403.
test.each([
  ["student", "editable", "OK"],
  ["felix", "hidden", 403],
])("the settings offer their journals to %s where they come", async (name, offer, outcome) => {
  const student = PEOPLE[name]!;
  const { response } = await student.get("/api/person/student/get_dashboard_info_v3");
  expect(response.account_settings_config.archive_download).toBe(offer);
  expect((await student.get("/api/person/parent/get_student_class_ids")).outcome).toBe(outcome);
});

test("a hint that was seen stays seen", async () => {
  const teacher = kivora.as(DEMO.twoSchools);
  await teacher.post("/api/person/add_seen_feature_nux", { seen_feature: "MULTIPAGE" });
  const { response } = await teacher.post("/api/person/add_seen_feature_nux", {
    seen_feature: "FRAMES_ITEM",
  });
  // Both hints must be there, as the second call adds to the first. Other hints may be there as
  // well.
  expect(response.nux_flags).toEqual(expect.arrayContaining(["FRAMES_ITEM", "MULTIPAGE"]));
  const dashboard = (await teacher.get("/api/person/teacher/get_dashboard_info_v3")).response;
  expect(dashboard.nux_flags).toEqual(response.nux_flags);
  expect(dashboard.teaches_orgs.objects).toHaveLength(2);
  expect(dashboard.teacher.org_teaches_orgs_ids).toHaveLength(2);
});

test("a child's code lets family in at once; without it the teacher decides", async () => {
  const family = kivora.as(DEMO.family2);
  const chloe = { class_id: DEMO.room12, child_id: "person.chloe" };
  // A family code made for this one child, not for the class as a whole.
  const { code } = classCode(service, "family", DEMO.room12, { person_id: "person.chloe" });
  const scanned = (await visitor.get("/api/qr_code/scan", { qr_code: code })).response;
  expect([scanned.type, scanned.student.person_id]).toEqual([
    "CLASS_ID_AND_CLASS_TOKEN_AND_STUDENT_ID",
    "person.chloe",
  ]);
  expect(scanned.class.invite_url).toMatch(`${service.pageOrigin}/#/class/`);

  const connect = (params: object) => family.post("/api/class/add_parent", { ...chloe, ...params });
  const sees = async () =>
    (await family.get("/api/person/parent/child_classes", { child_id: "person.chloe" })).outcome;
  const class_signup_token = familySignupUrl(service, DEMO.room12).split("/").at(-1);
  // Knowing the ids of class and child isn't enough: with neither token nor code the answer is
  // 404.
  expect((await connect({})).outcome).toBe(404);
  // The sign-up link goes to the whole class, so it only leaves a request that waits for approval,
  // and until then the child's classes stay closed with a 403.
  expect((await connect({ class_signup_token })).response.need_approval).toBe(true);
  expect(await sees()).toBe(403);
  expect((await connect({ qr_code: "WRONG" })).outcome).toBe(404);
  // The code of one child opens no other.
  expect((await connect({ child_id: "person.dylan", qr_code: code })).outcome).toBe(404);
  // The child's own code settles the waiting request at once.
  expect((await connect({ qr_code: code })).response.need_approval).toBe(false);
  expect(await sees()).toBe("OK");
  // Using the weaker link afterwards mustn't turn an approved connection back into a waiting one.
  expect((await connect({ class_signup_token })).response.need_approval).toBe(false);
  expect((await visitor.get("/api/qr_code/scan", { qr_code: "unknown" })).outcome).toBe(404);
});

test("a photo has to be a picture, and one's own", async () => {
  // A real PNG of 8 by 8 pixels, made here so that the upload has something it can decode.
  const picture = await sharp({ create: { width: 8, height: 8, channels: 3, background: "red" } })
    .png()
    .toBuffer();
  const [teacher, other] = [kivora.as(DEMO.teacher), kivora.as(DEMO.family)];
  const upload = (bytes: Buffer) =>
    teacher.post("/api/person/upload_profile_photo", { image_data: bytes.toString("base64") });
  // Well-formed base64, but the bytes are an SVG with a script, which is refused. The next line
  // sends a single character, too short to encode even one byte.
  expect((await upload(Buffer.from("<svg onload='alert(1)'/>"))).outcome).toBe(400);
  expect((await teacher.post("/api/person/upload_profile_photo", { image_data: "x" })).outcome).toBe(400);
  // The address returned by the upload serves as the photo's id in the next calls.
  const photo_id = (await upload(picture)).response.url;
  // Another account can't take a photo that this teacher uploaded, even when it knows the address.
  expect((await other.post("/api/person/set_profile_photo", { photo_id })).outcome).toBe(400);
  expect((await teacher.post("/api/person/set_profile_photo", { photo_id })).response.profile_photo_url).toBe(
    photo_id,
  );
});

test("rostered ids belong to one owner", async () => {
  const edit = (student_id: string, clever_ids: string) =>
    PEOPLE.staff!.post("/api/person/student/edit_clever_ids", { student_id, clever_ids });
  // Blanks around the ids are dropped and a repeated id is kept once: " c1, c2 ,c1" becomes c1 and
  // c2.
  expect((await edit("person.hana", " c1, c2 ,c1")).response.student.clever_ids).toEqual(["c1", "c2"]);
  // Refused because the student in the line above already holds c2.
  expect((await edit("person.noor", "c2")).outcome).toBe(400);
  // An empty text clears the list.
  expect((await edit("person.hana", "")).response.student.clever_ids).toEqual([]);
});

test("a page that lies idle asks for its counts less often", async () => {
  const poll = async (params: object) =>
    (
      await PEOPLE.teacher!.get("/api/poll/notifications_count", {
        role: "teacher",
        current_interval: 10000,
        ...params,
      })
    ).response;
  const active = await poll({ user_active: "active", page_active: "active" });
  // An active page keeps its interval of 10000. The one waiting parent is the pending family; the
  // family connected in an earlier test was approved and no longer counts.
  expect([active.interval, active.teacher_notification_count[DEMO.room12].unapproved_parent_count]).toEqual([
    10000, 1,
  ]);
  // Idle, the page is told to wait twice as long, 20000 instead of 10000. The next line shows the
  // ceiling: however large the interval sent, the answer is 60000.
  expect((await poll({ user_active: "inactive" })).interval).toBe(20000);
  expect((await poll({ user_active: "inactive", current_interval: 1e9 })).interval).toBe(60000);
});

test("an account tells the others on the device of all that waits in it", async () => {
  const { response } = await PEOPLE.teacher!.get("/api/poll/notifications_count", { role: "teacher" });
  const classes = Object.values<Record<string, number>>(response.teacher_notification_count);
  // Puts the counts of every class and every kind into one list, so that the profile's single
  // number can be compared with their sum.
  const counts = classes.flatMap((count) => Object.values(count));
  const { notification_count } = (await PEOPLE.teacher!.get("/api/person/profile")).response;
  expect(notification_count).toBe(counts.reduce((sum, count) => sum + count));
  // Without this, the comparison would also hold if both sides were zero.
  expect(notification_count).toBeGreaterThan(0);
});

test("schools are found by name and place", async () => {
  const search = async (school_name: string) =>
    (await visitor.get("/api/school/school_search", { school_name })).response.school_results;
  expect(await search("oak")).toHaveLength(11);
  // Words of the name and of the place are matched together, and the best match has to come first.
  expect((await search("oak elementary austin"))[0]).toMatchObject({
    name: "Oak Elementary",
    normalized_state: "TX",
  });
  // The percent sign is a wildcard in SQL's LIKE. Here it must be searched for as a plain
  // character, or it would find every school.
  expect(await search("%")).toEqual([]);
  // Visitors search with each letter, and there may be a hundred thousand schools.
  const reads = vi.spyOn(service.db, "column");
  await search("oak austin");
  const [sql, values] = reads.mock.calls.find(([sql]) => sql.includes("FROM school_record"))!;
  // Asks SQLite how it would run the very query that the search has just sent, with the same
  // values.
  const plan = service.db.all<{ detail: string }>(`EXPLAIN QUERY PLAN ${sql}`, values);
  // A covering index answers from the index alone, without reading the table's rows. A change to
  // the query or the index that loses this fails here, even if the results stay right.
  expect(plan[0]!.detail).toContain("COVERING INDEX school_record_text");
  reads.mockRestore();
});

test("who only helps in a class of a school makes no classes for it", async () => {
  const place = { class_id: DEMO.room12, person_id: DEMO.newTeacher, role: "teacher", join_date: 0 } as const;
  // Written straight into the database, without an invitation. An earlier test needs this person
  // as an outsider to the class, so this one has to run after it.
  service.db.put("class_member", place);
  const { response } = await kivora.as(DEMO.newTeacher).get("/api/person/teacher/get_dashboard_info_v3");
  // The array must have exactly one entry: the school appears because of the class, but marked as
  // not the teacher's own.
  expect(response.teaches_orgs.objects).toMatchObject([{ org_id: DEMO.school, is_own: false }]);
});
