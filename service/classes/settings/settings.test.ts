/*
 * Runs the class settings through their addresses against one test service with demo data: who is
 * admitted, how edits, resets and invitations affect sign-ins, how classes end, and how Google
 * rosters are matched to accounts. The service and its database are shared by all tests here, so
 * changes to the demo class last from one test to the next. Tests therefore undo what would
 * disturb later ones, or work on a class they create themselves. Some steps write rows directly
 * where a situation has to exist before the request under test.
 */
import { expect, test } from "vitest";
import type { ClassInfo } from "../../../src/core/records/class_info";
import { classCode, findClassCode } from "../../people/class_codes";
import { DEMO } from "../../people/demo";
import { joinAwaitingClasses } from "../../people/google_roster";
import { startTestService, type Caller } from "../../test_service";

const kivora = await startTestService();
const { service } = kivora;

const CLASS = { class_id: DEMO.room12 };

/** Everybody who tries each address below. */
const people = (): Record<string, Caller> => ({
  teacher: kivora.as(DEMO.teacher),
  otherTeacher: kivora.as(DEMO.twoSchools),
  family: kivora.as(DEMO.family),
  student: kivora.as(DEMO.student),
  felix: kivora.asClass(DEMO.room12, "person.felix"),
  schoolAdmin: kivora.as(DEMO.schoolAdmin),
  districtAdmin: kivora.as(DEMO.districtAdmin),
  staff: kivora.as(DEMO.staff),
  visitor: kivora.visitor,
});

/**
 * Names have to stand in the order of the keys in people, since the outcomes are joined and
 * compared as one string.
 */
const MANAGERS = "teacher schoolAdmin districtAdmin staff";
const ADMINISTRATORS = "schoolAdmin districtAdmin staff";

test("a class that a roster fills names that roster", async () => {
  const { db } = service;
  // The link to the roster is written directly, and it alone has to make the class report its
  // integration.
  db.put("outside_id", { provider: "classlink", outside_id: "room-12", owner_id: DEMO.room12 });
  const { response } = await kivora.as(DEMO.schoolAdmin).get<ClassInfo>("/api/class/info_v2", CLASS);
  expect(response).toMatchObject({ integration_type: "classlink", classlink_ids: ["room-12"] });
  // Taken away again, since the tests below use the same class and expect no roster behind it.
  db.run("DELETE FROM outside_id WHERE outside_id = 'room-12'");
});

// The rows run in order and build on each other. Adding the second teacher comes before removing
// them, and archiving before unarchiving, so the class is active again for the tests that follow.
// Removing an unknown teacher still counts as OK for those who manage the class.
test.each<[path: string, params: Record<string, string>, admitted: string]>([
  ["POST /api/class/edit", CLASS, MANAGERS],
  ["POST /api/class/edit_third_party_ids", { ...CLASS, integration_type: "clever" }, "staff"],
  ["GET /api/class/skills_color_schemes", CLASS, MANAGERS],
  ["POST /api/class/generate_invite_coteacher_link", CLASS, MANAGERS],
  ["POST /api/class/send_invite_coteacher_email", { ...CLASS, to_address: "new@school.test" }, MANAGERS],
  ["POST /api/class/remove_teacher", { ...CLASS, teacher_id: "person.nobody" }, MANAGERS],
  ["GET /api/org/get_all_org_teachers", { org_id: DEMO.school }, ADMINISTRATORS],
  [
    "POST /api/org/add_teacher_to_class",
    { ...CLASS, org_id: DEMO.school, teacher_id: DEMO.twoSchools },
    ADMINISTRATORS,
  ],
  ["POST /api/class/remove_teacher", { ...CLASS, teacher_id: DEMO.twoSchools }, MANAGERS],
  ["POST /api/class/create_class_v2", { class_name: "New" }, "teacher otherTeacher staff"],
  ["POST /api/class/invalidate_qr_codes", CLASS, MANAGERS],
  ["POST /api/class/archive", CLASS, MANAGERS],
  ["POST /api/class/unarchive", CLASS, MANAGERS],
])("%s is for those who may change the class", async (request, params, admitted) => {
  const [method, path] = request.split(" ") as ["GET" | "POST", string];
  const outcomes: [string, unknown][] = [];
  // The callers are made anew for each row, so a device that one row has signed out starts the
  // next one signed in. They ask one after another: when the added teacher is to be removed, the
  // class's teacher goes first, so that the removed one is already refused.
  for (const [name, caller] of Object.entries(people())) {
    const { outcome } = await (method === "GET" ? caller.get(path, params) : caller.post(path, params));
    outcomes.push([name, outcome]);
  }
  // Only the outcome decides here; what a successful answer contains is left to the tests below.
  const isIn = ([, outcome]: [string, unknown]) => outcome === "OK";
  expect(
    outcomes
      .filter(isIn)
      .map(([name]) => name)
      .join(" "),
  ).toBe(admitted);
  // The class's own device is signed out by some of them.
  expect(outcomes.every((one) => isIn(one) || one[1] === 403 || one[1] === 610)).toBe(true);
});

