/*
 * Sends requests to a test service as various callers of its demo school, and checks both the
 * replies and the rows they leave. One service and one database serve all tests, which run from
 * top to bottom, so what a test leaves behind is there for those after it: "=Bob" joins a class
 * near the start and is looked for in the school's table of codes near the end. A table of rights
 * comes first, then rosters, names, merging, groups, sign-in, the directory, home codes and large
 * classes.
 */
import { getDocument, OPS } from "pdfjs-dist/legacy/build/pdf.mjs";
import { expect, test } from "vitest";
import { STUDENT_ID_TAKEN, STUDENT_SEPARATOR } from "../../../src/core/records/class_students";
import type { ClassInfo, StudentRecord } from "../../../src/core/records/class_info";
import { readName } from "../../../src/core/shared/names";
import { DEMO, DEMO_PASSWORD } from "../../people/demo";
import { post } from "../../journal/test_posts";
import { addStudent } from "../../people/membership";
import { isStillOpen } from "../../sessions";
import { personRow } from "../../people/rows";
import { startTestService, type Caller } from "../../test_service";
import { newHomeCode } from "../../people/home_codes";
import { newStudent } from "./new_students";

/**
 * Started once, before any test is declared. All callers below are made from it and share its
 * data.
 */
const kivora = await startTestService();
const { service, visitor } = kivora;
const { db } = service;
const teacher = kivora.as(DEMO.teacher);
const coteacher = kivora.as(DEMO.coteacher);
const admin = kivora.as(DEMO.schoolAdmin);
const staff = kivora.as(DEMO.staff);
/**
 * A stranger to the demo classes at first. Later tests give this teacher classes of their own, and
 * one makes them a student in Room 12.
 */
const stranger = kivora.as(DEMO.newTeacher);

const ROOM12 = { class_id: DEMO.room12 };
const ROOM3 = { class_id: DEMO.room3 };
const FELIX = { student_id: "person.felix" };
const SCHOOL = { org_id: DEMO.school };

/**
 * Asks as the administrator, whoever the test is about, so that the list doesn't depend on what
 * that caller may see.
 */
async function rosterOf(class_id: string): Promise<StudentRecord[]> {
  return (await admin.get("/api/class/students", { class_id })).response.students.objects;
}
/**
 * Joined by the separator at which the service splits, so an empty string among the names arrives
 * as an empty entry.
 */
const addNames = (caller: Caller, class_id: string, ...names: string[]) =>
  caller.post<{ class: ClassInfo }>("/api/class/bulk_add_students", {
    class_id,
    student_names: names.join(STUDENT_SEPARATOR),
  });

/**
 * The keys are the words used in the last column of the table below, and their order counts: the
 * names of those admitted are joined in this order and compared as one string. `felix` is signed
 * in through the class and not as a person, and `visitor` isn't signed in at all.
 */
const EVERYBODY: Record<string, Caller> = {
  teacher,
  coteacher,
  admin,
  staff,
  stranger,
  visitor,
  otherSchool: kivora.as(DEMO.twoSchools),
  family: kivora.as(DEMO.family),
  student: kivora.as(DEMO.student),
  felix: kivora.asClass(DEMO.room12, "person.felix"),
};

