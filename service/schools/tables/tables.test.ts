/*
 * Drives the school's administration tables, downloads and archive through real requests to a
 * started service, and writes rows straight into its database where a case needs a state that the
 * demo data lack. The tests share that one service, so they run in order against the same rows,
 * and several put back a name, a role or a class that later ones would trip over. The second half
 * follows students through archiving and return: a small interpreter of named steps moves a clock
 * by hand, and two tables of cases say who comes back with a class and who stays once it ends
 * again.
 */
import { expect, test } from "vitest";
import type {
  SchoolClassPage,
  SchoolFamilyPage,
  SchoolStudentPage,
  SchoolTeacherPage,
} from "../../../src/core/records/school_tables";
import { compareNames } from "../../../src/core/shared/name_order";
import type { Tables } from "../../database/tables";
import { DEMO } from "../../people/demo";
import { addStudents, MOST_STUDENTS } from "../../people/membership";
import { changePersonSettings } from "../../people/person_settings";
import { isStudentOf } from "../../people/rights";
import { startTestService, type Caller } from "../../test_service";

/**
 * Started once, before any test is registered. What one test leaves in the database is there for
 * the next.
 */
const kivora = await startTestService();
const { db } = kivora.service;
const admin = kivora.as(DEMO.schoolAdmin);
const SCHOOL = { org_id: DEMO.school };
/**
 * The same object serves as query of a download and as body of a post, since both name the school
 * and the student.
 */
const FELIX = { ...SCHOOL, student_id: "person.felix" };
const HANA = { ...SCHOOL, student_id: "person.hana" };

/**
 * The keys are what the test of rights collects and compares. Their order counts there, because
 * the expected list is compared as an array.
 */
const EVERYBODY: Record<string, Caller> = {
  admin,
  visitor: kivora.visitor,
  teacher: kivora.as(DEMO.teacher),
  staff: kivora.as(DEMO.staff),
  district: kivora.as(DEMO.districtAdmin),
  family: kivora.as(DEMO.family),
  student: kivora.as(DEMO.student),
};

// The second entry holds what an address needs besides the school. Where a row has none, the
// default of an empty object steps in.
test.each<[name: string, params?: Record<string, string>]>([
  ["class_list"],
  ["teacher_list"],
  ["family_list"],
  ["skills_list"],
  ["get_archived_count", { model_name: "classes" }],
  ["download_zip", FELIX],
  ["download_journal_zip", { class_id: DEMO.room12 }],
])("only administrators of the school get %s", async (name, params = {}) => {
  const admitted = [];
  for (const [who, caller] of Object.entries(EVERYBODY)) {
    const { outcome } = await caller.get(`/api/org/${name}`, { ...SCHOOL, ...params });
    // Whatever is not "OK" leaves the caller out, so a failure would show up as a missing name and
    // not pass for admission.
    if (outcome === "OK") admitted.push(who);
  }
  expect(admitted).toEqual(["admin", "staff", "district"]);
});

test("a class of another school can't be downloaded through one's own", async () => {
  // The administrator has every right in the school named here, but the class belongs to another.
  // The answer must therefore depend on the class as well as on the school in the query.
  const { outcome } = await admin.get("/api/org/download_zip", { ...SCHOOL, class_id: DEMO.harbour });
  expect(outcome).toBe(403);
});

/**
 * Parameters given by a test come last and so replace the defaults: a start of 8 and a count of 4
 * ask for the third page of four, while no parameters ask for up to a hundred names.
 */
async function studentNames(params: object): Promise<string[]> {
  const { response } = await admin.get<SchoolStudentPage>("/api/org/student_list_v2", {
    ...SCHOOL,
    start: 0,
    count: 100,
    hide_archived_students: "1",
    ...params,
  });
  return response.students.map(({ display_name }) => display_name);
}