test("a class belongs to one of the teacher's schools", async () => {
  // The given params come last and so replace the defaults, which lets one call below send a blank
  // name.
  const create = (personId: string, params: object) =>
    kivora.as(personId).post("/api/class/create_class_v2", {
      class_name: " Room 7 ",
      student_sign_in_mode: "google",
      grade_level: "4",
      ...params,
    });
  // This teacher has two schools and names one, so the class must land there and not simply in the
  // first. The spaces around the name are gone in the answer.
  const { response } = await create(DEMO.twoSchools, { org_id: DEMO.school2 });
  expect(response.class).toMatchObject({
    name: "Room 7",
    org_id: DEMO.school2,
    grade_level: "4",
    parent_access: true,
    student_sign_in_mode_v2: "google",
  });
  // A school where the teacher does not teach is refused by schoolOfNewClass before any class is
  // written.
  expect((await create(DEMO.teacher, { org_id: DEMO.school2 })).outcome).toBe(403);
  // Nothing but spaces counts as no name.
  expect((await create(DEMO.teacher, { class_name: " " })).outcome).toBe(400);
  // A teacher without a school still gets a class, and its missing school arrives as null.
  expect((await create(DEMO.newTeacher, {})).response.class.org_id).toBeNull();
});

test("two teachers who change the same class keep each other's changes", async () => {
  const [one, other] = [kivora.as(DEMO.teacher), kivora.as(DEMO.coteacher)];
  // The four edits are sent without waiting for each other, and each carries a single field. An
  // edit that wrote back all settings as it had read them earlier could undo one of the others.
  await Promise.all([
    one.post("/api/class/edit", { ...CLASS, grade_level: "3" }),
    other.post("/api/class/edit", { ...CLASS, class_name: "Room 12 Explorers" }),
    one.post("/api/class/edit", { ...CLASS, likes_enabled: "0" }),
    other.post("/api/class/edit", { ...CLASS, comments_enabled: "0" }),
  ]);
  const { response } = await one.get("/api/class/info_v2", CLASS);
  expect(response).toMatchObject({
    grade_level: "3",
    name: "Room 12 Explorers",
    likes_enabled: false,
    comments_enabled: false,
  });
});

// The second row repeats the first on purpose: by then the mode is already class_code, so nothing
// changes and nobody is signed out. It holds only while the rows run in this order.
test.each<[change: object, staysIn: boolean]>([
  [{ student_sign_in_mode: "class_code" }, false],
  [{ student_sign_in_mode: "class_code" }, true],
  [{ approved_items_visible_to_class: "0" }, false],
  [{ auto_approval: "1" }, true],
])("after %j students are still signed in: %s", async (change, staysIn) => {
  // The device has to be signed in before the edit, or there would be no sign-in for the edit to
  // end.
  const device = kivora.asClass(DEMO.room12);
  expect((await kivora.as(DEMO.teacher).post("/api/class/edit", { ...CLASS, ...change })).outcome).toBe("OK");
  // The outcome 610 is what a device gets once its sign-in has ended, unlike the 403 for somebody
  // who lacks the right.
  expect((await device.get("/api/class/info_v2", CLASS)).outcome).toBe(staysIn ? "OK" : 610);
});