// Each row has a request, its parameters and the callers who get through. Some are incomplete or
// aim at nothing on purpose: "nobody" is removed from no class, and the list of names is missing,
// so that rows can be sent by many callers without spoiling the roster for the next.
test.each([
  ["GET /api/class/students", ROOM12, "teacher coteacher admin staff family felix"],
  ["POST /api/class/bulk_add_students", ROOM12, "teacher coteacher admin staff"],
  ["POST /api/class/remove_student", { ...ROOM12, student_id: "nobody" }, "teacher coteacher admin staff"],
  ["GET /api/class/merge_student/options", { ...ROOM12, ...FELIX }, "teacher coteacher admin staff"],
  ["POST /api/class/student_group/edit", { ...ROOM12, name: "Owls" }, "teacher coteacher admin staff"],
  ["GET /api/class/new_short_code_v2", ROOM12, "teacher coteacher admin staff"],
  ["GET /api/person/student/info_v2", { person_id: "person.felix" }, "teacher coteacher admin staff"],
  ["POST /api/person/student/edit", { ...FELIX, first_name: "Felix" }, "teacher coteacher admin staff"],
  ["POST /api/person/student/edit_clever_ids", FELIX, "staff"],
  ["POST /api/person/student/edit_classlink_ids", FELIX, "staff"],
  [
    "POST /api/auth/home_student_login_codes/invalidate/student",
    { student_id: "person.hana" },
    "teacher coteacher admin staff",
  ],
  ["GET /api/auth/home_student_login_codes/org", SCHOOL, "admin staff"],
  ["GET /api/org/student_list_v2", SCHOOL, "teacher coteacher admin staff otherSchool"],
  ["GET /api/org/lookup_student", SCHOOL, "teacher coteacher admin staff otherSchool"],
  ["GET /api/org/all_classes_and_teacher_names", SCHOOL, "admin staff"],
])("%s is for those it concerns", async (request, params, admitted) => {
  // The first entry is the test's title and, split at the blank, also its method and path.
  const [method, path] = request.split(" ") as ["GET" | "POST", string];
  const outcomes: [string, number | "OK"][] = [];
  for (const [name, caller] of Object.entries(EVERYBODY)) {
    const { outcome } = await (method === "GET" ? caller.get(path, params) : caller.post(path, params));
    outcomes.push([name, outcome]);
  }
  // A request that is only incomplete (400) has passed the question of rights.
  const passed = outcomes.filter(([, outcome]) => outcome === "OK" || outcome === 400);
  // Fails in both directions, for a caller let in unduly and for one shut out. The class list, for
  // instance, must leave out `stranger`, `visitor`, `otherSchool` and `student`.
  expect(passed.map(([name]) => name).join(" ")).toBe(admitted);
});

test("a list of names comes in as a whole, in one request", async () => {
  const before = (await rosterOf(DEMO.room3)).length;
  // Five entries make four students, as the empty one is skipped. The double blank within the
  // first name and the one at its end go as well.
  const { response } = await addNames(coteacher, DEMO.room3, "Mary  Ann Smith ", "", "Zoë", "änne", "=Bob");
  const { students } = response.class;
  expect(students.objects).toHaveLength(before + 4);
  const names = students.objects.map(({ display_name }) => display_name);
  // The filter keeps the order of the reply, which isn't the order typed. "änne" comes before
  // "Mary Ann Smith", so neither the small letter nor the umlaut sends it to the end, as a
  // comparison by character codes would.
  expect(names.filter((name) => /änne|Mary|Zoë/.test(name))).toEqual(["änne", "Mary Ann Smith", "Zoë"]);
  expect(students.objects.find(({ display_name }) => display_name === "Mary Ann Smith")).toMatchObject({
    first_name: "Mary",
    last_name: "Ann Smith",
    attends_ids: [DEMO.room3],
  });

  // 150 fit into an empty class, as the last test shows, but not beside those who are in this one.
  const tooMany = Array.from({ length: 150 }, (_, index) => `Student ${index}`);
  expect((await addNames(coteacher, DEMO.room3, ...tooMany)).outcome).toBe(400);
  expect(await rosterOf(DEMO.room3)).toHaveLength(before + 4);
  // The people must be gone, too, not just their memberships. This holds only ahead of the last
  // test, which creates students by these very names.
  expect(db.count("SELECT count(*) FROM person WHERE display_name LIKE 'Student %'")).toBe(0);
});

// A name as typed, the edits in turn, and what the student is called in the end. "Ana" is called
// by the first name, so the first edit makes that "Ana Garcia". The second, adding the surname,
// leaves it, as it still equals the first name. After the third, first name and surname together
// read "Ana Garcia", which is what they are called already, and it stays. In the last row "Annie
// G." matches neither the first nor the whole name, so it counts as chosen and no correction
// touches it.
test.each([
  ["Flix Marchetti", [{ first_name: "Felix" }], "Felix Marchetti"],
  ["王 小朋", [{ first_name: "小明" }], "王小明"],
  // Where the surname begins elsewhere, that takes two steps.
  ["Ana Maria Garcia", [{ first_name: "Ana Maria" }, { last_name: "Garcia" }], "Ana Maria Garcia"],
  ["Ana", [{ first_name: "Ana Garcia" }, { last_name: "Garcia" }, { first_name: "Ana" }], "Ana Garcia"],
  ["王小明", [{ last_name: "王" }, { first_name: "小明" }], "王小明"],
  // Classes of first names keep to them.
  ["Tmo", [{ first_name: "Tom" }, { last_name: "Ash" }], "Tom"],
  ["Tmo", [{ last_name: "Ash" }, { first_name: "Tom" }], "Tom"],
  ["Ana Garcia", [{ display_name: "Ana" }, { first_name: "Ana G." }], "Ana G."],
  ["Ana Garcia", [{ display_name: "Annie G." }, { first_name: "Anna" }], "Annie G."],
])("%s is, after %j, %s in class", async (name, edits, called) => {
  // Created without a roster's id, since first and last names that come from a roster can't be
  // edited. The club makes them the teacher's student, which the edits require.
  const student_id = newStudent(service, readName(name));
  addStudent(service, DEMO.readingClub, student_id);
  // One after the other: each edit is compared with the row that the one before has saved.
  for (const edit of edits) await teacher.post("/api/person/student/edit", { student_id, ...edit });
  expect(personRow(db, student_id)!.display_name).toBe(called);
});