test("pages follow each other without a gap, in every order", async () => {
  // Many students may share the same count of posts. Unless ties are broken the same way in each
  // request, one of them could stand on two pages and another on none.
  const mostPosts = { sort_field: "approx_28d_items", reverse: "1" };
  // Plain objects inherit a property named "constructor", so looking this field up among the known
  // ones without care would find something that is no sort order.
  for (const order of [{}, { reverse: "1" }, mostPosts, { sort_field: "constructor" }]) {
    const all = await studentNames(order);
    // Five pages of four, asked for at the same time, must join up to the first twenty names of
    // the one long answer.
    const pages = await Promise.all(
      [0, 4, 8, 12, 16].map((start) => studentNames({ ...order, start, count: 4 })),
    );
    expect(pages.flat()).toEqual(all.slice(0, 20));
  }
});

test("names with accents stand where one looks for them, and no class of another school beside them", async () => {
  db.run("UPDATE person SET display_name = 'Élodie Marchetti' WHERE person_id = 'person.felix'");
  // Makes Felix a member of a class at another school too, which his row in this school's list
  // must not reveal.
  db.put("class_member", {
    class_id: DEMO.harbour,
    person_id: "person.felix",
    role: "student",
    join_date: 0,
  });
  const { response } = await admin.get<SchoolStudentPage>("/api/org/student_list_v2", {
    ...SCHOOL,
    count: 100,
  });
  const names = response.students.map(({ display_name }) => display_name);
  // By code units "É" would come after "Z". The collator puts it beside "E", and the list must
  // already be in that order when it arrives.
  expect(names).toEqual(names.toSorted(new Intl.Collator("en").compare));
  const elodie = response.students.find(({ person_id }) => person_id === "person.felix")!;
  expect(elodie.attends.objects.map(({ class_id }) => class_id)).not.toContain(DEMO.harbour);
  // Later tests look for Felix by this name.
  db.run("UPDATE person SET display_name = 'Felix Marchetti' WHERE person_id = 'person.felix'");
});

test("a search finds names without their accents, ids and addresses, and takes signs as they are", async () => {
  kivora.service.db.run("UPDATE person SET org_person_id = 'W-204' WHERE person_id = 'person.felix'");
  // Typed in small letters, yet it finds the name with its capitals.
  expect(await studentNames({ search_term: "o’donoghue" })).toEqual(["Isaac O’Donoghue"]);
  expect(await studentNames({ search_term: "w-204" })).toEqual(["Felix Marchetti"]);
  // Only the beginning of an address, which is enough to match.
  expect(await studentNames({ search_term: "student@kivora" })).toEqual(["Mateo Herrera"]);
  // In an SQL LIKE pattern this sign stands for any text. Taken as a pattern it would list the
  // whole school, taken as a sign it is in nobody's name.
  expect(await studentNames({ search_term: "%" })).toEqual([]);
});

test("classes count what their students and families do", async () => {
  // Asks anew on each call, so the same function gives the numbers before and after the visits.
  const room12 = async () => {
    const { response } = await admin.get<SchoolClassPage>("/api/org/class_list", {
      ...SCHOOL,
      search_term: "room 12",
    });
    return response.classes[0]!;
  };
  const before = await room12();
  expect(before.class).toMatchObject({ name: "Room 12", num_students: 8, has_teachers_not_in_org: false });
  const family = kivora.as(DEMO.family);
  // Two visits of the same family in a row must raise the number by one, not by two.
  for (let visit = 0; visit < 2; visit++) await family.get("/api/person/parent/feed");
  // The visit may be counted only after its answer has gone out, so the number is asked for
  // repeatedly until it fits.
  await expect
    .poll(async () => (await room12()).approx_28d_parent_visits)
    .toBe(before.approx_28d_parent_visits + 1);
});

test("classes stand in the order of their numbers, in the tables as on the page", async () => {
  // Written in the expected order. Numbers compare by value, so 2 stands before 11 though "1"
  // precedes "2"; the wide "２" counts as an ordinary 2, "érable" and "Érable" as the same word,
  // and the last number is too large for a signed 32-bit integer.
  const names = ["1c", "２組", "11c", "érable 3", "Érable 20", "Room 3", "Room 12", "Room 3000000000"];
  // Put in backwards, so that rows returned in the order of their creation can't pass for sorted
  // ones.
  for (const class_name of names.toReversed()) {
    db.put("class", { class_id: `class.${class_name}`, ...SCHOOL, class_name, create_date: 0 });
  }
  const { response } = await admin.get<SchoolClassPage>("/api/org/class_list", { ...SCHOOL, count: 100 });
  const listed = response.classes.map((row) => row.class.name);
  // The school has a Room 12 of its own. The set keeps the first of equal names, and the filter
  // drops classes that this test didn't make.
  expect([...new Set(listed)].filter((name) => names.includes(name))).toEqual(names);
  // Reversing first makes the comparison do real work: the shared function must arrive at the
  // service's order from the opposite one.
  expect(listed.toReversed().toSorted(compareNames)).toEqual(listed);
  for (const class_name of names) db.remove("class", { class_id: `class.${class_name}` });
});