test("a new number of stars keeps every rating a rating", async () => {
  const { db } = service;
  // Any rated item of the class will do, but the demo data must hold at least one, as the result
  // is used without a check.
  const rated = db.get<{ item_id: string; skill_id: string }>(
    "SELECT item_id, skill_id FROM item_skill JOIN item USING (item_id) WHERE class_id = @class_id",
    CLASS,
  )!;
  const teacher = kivora.as(DEMO.teacher);
  // Goes through the address that teachers use, so that the score is stored as a freshly given one
  // and not merely changed in the table.
  const rate = async (score: number) => {
    const update_dict = JSON.stringify({ updates: [{ skill_id: rated.skill_id, score }] });
    const { item_id } = rated;
    const { outcome } = await teacher.post("/api/skills/update_item_assessments", { item_id, update_dict });
    expect(outcome).toBe("OK");
  };
  const scoreWith = async (skills_rating_scale: number) => {
    const { outcome } = await teacher.post("/api/class/edit", { ...CLASS, skills_rating_scale });
    expect(outcome).toBe("OK");
    // The query selects the score itself, not a count; db.count is used here to read a single
    // number.
    return db.count("SELECT score FROM item_skill WHERE item_id = @item_id AND skill_id = @skill_id", rated);
  };
  // The score is given on whatever scale the class has at that moment, which is the one the
  // previous call left behind. The order of the calls below is therefore part of their numbers.
  const scoreAfter = async (score: number, scale: number) => {
    await rate(score);
    return scoreWith(scale);
  };
  // Scores keep their share of the scale. 4 of 4 becomes 6 of 6; 1 of 6 would be 0.5 of 3 and
  // becomes 1; 0 stays 0 on any scale; 2 of 5 would be 1.6 of 4 and becomes 2. The class ends at a
  // scale of 4, where the next checks begin.
  expect([
    await scoreAfter(4, 6),
    await scoreAfter(1, 3),
    await scoreAfter(0, 5),
    await scoreAfter(2, 4),
  ]).toEqual([6, 1, 0, 2]);
  // Three of four stars are what they were once the class is back at four, unless they were given anew meanwhile.
  expect([await scoreAfter(3, 3), await scoreWith(6), await scoreWith(4)]).toEqual([2, 5, 3]);
  // 3 of 4 is 2.25 of 3 and becomes 2. Then 2 is given on the scale of 3, which is 2.67 of 4 and
  // becomes 3.
  expect([await scoreAfter(3, 3), await scoreAfter(2, 4)]).toEqual([2, 3]);
  const { outcome } = await kivora
    .as(DEMO.teacher)
    .post("/api/class/edit", { ...CLASS, skills_rating_scale: 99 });
  // A scale out of range is refused as a bad request and not cut down to the largest one.
  expect(outcome).toBe(400);
});

test("a reset ends the codes and sign-ins of the class, and neither a family's access nor a colleague's who learns there", async () => {
  // One code of each kind is made before the reset, so that there is something to end.
  const codes = (["text", "qr", "join", "signup"] as const).map(
    (kind) => classCode(service, kind, DEMO.room12).code,
  );
  const { db } = service;
  // The new teacher becomes a student of the class by a row of their own, which makes a colleague
  // who learns there.
  const place = { ...CLASS, person_id: DEMO.newTeacher };
  db.put("class_member", { ...place, role: "student", join_date: 0 });
  // All three are signed in before the reset: a shared device, a student under their own account,
  // and the colleague.
  const [device, child, colleague] = [
    kivora.asClass(DEMO.room12),
    kivora.as("person.felix"),
    kivora.as(DEMO.newTeacher),
  ];
  await kivora.as(DEMO.teacher).post("/api/class/invalidate_qr_codes", CLASS);
  // Keeps the codes that can still be found, so an empty list means that all four have ended.
  expect(codes.filter((code) => findClassCode(service, code, ["text", "qr", "join", "signup"]))).toEqual([]);
  expect((await device.get("/api/class/info_v2", CLASS)).outcome).toBe(610);
  expect((await child.get("/api/class/info_v2", CLASS)).outcome).toBe(610);
  expect((await colleague.get("/api/class/info_v2", CLASS)).outcome).toBe("OK");
  // The membership goes again, because the next test invites this same teacher as somebody who is
  // not yet in the class.
  db.remove("class_member", place);
  expect((await kivora.as(DEMO.family).get("/api/class/info_v2", CLASS)).outcome).toBe("OK");
});