test("no two children of a class get the same picture, by which they find themselves", async () => {
  const { response } = await stranger.post("/api/class/create_class_v2", { class_name: "Dwarfs" });
  const { class_id } = response.class;
  // The same 28 names are sent twice, so the second request has to reckon with the pictures given
  // in the first.
  const names = Array.from({ length: 28 }, (_, index) => `Mia ${index}`);
  await addNames(stranger, class_id, ...names);
  await addNames(stranger, class_id, ...names);
  const photos = db.column(
    "SELECT photo FROM class_student JOIN person USING (person_id) WHERE class_id = @class_id",
    { class_id },
  );
  // A set drops repeats, so 56 means that no picture occurs twice. People are created one by one
  // without a look at their classmates; the difference has to come about when they join.
  expect(new Set(photos).size).toBe(56);
});

test("students of the school come in by id, also twice, and strangers don't", async () => {
  const add = (...ids: string[]) =>
    coteacher.post("/api/class/bulk_add_students", { ...ROOM3, student_ids: ids.join(STUDENT_SEPARATOR) });
  expect((await add("person.felix", "person.obi")).outcome).toBe("OK");
  expect((await rosterOf(DEMO.room3)).map(({ person_id }) => person_id)).toContain("person.felix");
  // Somebody who is in the class already is no error, so a list may be sent again.
  expect((await add("person.felix")).outcome).toBe("OK");
  // This parent has an account, so it isn't a missing person that is refused: they are no student
  // whom the co-teacher may bring.
  expect((await add(DEMO.family)).outcome).toBe(403);
  // Only the membership in Room 3 ends. Felix stays in Room 12, where later tests need him.
  await coteacher.post("/api/class/remove_student", { ...ROOM3, ...FELIX });
  expect((await rosterOf(DEMO.room3)).map(({ person_id }) => person_id)).not.toContain("person.felix");
});

test("whoever leaves a class leaves its groups and keeps their work", async () => {
  const dylan = { ...ROOM12, student_id: "person.dylan" };
  // Work that shows the student has to exist before they leave, or there would be nothing to keep.
  const { item_id } = await post(
    teacher,
    DEMO.room12,
    { a: {} },
    { tagged_person_id_list: ["person.dylan"] },
  );
  await teacher.post("/api/class/remove_student", dylan);
  // A co-teacher may have them on the screen.
  const person = { person_id: "person.dylan" };
  // Room 12 was what connected the two. Once it is left, the co-teacher neither manages the
  // student nor has them in a class, and the request ends in 404.
  expect((await coteacher.get("/api/person/student/info_v2", person)).outcome).toBe(404);
  const { groups } = (await teacher.get("/api/class/student_groups", ROOM12)).response;
  // The whole reply is searched as text, so the id may not turn up in any field of any group.
  expect(JSON.stringify(groups)).not.toContain("person.dylan");
  const { response: forFamilies } = await kivora.as(DEMO.family).get("/api/class/student_groups", ROOM12);
  // Families are let in here, but the list they get is empty.
  expect(forFamilies.groups.objects).toEqual([]);
  expect(db.has("SELECT 1 FROM item_person WHERE item_id = @item_id", { item_id })).toBe(true);
  // Back from the school's list.
  expect((await teacher.post("/api/class/add_student_v2", dylan)).response.display_name).toBe("Dylan Nguyen");
});