test("grades sort as the years go", async () => {
  const { response } = await admin.get<SchoolClassPage>("/api/org/class_list", {
    ...SCHOOL,
    sort_field: "grade_level",
    hide_archived_classes: "1",
  });
  // Compared as text, "K" would come after the digits. Here kindergarten leads, and the numbered
  // grades follow.
  expect(response.classes.map((row) => row.class.grade_level).slice(0, 3)).toEqual(["K", "2", "5"]);
});

test("the school sees of families only the children it teaches, and of teachers no children", async () => {
  const { response: families } = await admin.get<SchoolFamilyPage>("/api/org/family_list", SCHOOL);
  const names = families.families.map(({ family_info }) => family_info.display_name);
  expect(names).toContain("Rosa Marchetti");
  // Without this the test would also pass if the list held the families of other schools.
  expect(names).not.toContain("Ben Baker");
  const { response: teachers } = await admin.get<SchoolTeacherPage>("/api/org/teacher_list", SCHOOL);
  expect(teachers.require_admin_password_to_edit_teacher_account).toBe(true);
  // Only of the one who teaches at another school as well.
  const keepers = teachers.teacher_list.filter(({ keeps_address }) => keeps_address);
  expect(keepers.map(({ teacher_info }) => teacher_info.person_id)).toEqual([DEMO.twoSchools]);
  for (const { teacher_info } of teachers.teacher_list) {
    expect(teacher_info.children).toBeUndefined();
    // Some teach elsewhere, too.
    expect(teacher_info.teaches!.objects.filter(({ org_id }) => org_id !== DEMO.school)).toEqual([]);
  }
});

test("what accounts keep stays private, also what they will keep one day", async () => {
  const people = [DEMO.teacher, DEMO.family];
  // Gives the parent a job at a second school, which the last check of this test looks for in the
  // family list.
  db.put("person_role", { person_id: DEMO.family, role: "teacher", scope_id: DEMO.school2 });
  for (const person_id of people) {
    // The cast lets in a setting that the types don't know. An answer that leaves out only the
    // settings known by name would give it away.
    changePersonSettings(db, person_id, { work: "private", new_setting: "private" } as object);
    const own = await kivora.as(person_id).get("/api/person/info_v2");
    // Searching the whole answer as text finds the value at any depth and under any key.
    expect(JSON.stringify(own.response)).not.toContain("private");
  }
  const shown = async (path: string) => JSON.stringify((await admin.get(path, SCHOOL)).response);
  const [teachers, families] = [await shown("/api/org/teacher_list"), await shown("/api/org/family_list")];
  expect(teachers + families).not.toContain("private");
  // Nor does a school learn where else a parent works.
  expect(families).toContain(DEMO.family);
  expect(families).not.toContain(DEMO.school2);
  db.remove("person_role", { person_id: DEMO.family, scope_id: DEMO.school2 });
});

test("an archived student leaves the classes of the school, and comes back to them", async () => {
  const archivedCount = async () =>
    (await admin.get("/api/org/get_archived_count", { ...SCHOOL, model_name: "students" })).response
      .archived_count;
  const before = await archivedCount();
  // The teacher's attempt must leave no trace either: the count below rises by exactly one, from
  // the administrator's request.
  expect((await EVERYBODY.teacher!.post("/api/org/archive_student", FELIX)).outcome).toBe(403);
  await admin.post("/api/org/archive_student", FELIX);
  expect(await archivedCount()).toBe(before + 1);
  expect(await studentNames({ search_term: "Felix" })).toEqual([]);
  const classmates = async () =>
    JSON.stringify((await admin.get("/api/class/students", { class_id: DEMO.room12 })).response);
  expect(await classmates()).not.toContain("person.felix");
  // A second press on another device.
  await admin.post("/api/org/archive_student", FELIX);
  // One activation undoes both archivings, so the second press must not have stored a state that
  // needs undoing twice.
  await admin.post("/api/org/activate_student", FELIX);
  expect(await classmates()).toContain("person.felix");
  expect(await studentNames({ search_term: "Felix" })).toEqual(["Felix Marchetti"]);
});