test("an invitation makes one teacher, once, and only of its class", async () => {
  const { invite_url } = (
    await kivora.as(DEMO.teacher).post("/api/class/generate_invite_coteacher_link", CLASS)
  ).response;
  // The link ends with the class and then the token, and both are needed to check or answer it.
  const [class_id, token] = invite_url.split("/").slice(-2);
  expect(class_id).toBe(DEMO.room12);
  // Further params replace the defaults, so the same token can be tried with another class.
  const check = async (caller: Caller, params: object = {}) =>
    (
      await caller.get("/api/class/validate_coteacher_invitation", {
        token,
        invite_to_class_id: class_id,
        ...params,
      })
    ).response;
  const answer = async (caller: Caller, is_accepted: boolean, params: object = {}) =>
    (
      await caller.post("/api/class/process_coteacher_invitation", {
        token,
        invite_to_class_id: class_id,
        is_accepted,
        ...params,
      })
    ).outcome;
  const invited = kivora.as(DEMO.newTeacher);
  // A visitor without an account learns who invites, so that they can decide before signing in.
  expect(await check(kivora.visitor)).toMatchObject({
    result: "valid",
    inviter: { display_name: "Priya Raghunathan" },
  });
  // The token counts only together with its own class. The exact comparison also shows that a
  // failed check does not name the inviter.
  expect(await check(kivora.visitor, { invite_to_class_id: DEMO.room3 })).toEqual({ result: "invalid" });
  expect(await answer(invited, true, { invite_to_class_id: DEMO.room3 })).toBe(404);
  // From here on the invitation is used up: the one who accepted sees that they were added, and
  // another account finds it invalid and cannot answer it.
  expect(await answer(invited, true)).toBe("OK");
  expect((await check(invited)).result).toBe("added");
  expect(await check(kivora.as(DEMO.family))).toEqual({ result: "invalid" });
  expect(await answer(kivora.as(DEMO.family), true)).toBe(404);
  // Whoever opens their mail again is signed out by that. The sign-in tells whether they teach here.
  expect(await check(kivora.visitor)).toEqual({ result: "valid" });
  expect(await check(kivora.visitor, { invite_to_class_id: DEMO.room3 })).toEqual({ result: "invalid" });
  const { now } = kivora.service;
  // The clock runs in seconds, so this is eight days ahead, when the used link has ended for
  // visitors too. The new function calls the saved one; calling service.now here would call itself
  // without end.
  kivora.service.now = () => now() + 8 * 24 * 3600;
  expect(await check(kivora.visitor)).toEqual({ result: "invalid" });
  // The clock goes back before the next steps, which need sign-ins and links of the present.
  kivora.service.now = now;
  expect((await invited.post("/api/class/edit", CLASS)).outcome).toBe("OK");
  // The new teacher makes a link of their own while they still teach here, to see below what
  // becomes of it.
  const back = (await invited.post("/api/class/generate_invite_coteacher_link", CLASS)).response.invite_url;
  const remove = async (teacher_id: string) =>
    (await kivora.as(DEMO.teacher).post("/api/class/remove_teacher", { ...CLASS, teacher_id })).response;
  // The answer carries the address of somebody who really taught in the class.
  expect((await remove(DEMO.newTeacher)).teacher.email).toBe("newteacher@kivora.test");
  // Nobody learns an address by an id alone.
  expect((await remove(DEMO.districtAdmin)).teacher).toBeUndefined();
  expect((await invited.post("/api/class/edit", CLASS)).outcome).toBe(403);
  // Removal ends both links, the one by which the teacher came and the one they made. Otherwise
  // they could let themselves in again.
  for (const ended of [token, back.split("/").at(-1)]) {
    expect(await answer(invited, true, { token: ended })).toBe(404);
    expect(await check(kivora.visitor, { token: ended })).toEqual({ result: "invalid" });
  }
});