test("two accounts of one child become one, and the one with an address stays", async () => {
  const [twin] = (await addNames(teacher, DEMO.readingClub, "Mateo")).response.class.students.objects.filter(
    ({ display_name }) => display_name === "Mateo",
  );
  const { person_id } = twin!;
  const names = { first_name: "Mateo", last_name: "Rivera" };
  // The child's details are split between the accounts: the new one has the surname, the picture
  // and the school's id, the old one keeps the address and loses surname and id. After merging,
  // the last check can thus tell that the account that stays was completed from the one that goes.
  db.change("person", { person_id, ...names, photo: "mateo.png", org_person_id: "M-7" });
  db.change("person", { person_id: DEMO.student, last_name: "", org_person_id: null });
  // Gives the new account some work, to see where it ends up.
  const item = await post(teacher, DEMO.readingClub, { a: {} }, { tagged_person_id_list: [person_id] });
  const params = { class_id: DEMO.readingClub, student_id: person_id };
  const { sections } = (await teacher.get("/api/class/merge_student/options", params)).response;
  expect(sections[0].objects.map((student: StudentRecord) => student.person_id)).toContain(DEMO.student);

  const merge = (from_student_id: string, to_student_id: string) =>
    teacher.post("/api/class/merge_student/merge", {
      class_id: DEMO.readingClub,
      from_student_id,
      to_student_id,
    });
  // Both have an address.
  expect((await merge("person.theo", DEMO.student)).outcome).toBe(400);
  // Somebody has joined with a parent's account.
  addStudent(service, DEMO.readingClub, DEMO.family);
  const offered = (await teacher.get("/api/class/merge_student/options", params)).response.sections[0];
  expect(JSON.stringify(offered)).not.toContain(DEMO.family);
  // Not offering the parent's account isn't enough, as a request can name any id. Merging into it
  // is refused as well.
  expect((await merge(person_id, DEMO.family)).outcome).toBe(403);
  // The student with the address stays, though the teacher began with them.
  expect((await merge(DEMO.student, person_id)).outcome).toBe("OK");
  expect(db.has("SELECT 1 FROM person WHERE person_id = @person_id", { person_id })).toBe(false);
  // The work has moved to the account that stays, and wasn't lost with the row that is gone.
  expect(
    db.get("SELECT person_id FROM item_person WHERE item_id = @item_id", { item_id: item.item_id }),
  ).toEqual({ person_id: DEMO.student });
  // What the school knows of the child stays.
  expect(personRow(db, DEMO.student)).toMatchObject({ ...names, photo: "mateo.png", org_person_id: "M-7" });
});

test("a group takes the members that come, also none", async () => {
  const edit = async (params: object) =>
    (await teacher.post("/api/class/student_group/edit", { ...ROOM12, ...params })).response.group;
  // Without a `group_id` the same request creates a group. All edits below use the id it returns.
  const { person_group_id: group_id } = await edit({ name: "Owls" });
  const members = "person.hana,person.felix,person.obi";
  const filled = await edit({ group_id, name: "Owls", icon: "owl", student_ids: members });
  // Obi isn't in the class.
  expect(filled).toMatchObject({
    icon_id: "owl",
    person_ids: { objects: ["person.hana", "person.felix"] },
  });
  // An empty list takes everybody out, while the icon, which isn't sent at all, stays as it was.
  expect(await edit({ group_id, name: "Night owls", student_ids: "" })).toMatchObject({
    name: "Night owls",
    icon_id: "owl",
    person_ids: { objects: [] },
  });
  // Two teachers who opened the same group.
  const opened = { group_id, former_name: "Night owls", former_icon: "owl", former_student_ids: "" };
  // Both edits start from the same former state. The first renames the group and adds Hana. The
  // second sends the name as it was when opened, so it changes only the icon, from owl to fox, and
  // adds Felix. What differs from the former state is applied and the rest left alone, so the
  // group ends as "Early birds" with the fox and both children.
  await edit({ ...opened, name: "Early birds", icon: "owl", student_ids: "person.hana" });
  expect(
    await edit({ ...opened, name: "Night owls", icon: "fox", student_ids: "person.felix" }),
  ).toMatchObject({
    name: "Early birds",
    icon_id: "fox",
    person_ids: { objects: ["person.hana", "person.felix"] },
  });
  // Whom the school archives gets nothing that is meant for the group, and is in it again once they are back.
  const leave = (leave_date: number | null) =>
    db.run(
      "UPDATE class_member SET leave_date = @leave_date WHERE class_id = @id AND person_id = 'person.hana'",
      {
        id: DEMO.room12,
        leave_date,
      },
    );
  // Felix alone is given as the former list, because that is what a teacher sees while Hana is
  // away.
  const change = { group_id, name: "Early birds", former_student_ids: "person.felix" };
  leave(1);
  expect(await edit({ ...change, student_ids: "person.felix" })).toMatchObject({
    person_ids: { objects: ["person.felix"] },
  });
  leave(null);
  // Going from Felix to nobody takes out Felix. Hana wasn't in the former list, so nothing is said
  // about her, and she is a member again now that her leave date is cleared.
  expect((await edit({ ...change, student_ids: "" })).person_ids.objects).toEqual(["person.hana"]);
  const other = { ...ROOM3, group_id };
  // The co-teacher does manage Room 3, so it is the group that is refused: it belongs to another
  // class than the one named.
  expect((await coteacher.post("/api/class/student_group/delete", other)).outcome).toBe(403);
  expect((await teacher.post("/api/class/student_group/delete", { ...ROOM12, group_id })).outcome).toBe("OK");
});