test("a student who comes back has last year's classes again, however they come", async () => {
  const [lastYear, child] = ["class.last-year", HANA.student_id];
  // An archive date makes this a class that is over already, so the return must reach beyond the
  // classes still open.
  db.put("class", { ...SCHOOL, class_id: lastYear, class_name: "Owls", archive_date: 1, create_date: 0 });
  db.put("class_member", { class_id: lastYear, person_id: child, role: "student", join_date: 0 });
  for (const [path, params] of [
    ["org/activate_student", HANA],
    ["class/add_student_v2", { class_id: DEMO.room3, student_id: child }],
  ] as const) {
    // Each round begins by archiving her again, because the round before has brought her back. The
    // first return is by activation, the second by being added to another class.
    await admin.post("/api/org/archive_student", HANA);
    expect(isStudentOf(db, child, lastYear)).toBe(false);
    await admin.post(`/api/${path}`, params);
    // The path stands in the pair only to tell in a failure which way of return it was.
    expect([path, isStudentOf(db, child, lastYear)]).toEqual([path, true]);
  }
});

test("the family of an archived student keeps the journal, but neither the class nor who joins the family later", async () => {
  const place = { class_id: DEMO.room12, child_id: FELIX.student_id };
  // Gathers what one family can see into a flat object, so that the states before, during and
  // after the archiving can be compared as wholes. A refusal is kept as its outcome, and a class
  // missing from the list leaves isOver undefined.
  const reads = async (family: Caller) => {
    const read = async (path: string) => (await family.get(`/api/${path}`, place)).response;
    const feed = (await read("person/parent/class_feed")).items.objects;
    const classes = await read("person/parent/child_classes");
    const counts = await family.get("/api/poll/notifications_count", { role: "parent" });
    return {
      posts: feed.length,
      unseen: counts.response.parent_notification_count.unseen_item_count[DEMO.room12] ?? 0,
      downloads: (await read("person/parent/get_student_class_ids")).class_export_items.length,
      download: (await family.get("/api/export/download_journal_zip", { ...place, ...FELIX })).outcome,
      isOver: classes.objects.find(({ class_id }: any) => class_id === DEMO.room12)?.archived,
      "an answered activity": (await family.get("/api/prompt", { prompt_id: "prompt.room-12-bean" })).outcome,
      "the class": (await family.get("/api/class/info_v2", place)).outcome,
    };
  };
  const { family } = EVERYBODY;
  const before = await reads(family!);
  // Makes sure that there was something to lose. Had the family been refused from the start, the
  // comparisons below would say little.
  expect(before).toMatchObject({ isOver: false, "an answered activity": "OK", "the class": "OK" });
  await admin.post("/api/org/archive_student", FELIX);
  const child_id = FELIX.student_id;
  // Joins the family after the archiving, and dates the tie accordingly.
  db.put("family", { parent_id: DEMO.pendingFamily, child_id, create_date: kivora.service.now() });
  // Two things may differ from before: the class is marked as over, and its own page is refused.
  // Posts, unseen items, downloads and the answered activity stay as they were.
  expect(await reads(family!)).toEqual({ ...before, isOver: true, "the class": 403 });
  expect(await reads(kivora.as(DEMO.pendingFamily))).toMatchObject({
    posts: 0,
    isOver: undefined,
    download: 403,
  });
  db.remove("family", { parent_id: DEMO.pendingFamily, child_id });
  await admin.post("/api/org/activate_student", FELIX);
  expect(await reads(family!)).toEqual(before);
});