test("pages warn of codes that end with a helper, not with an administrator who stood in", async () => {
  const { db } = kivora.service;
  const { class_id } = (
    await kivora.as(DEMO.teacher).post("/api/class/create_class_v2", { class_name: "Choir" })
  ).response.class;
  // Sets the school directly, since being a helper depends on whether a teacher belongs to the
  // school of the class.
  db.change("class", { class_id, org_id: DEMO.school });
  // The members are written as rows, without invitations, so only their place in the school can
  // tell them apart: a colleague, two administrators and a teacher from outside.
  for (const person_id of [DEMO.coteacher, DEMO.schoolAdmin, DEMO.districtAdmin, DEMO.newTeacher]) {
    db.put("class_member", { class_id, person_id, role: "teacher", join_date: 0 });
  }
  const { response } = await kivora.as(DEMO.schoolAdmin).get<ClassInfo>("/api/class/info_v2", { class_id });
  const helpers = response.teachers.objects.filter(({ is_helper }) => is_helper);
  // Only the teacher without a school is a helper; both administrators are teachers of the class
  // here and are still not marked.
  expect(helpers.map(({ person_id }) => person_id)).toEqual([DEMO.newTeacher]);
});

test("a class outside a school always keeps a teacher", async () => {
  const teacher = kivora.as(DEMO.newTeacher);
  const { class_id } = (await teacher.post("/api/class/create_class_v2", { class_name: "My own" })).response
    .class;
  const leave = () => teacher.post("/api/class/remove_teacher", { class_id, teacher_id: DEMO.newTeacher });
  // The only teacher cannot leave, as nobody would be left to look after the class. The refusal is
  // a conflict and not a missing right, and the teacher keeps access.
  expect((await leave()).outcome).toBe(409);
  expect((await teacher.get("/api/class/info_v2", { class_id })).outcome).toBe("OK");
});

test("only an archived class can be deleted, and nothing of it stays", async () => {
  const teacher = kivora.as(DEMO.newTeacher);
  const { class_id } = (await teacher.post("/api/class/create_class_v2", { class_name: "Old" })).response
    .class;
  // Turns the list into text, so a search for the name finds the class wherever it stands in the
  // records.
  const listed = async () =>
    JSON.stringify((await teacher.get("/api/class/archive_list")).response.archived_classes);
  // An active class is refused with a conflict, although the teacher has the right to delete it
  // once it is archived.
  expect((await teacher.post("/api/class/safe_delete", { class_id })).outcome).toBe(409);
  // Signed in while the class is still active, to show that archiving ends the sign-ins of its
  // devices.
  const device = kivora.asClass(class_id);
  await teacher.post("/api/class/archive", { class_id });
  expect((await device.get("/api/class/info_v2", { class_id })).outcome).toBe(610);
  expect(await listed()).toContain("Old");
  await teacher.post("/api/class/unarchive", { class_id });
  expect(await listed()).not.toContain("Old");
  await teacher.post("/api/class/archive", { class_id });
  expect((await teacher.post("/api/class/safe_delete", { class_id })).outcome).toBe("OK");
  // Even its former teacher now gets 404, as for a class that never was, and the archive does not
  // list it either.
  expect((await teacher.get("/api/class/info_v2", { class_id })).outcome).toBe(404);
  expect(await listed()).not.toContain("Old");
});

test("Kivora's staff delete a class with the passcode of the settings, and without one nobody does", async () => {
  const teacher = kivora.as(DEMO.newTeacher);
  const { class_id } = (await teacher.post("/api/class/create_class_v2", { class_name: "Stuck" })).response
    .class;
  const remove = (caller: Caller, delete_confirm: string) =>
    caller.post("/api/class/delete", { class_id, delete_confirm });
  const staff = kivora.as(DEMO.staff);
  // No passcode is set yet, so even staff are refused, whatever they send.
  expect((await remove(staff, "open sesame")).outcome).toBe(403);
  kivora.service.settings.staffPasscode = "open sesame";
  // The right passcode does not help a teacher, and being staff does not help without it; both are
  // needed.
  expect((await remove(teacher, "open sesame")).outcome).toBe(403);
  expect((await remove(staff, "guess")).outcome).toBe(403);
  // The class was never archived, so this way does not ask for the step that safe_delete demands.
  expect((await remove(staff, "open sesame")).outcome).toBe("OK");
  expect((await teacher.get("/api/class/info_v2", { class_id })).outcome).toBe(404);
});