test("a first address and a password let a student sign in", async () => {
  const hana = { student_id: "person.hana", ...ROOM12 };
  const setPassword = (new_password: string) =>
    teacher.post("/api/person/student/change_password_in_class", { ...hana, new_password });
  const edit = (email: string) => teacher.post("/api/person/student/edit_email", { ...hana, email });
  // Address and password are fixed, so this works only while both have been saved.
  const signIn = () => visitor.post("/api/auth/login", { email: "hana@school.test", password: "owls" });
  // Refused for want of an address; the same password is accepted once there is one.
  expect((await setPassword("owls")).outcome).toBe(400);
  await edit("hana@school.test");
  // Three characters are too few, and the four of "owls" are enough.
  expect((await setPassword("owl")).outcome).toBe(400);
  await setPassword("owls");
  expect((await signIn()).outcome).toBe("OK");
  expect(service.outbox.to("coteacher@kivora.test")?.text).toContain("Hana Sato");

  // A stranger's address is refused, one of another student of theirs leads to both.
  expect((await edit("newteacher@kivora.test")).outcome).toBe(614);
  // Nothing is saved in this case. The reply has the other student beside Hana, whose own address
  // stays until the next request clears it.
  const { response } = await edit("student@kivora.test");
  expect(response.existing_email_user.person_id).toBe(DEMO.student);
  // An empty address takes away the way in. The password that worked above is of no use after
  // that.
  expect((await edit("")).response.student.email).toBeUndefined();
  expect((await signIn()).outcome).not.toBe("OK");
});

test("a teacher who learns in a colleague's class keeps their account", async () => {
  // Written to the table directly. As a student of Room 12 this colleague is now among those whom
  // the teacher manages, so what must stop the edits is that the account isn't only a student's.
  db.put("class_member", { ...ROOM12, person_id: DEMO.newTeacher, role: "student", join_date: 1 });
  const sofia = { ...ROOM12, student_id: DEMO.newTeacher };
  const attempts = [
    teacher.post("/api/person/student/change_password_in_class", { ...sofia, new_password: "gotcha" }),
    teacher.post("/api/person/student/edit_email", { ...sofia, email: "mine@school.test" }),
  ];
  for (const { outcome } of await Promise.all(attempts)) expect(outcome).toBe(403);
  // Signing in with the old address and password shows that neither attempt changed anything
  // before it was refused.
  const login = { email: "newteacher@kivora.test", password: DEMO_PASSWORD };
  expect((await visitor.post("/api/auth/login", login)).outcome).toBe("OK");
});

test("names from a roster stay, and no two students of a school share an id", async () => {
  const theo = { student_id: "person.theo" };
  // The roster decides on first and last name only. What the student is called in class may still
  // be changed, as the next request does.
  expect((await teacher.post("/api/person/student/edit", { ...theo, last_name: "X" })).outcome).toBe(403);
  expect((await teacher.post("/api/person/student/edit", { ...theo, display_name: "T." })).outcome).toBe(
    "OK",
  );
  const edit = (student_id: string) =>
    teacher.post("/api/person/student/edit_org_id", { student_id, org_person_id: "4711", ...ROOM12 });
  expect((await edit("person.felix")).response).toEqual({ org_person_id: "4711" });
  // Saving the same id again isn't a clash, because the student's own id doesn't count as taken.
  // For another student of the school it does.
  expect((await edit("person.felix")).outcome).toBe("OK");
  expect((await edit("person.amara")).outcome).toBe(STUDENT_ID_TAKEN);
  const found = await teacher.get("/api/class/lookup_org_student", { ...ROOM12, id_or_email: "4711" });
  expect(found.response.student.person_id).toBe("person.felix");
});