test("nobody comes back to a class that has filled up since", async () => {
  const class_id = "class.full";
  db.put("class", { ...SCHOOL, class_id, class_name: "Full", create_date: 0 });
  addStudents(kivora.service, class_id, [HANA.student_id]);
  await admin.post("/api/org/archive_student", HANA);
  // As many as a class may hold, so that together they leave no place for Hana, who was a member
  // before them.
  const others = Array.from({ length: MOST_STUDENTS }, (_, index) => `person.other-${index}`);
  for (const person_id of others) db.put("person", { person_id, display_name: "Other", create_date: 0 });
  addStudents(kivora.service, class_id, others);
  const activate = () => admin.post("/api/org/activate_student", HANA);
  // The first "Full" is the name of the class, so the message tells which class stands in the way.
  expect((await activate()).error?.error_title).toBe("Full is full.");
  // With the class gone nothing hinders the return, which shows that the refusal had no other
  // cause and left the student fit to be activated.
  db.remove("class", { class_id });
  expect((await activate()).outcome).toBe("OK");
});

/**
 * Sends a list of students in two requests: the upload gives an id, and the import names it. The
 * service's running work is awaited after both, so that the effects are in the database when a
 * following step looks.
 */
async function sendList(text: string): Promise<void> {
  const params = { ...SCHOOL, model_type: "student" };
  const body = new FormData();
  body.set("file", new Blob([text]), "students.csv");
  const path = `/api/org/upload_bulk_updater_csv?${new URLSearchParams(params)}`;
  const { response } = await (await admin.fetch(path, { method: "POST", body })).json();
  await Promise.all(kivora.service.running);
  const { csv_s3_id } = response.result;
  await admin.post("/api/org/import_bulk_updater_csv", { ...params, csv_s3_id });
  await Promise.all(kivora.service.running);
}

/** What becomes of a student of a class after these steps, ten seconds apart. */
async function followStudent(...wanted: string[]): Promise<{ isListed: boolean; isInClass: boolean }> {
  const { service } = kivora;
  const { now } = service;
  let time = now();
  // Each look at the clock moves it on by ten, so that events of one run never share a time and
  // their order can be told from their dates.
  service.now = () => (time += 10);
  const class_id = `class.${time}`;
  const student_id = `person.${time}`;
  const teacher = kivora.as(DEMO.teacher);
  db.put("class", { ...SCHOOL, class_id, class_name: "Owls", create_date: 0 });
  db.put("class_member", { class_id, person_id: DEMO.teacher, role: "teacher", join_date: 0 });
  const org_person_id = String(time);
  db.put("person", { person_id: student_id, display_name: "Kim", org_person_id, create_date: 0 });
  addStudents(service, class_id, [student_id]);
  let next = "";
  // Remembers the newest class in "next", which the steps "end next" and "restore next" then act
  // on. They need a step before them that has called this.
  const join = (org_id: string | null) => {
    next = `class.${service.now()}`;
    db.put("class", { class_id: next, org_id, class_name: "Next", create_date: 0 });
    addStudents(service, next, [student_id]);
  };
  const steps: Record<string, () => unknown> = {
    end: () => teacher.post("/api/class/archive", { class_id }),
    restore: () => teacher.post("/api/class/unarchive", { class_id }),
    post: () => {
      // Any stored item serves as a pattern. With a new id, this class and the present time it
      // counts as fresh use of the class.
      const item = db.get<Tables["item"]>("SELECT * FROM item LIMIT 1")!;
      db.put("item", { ...item, item_id: `item.${time}`, class_id, create_date: service.now() });
    },
    "archive old": () => admin.post("/api/org/bulk_archive_students", { ...SCHOOL, count_only: false }),
    archive: () => admin.post("/api/org/archive_student", { ...SCHOOL, student_id }),
    activate: () => admin.post("/api/org/activate_student", { ...SCHOOL, student_id }),
    "send list": () => sendList(`First Name,Student ID\nKim,${org_person_id}`),
    "take out": () => teacher.post("/api/class/remove_student", { class_id, student_id }),
    "go on": () => join(DEMO.school),
    "end next": () => admin.post("/api/class/archive", { class_id: next }),
    "restore next": () => admin.post("/api/class/unarchive", { class_id: next }),
    move: () => join(DEMO.school2),
    "join outside": () => join(null),
  };
  // One after the other, since a step may depend on rows and times that the one before has left.
  for (const step of wanted) await steps[step]!();
  // The other tests share this service and need its real clock back.
  service.now = now;
  // Being on the school's list and being in the class are separate facts: a student can be listed
  // here without a way back into the old class.
  const isListed = db.has(
    "SELECT 1 FROM org_student WHERE org_id = @org_id AND person_id = @student_id AND archive_date IS NULL",
    { ...SCHOOL, student_id },
  );
  return { isListed, isInClass: isStudentOf(db, student_id, class_id) };
}