test("a teacher brings twenty full Google courses at once, whose students a colleague has, too", async () => {
  // Course n holds the addresses from n × 130 to n × 130 + 149. Course 0 has 0 to 149 and course 1
  // has 130 to 279, so neighbors share twenty students, and the 3000 entries stand for 2620
  // children.
  const courses = Array.from({ length: 20 }, (_, course) => ({
    id: `full.${course}`,
    name: `Full ${course}`,
    students: {
      objects: Array.from({ length: 150 }, (__, student) => ({
        // Some of each course sit in the next one, too.
        profile: { emailAddress: `s${course * 130 + student}@full.test`, name: { fullName: "Kit" } },
      })),
    },
  }));
  // The second teacher imports the same courses, and by then each child already has an account
  // from the first import.
  for (const teacher of [DEMO.teacher, DEMO.coteacher]) {
    const { response } = await kivora
      .as(teacher)
      .post("/api/class/import_google_courses", { courses: { courses } });
    // Their school has them all, so nobody is still to come.
    expect([response.objects.length, response.awaited]).toEqual([20, []]);
    const [{ class_id }] = response.objects;
    const students = "SELECT count(*) FROM class_student WHERE class_id = @class_id";
    // A full course has to arrive whole, also where its students were already known from another
    // class.
    expect(service.db.count(students, { class_id })).toBe(150);
  }
});

test("children whose address has changed at Google stay who they are in a class that takes over its course once more", async () => {
  const { db } = service;
  const teacher = kivora.as(DEMO.newTeacher);
  // The userId stays the same at Google while address and name can change, which is what the
  // second roster plays on.
  const student = (userId: string, emailAddress: string, fullName: string) => ({
    userId,
    profile: { emailAddress, name: { fullName } },
  });
  // Two students share a name, so a match by name alone could hand one the account of the other.
  const course = {
    id: "course.moved",
    name: "Choir",
    students: {
      objects: [
        student("1", "ana@old.test", "Ana Berg"),
        student("2", "emma@old.test", "Emma"),
        student("3", "emma.2@old.test", "Emma"),
        student("4", "cleo@old.test", "Cleo Ito"),
      ],
    },
  };
  const { response } = await teacher.post("/api/class/import_google_courses", {
    courses: { courses: [course] },
  });
  const [{ class_id }] = response.objects;
  // Sorted by address, so the lists can be compared in a fixed order. A dot sorts before the at
  // sign, which puts emma.2 before emma.
  const roster = () =>
    db.all<{ person_id: string; email: string }>(
      "SELECT person_id, email FROM class_student JOIN person USING (person_id) WHERE class_id = @class_id ORDER BY email",
      { class_id },
    );
  const former = roster();
  // Looks in the roster from before the change, so it finds a person by the old address even after
  // that has been replaced.
  const idOf = (address: string) => former.find(({ email }) => email === address)!.person_id;
  const [ana, cleo] = [idOf("ana@old.test"), idOf("cleo@old.test")];
  // Added by name only, without an address, to be recognized when the course brings one.
  const added = await teacher.post("/api/class/add_student_v2", { class_id, student_name: "Dan Roy" });
  // She signs in with Google, Cleo with a password, and Dan not yet.
  db.put("outside_id", { provider: "google", outside_id: "1", owner_id: ana });
  db.change("person", { person_id: cleo, password_hash: "hers" });
  // The second Emma has another account at Google, too, and Fay once came into hers, which had Fay's address by mistake.
  for (const outside_id of ["7", "8"]) {
    db.put("former_google", { outside_id, person_id: idOf("emma.2@old.test") });
  }
  // Entries 1 to 4 are the former students, three of them with new addresses. Entry 5 shares a
  // name but is somebody new, 6 is the student added by hand, 7 is a second account of entry 3,
  // and 8 is linked to that same person but bears another name. Eight entries thus make seven
  // people.
  course.students.objects = [
    student("1", "ana.lund@new.test", "Ana Lund"),
    student("2", "emma@new.test", "Emma"),
    student("3", "emma.2@old.test", "Emma"),
    student("4", "cleo@new.test", "Cleo Ito"),
    student("5", "emma.3@new.test", "Emma"),
    student("6", "dan@new.test", "Dan Roy"),
    student("7", "emma.2@older.test", "Emma"),
    student("8", "fay@new.test", "Fay Kay"),
  ];
  // The second round sends the same course again and must change nothing: no doubles, and no
  // address that moves once more.
  for (let sync = 1; sync <= 2; sync++) {
    const reply = await teacher.post("/api/class/sync_google_course", {
      class_id,
      course: JSON.stringify(course),
    });
    expect(reply.response.awaited).toEqual([]);
    // Those who have a sign-in of their own, by Google or by password, keep their old address,
    // while the others take the new one. For the two newcomers the test asks only that they have
    // an id.
    expect(roster()).toEqual([
      { person_id: ana, email: "ana@old.test" },
      { person_id: cleo, email: "cleo@old.test" },
      { person_id: added.response.person_id, email: "dan@new.test" },
      { person_id: idOf("emma.2@old.test"), email: "emma.2@old.test" },
      { person_id: expect.any(String), email: "emma.3@new.test" },
      { person_id: idOf("emma@old.test"), email: "emma@new.test" },
      { person_id: expect.any(String), email: "fay@new.test" },
    ]);
  }
});