test("the school's directory is searched, and grows by new students", async () => {
  const ask = async (params: object) =>
    (await teacher.get("/api/org/student_list_v2", { ...SCHOOL, start: 0, count: 10, ...params })).response;
  const all = await ask({});
  // The page ends at ten, while `student_count` tells how many there are altogether.
  expect(all.students).toHaveLength(10);
  expect(all.student_count).toBeGreaterThan(10);
  // Staff pass in each row of the table of rights, yet they can't add a student to a school that
  // doesn't exist.
  const nowhere = { org_id: "org.none", first_name: "Élodie" };
  expect((await kivora.as(DEMO.staff).post("/api/org/create_org_student", nowhere)).outcome).toBe(403);
  const created = await teacher.post("/api/org/create_org_student", {
    ...SCHOOL,
    student_org_id: "99",
    first_name: "Élodie",
    last_name: "Petit",
  });
  // A student can belong to the school without being in any class.
  expect(created.response.student).toMatchObject({ attends_ids: [], student_active_org_ids: [DEMO.school] });
  // Neither capitals nor accents matter to the search: "elodie" finds "Élodie".
  expect(await ask({ search_term: "elodie" })).toMatchObject({
    student_count: 1,
    students: [{ display_name: "Élodie Petit", org_person_id: "99" }],
  });
  // Of a colleague's student the names of the family, and not how to reach them.
  const { students } = await ask({ search_term: "Obi" });
  // `toEqual` allows no further fields, so an address beside the parent's name would fail here.
  expect(students[0].parents.objects).toEqual([{ person_id: DEMO.family2, display_name: "Kwame Okonkwo" }]);
  const match = async (params: object) =>
    (await teacher.get("/api/org/lookup_student", { ...SCHOOL, ...params })).response;
  // Three answers are possible. An id that is found gives one student, an unknown id with a known
  // name gives a list to choose from, and where neither fits the list is empty and there is no
  // `student` at all.
  expect((await match({ student_org_id: "99" })).student.display_name).toBe("Élodie Petit");
  expect((await match({ student_org_id: "98", student_name: "elodie petit" })).student_list).toHaveLength(1);
  expect(await match({ student_org_id: "98", student_name: "Nobody" })).toEqual({ student_list: [] });
});

test("home codes come on paper and as a table, work until they are reset, and are for their school to allow", async () => {
  // Fetched raw, as the reply is a file and not a record.
  const open = (caller: Caller, path: string, headers = {}) =>
    caller.fetch(`/api/auth/home_student_login_codes/${path}`, { headers });
  const room12 = `class?class_id=${DEMO.room12}`;
  const pdf = await open(teacher, `${room12}&format=pdf`);
  expect((await pdf.text()).slice(0, 5)).toBe("%PDF-");
  // Browsers set this header themselves. A request that comes from another site's page gets no
  // codes, though the teacher is signed in.
  expect((await open(teacher, room12, { "sec-fetch-site": "cross-site" })).status).toBe(403);

  const table = await (await open(teacher, `${room12}&format=csv`)).text();
  // A row has the class, both names, a column that may be empty and a code of ten characters. The
  // `\r` makes sure that lines end as CSV wants them.
  const code = /^Room 12,Felix,Marchetti,\w*,(\w{10})\r$/m.exec(table)![1]!;
  const signIn = (class_code: string) => visitor.post("/api/auth/join_class/class_code", { class_code });
  // Typed as people copy from paper: the first half in small letters and a blank in the middle, so
  // that ABCDE12345 would come in as "abcde 12345".
  const signedIn = await signIn(`${code.slice(0, 5).toLowerCase()} ${code.slice(5)}`);
  expect(signedIn.response.person.person_id).toBe("person.felix");
  // The code as printed may not be found anywhere in the table that keeps it.
  expect(JSON.stringify(db.all("SELECT * FROM home_code"))).not.toContain(code);

  await teacher.post("/api/auth/home_student_login_codes/invalidate/class", ROOM12);
  expect((await signIn(code)).outcome).toBe(404);
  // The session opened with the code before the reset. It has to end together with the code, or
  // whoever is signed in at home would simply stay so.
  const atHome = { authorization: `Bearer ${signedIn.response.user_token}` };
  const reply = await visitor.fetch("/api/person/student/get_self_info", { headers: atHome });
  expect(await reply.json()).toMatchObject({ error_dict: { error_code: 610 } });

  const allow = (value: boolean) =>
    admin.post("/api/org/toggle_home_student_login_code_generation", {
      ...SCHOOL,
      allow_home_student_login_code_generation: value,
    });
  expect((await allow(false)).response.org.allow_home_student_login_code_generation).toBe(false);
  expect((await open(teacher, room12)).status).toBe(403);
  // The switch is for teachers: administrators go on getting codes while it is off.
  expect((await open(admin, room12)).status).toBe(200);
  // Switched back on, as later tests print this class's codes as its teacher.
  await allow(true);
});