test.each<[who: string, before: string[], after: string[], comesBack: boolean]>([
  ["was in it", [], [], true],
  ["was archived with all others at the end of the year", [], ["archive old"], true],
  ["was archived by name after it", [], ["archive"], false],
  ["went on to another class, and was archived there", [], ["go on", "archive"], false],
  ["had been taken out of it", ["take out"], ["archive old"], false],
  ["had been archived before", ["archive"], [], false],
  ["has moved to another school since", [], ["archive old", "move"], false],
  ["has moved to a teacher without a school", [], ["archive old", "join outside"], false],
])("with a class comes back whoever %s: $3", async (_, before, after, comesBack) => {
  // The class ends between the two lists of steps and is restored last. For the student who went
  // on, the steps are "end", "go on", "archive", "restore", and the archiving by name keeps them
  // away; "archive old" in its place of "archive" alone would not.
  const { isListed, isInClass } = await followStudent(...before, "end", ...after, "restore");
  expect(isListed && isInClass).toBe(comesBack);
});

test.each<[meanwhile: string, steps: string[], stays: boolean]>([
  ["nobody does anything there", [], false],
  ["they go on to another class", ["go on"], true],
  ["another of their classes is open, too", ["restore next"], true],
  ["that one has ended before", ["restore next", "end next"], false],
  ["the class is used again", ["post"], true],
  ["the school archives them by name", ["archive"], false],
  ["the school says that they are there", ["archive", "activate"], true],
  ["the school's list names them", ["send list"], true],
  ["it says so between two looks", ["end", "activate", "restore"], true],
  ["somebody looks once more", ["end", "restore"], false],
])("whom a look into last year's class brings back stays if %s: $2", async (_, steps, stays) => {
  // Leaves a student whose two classes are both over and who was archived along with the others.
  // Restoring the first class brings them back, the row's steps follow, and the class ends again.
  const lastYear = ["post", "go on", "end next", "end", "archive old"];
  // For the row with two looks this runs "restore", "end", "activate", "restore", "end": the
  // activation in between outlasts the second look.
  const { isListed } = await followStudent(...lastYear, "restore", ...steps, "end");
  expect(isListed).toBe(stays);
});

test("a page of teachers who have had many classes for years is no more than one may ask for", async () => {
  for (let teacher = 0; teacher < 25; teacher++) {
    const person_id = `person.veteran-${teacher}`;
    db.put("person", { person_id, display_name: `Veteran ${teacher}`, create_date: 0 });
    db.put("person_role", { person_id, role: "teacher", scope_id: DEMO.school });
    for (let year = 0; year < 20; year++) {
      const class_id = `class.${teacher}-${year}`;
      // Years 0 to 13 are over and years 14 to 19 still open, which makes 14 archived and 6 open
      // classes for each teacher, 500 in total.
      const archive_date = year < 14 ? 1 : null;
      db.put("class", { class_id, org_id: DEMO.school, class_name: "Maths", archive_date, create_date: 0 });
      db.put("class_member", { class_id, person_id, role: "teacher", join_date: 0 });
    }
  }
  const page = { ...SCHOOL, search_term: "veteran" };
  const { response } = await kivora
    .as(DEMO.districtAdmin)
    .get<SchoolTeacherPage>("/api/org/teacher_list", page);
  const [first] = response.teacher_list;
  // All 25 fit on one page, and of 20 classes only the 6 open ones are named.
  expect([response.teacher_list.length, first!.teacher_info.teaches_ids!.length]).toEqual([25, 6]);
});