test("a Google roster adds new students, and takes nobody's account", async () => {
  const teacher = kivora.as(DEMO.teacher);
  const student = (emailAddress: string, fullName: string) => ({
    profile: { emailAddress, name: { fullName } },
  });
  // Has both a plain and a normalized name, and one of its two students uses the address of an
  // existing teacher account.
  const course = {
    id: "course.1",
    name: "Art",
    normalizedName: "Art (Google)",
    gradeLevel: "5",
    students: {
      objects: [student("new@school.test", "Ada Lund"), student("coteacher@kivora.test", "Jonas")],
    },
  };
  const { response } = await teacher.post("/api/class/import_google_courses", {
    courses: { courses: [course] },
  });
  const [{ class_id, name }] = response.objects;
  // Reads the names as a teacher sees them, through the address and not from the tables.
  const roster = async () =>
    (await teacher.get("/api/class/info_v2", { class_id })).response.students.objects.map(
      ({ display_name }: { display_name: string }) => display_name,
    );
  // The class takes the normalized name. The new address becomes a student at once, but the one
  // that belongs to an account is only awaited, since a roster alone must not take hold of
  // somebody's account.
  expect([name, await roster(), response.awaited]).toEqual(["Art (Google)", ["Ada Lund"], ["Jonas"]]);
  const again = await teacher.post("/api/class/import_google_courses", { courses: { courses: [course] } });
  // The same teacher cannot have a second class for one course; later changes come in by sync.
  expect(again.outcome).toBe(409);

  course.normalizedName = "Painting";
  // The course object is changed in place, so both the sync and the later import send the new
  // state.
  course.students.objects.push(student("late@school.test", "Lea Late"));
  const sync = (id: string) =>
    teacher.post("/api/class/sync_google_course", { class_id: id, course: JSON.stringify(course) });
  expect((await sync(class_id)).response.name).toBe("Painting");
  expect(await roster()).toEqual(["Ada Lund", "Lea Late"]);
  // A class that does not come from this course cannot be overwritten with its roster.
  expect((await sync(DEMO.room12)).outcome).toBe(409);

  joinAwaitingClasses(service, DEMO.coteacher, "coteacher@kivora.test");
  // The awaited person now appears under the name of their own account and not under the shorter
  // one from the roster.
  expect(await roster()).toContain("Jonas Lindqvist");

  // Anybody can make up a class with the students of a school.
  const foreign = kivora.as(DEMO.newTeacher);
  course.students.objects = [student("student@kivora.test", "Mateo")];
  // Each of two teachers has one class for the course.
  const importIt = () => foreign.post("/api/class/import_google_courses", { courses: { courses: [course] } });
  // The first teacher's class for this course does not stand in the way of another teacher's, but
  // a second import by the same one does. The calls run one after the other, so the order of the
  // outcomes is fixed.
  expect([(await importIt()).outcome, (await importIt()).outcome]).toEqual(["OK", 409]);
  joinAwaitingClasses(service, DEMO.student, "student@kivora.test");
  // Even after the awaited classes were joined, a teacher from outside learns nothing about the
  // student by having listed their address.
  expect((await foreign.get("/api/person/student/info_v2", { person_id: DEMO.student })).outcome).toBe(403);
});