test("on paper the codes of two children with one name differ by more, also where each is printed alone", async () => {
  const { class_id } = (await stranger.post("/api/class/create_class_v2", { class_name: "Twins" })).response
    .class;
  const { students } = (await addNames(stranger, class_id, "Ana Lee", "Ben Ode", "Ana Lee")).response.class;
  // The list comes sorted by name, so the first two are both called Ana, though Ben was typed
  // between them.
  const [first, second] = students.objects;
  // Only one of the two gets a school id. The other has to be told apart by something else.
  db.change("person", { person_id: first!.person_id, org_person_id: "4711" });
  const print = async (path: string) => {
    const pdf = await stranger.fetch(`/api/auth/home_student_login_codes/${path}&format=pdf`);
    const document = await getDocument({ data: await pdf.arrayBuffer() }).promise;
    const page = await document.getPage(1);
    const { items } = await page.getTextContent();
    // Pictures leave no trace in the text of a page, so they are counted among its drawing
    // operations.
    const { fnArray } = await page.getOperatorList();
    await document.destroy();
    return {
      ids: items.flatMap((item) => ("str" in item && item.str.includes("4711") ? item.str : [])),
      pictures: fnArray.filter((drawn) => drawn === OPS.paintImageXObject).length,
    };
  };
  // Three children, but one id and one picture: Ben's name is his alone and needs neither, one Ana
  // has her id, and the other, who has none, gets her picture.
  expect(await print(`class?class_id=${class_id}`)).toEqual({ ids: ["Student ID: 4711"], pictures: 1 });
  // No namesake is on this sheet, and the picture is there all the same.
  expect(await print(`student?student_id=${second!.person_id}`)).toEqual({ ids: [], pictures: 1 });

  // In the table they have the names that their teacher has given them.
  const read = async () => {
    // The heading is cut off, and of each row only first name and surname are kept. They are
    // sorted, as the order of the rows isn't the point.
    const path = `/api/auth/home_student_login_codes/class?class_id=${class_id}&format=csv`;
    const lines = (await (await stranger.fetch(path)).text()).trim().split("\r\n").slice(1);
    return lines.map((line) => line.split(",").slice(1, 3).join("|")).toSorted();
  };
  expect(await read()).toEqual(["Ana|Lee", "Ana|Lee", "Ben|Ode"]);
  db.change("person", { person_id: second!.person_id, display_name: "Ana Red" });
  // Once one of them is called "Ana Red", both Anas are listed by the name used in class, with the
  // surname's column empty. Ben, who shares his name with nobody, keeps both columns.
  expect(await read()).toEqual(["Ana Lee|", "Ana Red|", "Ben|Ode"]);
});

test("the codes of a whole school come by a link for its administrator, once", async () => {
  await admin.get("/api/auth/home_student_login_codes/org", { ...SCHOOL, format: "csv" });
  const link = service.outbox.to("schooladmin@kivora.test")!.link!;
  // The teacher tries first on purpose: being refused must not use up the link, which the
  // administrator opens next.
  expect((await teacher.fetch(link)).status).toBe(403);
  const table = await (await admin.fetch(link)).text();
  expect(table).toContain("Obi,Okonkwo-Featherstone");
  // The apostrophe keeps a spreadsheet from taking a name that begins with "=" for a formula.
  expect(table).toContain("'=Bob");
  expect((await admin.fetch(link)).status).toBe(400);
});

test("a table of codes says who has none, and why", async () => {
  // Puts somebody into the class as a student and returns their row of its table, found by
  // surname. The surname can't be empty, as every line includes an empty string: the demo student
  // has theirs back only since the test that merges two accounts.
  const line = async (caller: Caller, classId: string, personId: string) => {
    addStudent(service, classId, personId);
    const path = `/api/auth/home_student_login_codes/class?class_id=${classId}&format=csv`;
    const table = (await (await caller.fetch(path)).text()).split("\r\n");
    return table.find((one) => one.includes(personRow(db, personId)!.last_name));
  };
  // Such a class belongs to no school, as its row is written without one.
  const outside = (name: string, teacherId: string) => {
    const class_id = `class.${name}`;
    db.put("class", { class_id, class_name: name, create_date: 0 });
    db.put("class_member", { class_id, person_id: teacherId, role: "teacher", join_date: 0 });
    return class_id;
  };
  // It would open all that they may do.
  expect(await line(teacher, DEMO.room12, DEMO.districtAdmin)).toContain("isn't only a student's");
  expect(await line(stranger, outside("club", DEMO.newTeacher), DEMO.student)).toContain(
    "Their school looks",
  );
  const own = outside("own", DEMO.teacher);
  // The same student in another class without a school, and here there is a code. The difference
  // is the teacher, who also has this student in the Reading Club.
  expect(await line(teacher, own, DEMO.student)).toMatch(/,\w{10}$/);
  const settings = { allow_home_student_login_code_generation: false };
  db.change("org", { ...SCHOOL, settings });
  // The class is in no school, but Hana is, and her school's setting counts here, too.
  expect(await line(teacher, own, "person.hana")).toContain("Only their school gives");
  db.change("org", { ...SCHOOL, settings: { allow_home_student_login_code_generation: true } });
  // Made directly, past the check that keeps such an account out of the table. Signing in has to
  // refuse it on its own.
  const class_code = newHomeCode(service, DEMO.districtAdmin, DEMO.room12);
  expect((await visitor.post("/api/auth/join_class/class_code", { class_code })).outcome).toBe(404);
});

test("a student has 50 codes for home at most, and the one by which they are signed in", async () => {
  const class_code = newHomeCode(service, "person.noor", DEMO.room12);
  const { response } = await visitor.post("/api/auth/join_class/class_code", { class_code });
  // With the one in use that makes 53 codes. Two of the 52 new ones have to go, which leaves 50
  // and the code of the open session, though that is the oldest.
  for (let count = 0; count < 52; count++) newHomeCode(service, "person.noor", DEMO.room12);
  expect(db.count("SELECT count(*) FROM home_code WHERE person_id = 'person.noor'")).toBe(51);
  expect(isStillOpen(service, response.user_token)).toBe(true);
});

test("teachers page through everybody whom they teach at a school", async () => {
  const ask = async (params: object) =>
    (await teacher.get("/api/person/teacher/student_list", { ...SCHOOL, start: 0, count: 25, ...params }))
      .response;
  const { students, student_count } = await ask({ reverse: "1" });
  // One page of 25 holds everybody, so the order checked below is that of the whole list and not
  // of a part.
  expect(students).toHaveLength(student_count);
  const names = students.map(({ display_name }: StudentRecord) => display_name);
  expect(names).toEqual(names.toSorted().toReversed());
  expect(await ask({ search_term: "amara" })).toMatchObject({ students: [{ person_id: "person.amara" }] });
  // Having no students at the school gives an empty list and no refusal.
  expect((await stranger.get("/api/person/teacher/student_list", SCHOOL)).response.students).toEqual([]);
});

test("as many students as a class has room for come in at once, also with the courses of a colleague", async () => {
  const names = Array.from({ length: 150 }, (_, index) => `Student ${index}`);
  const classOf = async (caller: Caller, class_name: string) =>
    (await caller.post("/api/class/create_class_v2", { class_name })).response.class.class_id as string;
  const first = await classOf(teacher, "Choir");
  expect((await addNames(teacher, first, ...names)).outcome).toBe("OK");
  // All 150 ids go into one request. They come from a class of the teacher's into one of the
  // co-teacher's, so each of them has to be allowed.
  const student_ids = (await rosterOf(first)).map(({ person_id }) => person_id).join(STUDENT_SEPARATOR);
  const second = { class_id: await classOf(coteacher, "Band"), student_ids };
  expect((await coteacher.post("/api/class/bulk_add_students", second)).outcome).toBe("OK");

  // Twenty courses of 30 make 600 students. The course's number is part of the address, so
  // "Student 0" of one course is somebody else than "Student 0" of the next.
  const courses = Array.from({ length: 20 }, (_, id) => {
    const students = names.slice(0, 30).map((name) => ({
      profile: { emailAddress: `${name.replace(" ", "")}@${id}.test`, name: { fullName: name } },
    }));
    return { id: String(id), name: `Course ${id}`, students: { objects: students } };
  });
  // The colleague brings the very same courses after the teacher has, so the second time the
  // students' addresses are known already.
  for (const caller of [teacher, coteacher]) {
    const { outcome } = await caller.post("/api/class/import_google_courses", { courses: { courses } });
    expect(outcome).toBe("OK");
  }
});
