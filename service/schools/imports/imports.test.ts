/*
 * Sends rosters and lists of skills to a running test service over its API and then looks into the
 * database and the outbox. Most tests ask for a dry run, which reports and writes nothing, or
 * start a real import and wait for service.running before they check. One service and one database
 * serve the whole run, so people and classes from earlier tests are still there: new cases need
 * IDs, addresses and class names of their own, and counts are compared with one taken before.
 */
import { expect, test, vi } from "vitest";
import type { RosterDryRunReport, RosterErrors } from "../../../src/core/records/school_imports";
import { classSettings } from "../../people/class_settings";
import { DEMO } from "../../people/demo";
import { classRow } from "../../people/rows";
import { startTestService } from "../../test_service";
import { setImportStatus } from "../import_status";
import { endForsakenImports } from "./roster_import";

const kivora = await startTestService();
const { service } = kivora;
const { db } = service;
const admin = kivora.as(DEMO.schoolAdmin);

const COLUMNS = [
  ...["Teacher Email", "Teacher First Name", "Teacher Last Name", "Class Name", "Student Name", "Student ID"],
  ...["Student Email", "Sign In Mode", "Student Password"],
];

/** Rows of [class, student, ID, address, mode, password], taught by Wanda unless they begin with somebody else. */
const roster = (...rows: string[]) =>
  [
    COLUMNS.join(),
    ...rows.map((row) =>
      row.includes("|") ? row.replace("|", ",A,B,") : `wanda@willowbrook.test,Wanda,Osei,${row}`,
    ),
  ].join("\n");

/**
 * The file goes into the body and the options into the query. outcome is the error code of the
 * reply if it has one, and else the HTTP status, so one expectation covers success and refusal. An
 * empty reply leaves response and error undefined.
 */
async function send(path: string, file: string, params = {}, caller = admin) {
  const body = new FormData();
  body.set("file", new Blob([file]), "data.csv");
  const query = new URLSearchParams({ org_id: DEMO.school, ...params });
  const reply = await caller.fetch(`/api/org/${path}?${query}`, { method: "POST", body });
  const text = await reply.text();
  const { response, error_dict: error } = text ? JSON.parse(text) : {};
  return { response, outcome: error?.error_code ?? reply.status, error };
}

/**
 * For rosters that can be read: a refused upload has no response, and this would throw.
 */
const dryRun = async (...rows: string[]) =>
  (await send("upload_org", roster(...rows), { dry_run: "1" })).response.result;

/**
 * Taken before and after a step, it shows whether people were added or left behind.
 */
const people = () => db.count("SELECT count(*) FROM person");
const statusOf = (field: string) =>
  db.get(`SELECT json_extract(settings, '$.${field}') AS code FROM org WHERE org_id = @school`, DEMO);

// The same five callers try both kinds of upload. The count of people must not move even for those
// who are allowed, as the first is a dry run and the second only takes in a list of skills.
test.each([
  ["an administrator of the school", DEMO.schoolAdmin, 200],
  ["one of its district", DEMO.districtAdmin, 200],
  ["staff", DEMO.staff, 200],
  ["a teacher", DEMO.teacher, 403],
  ["a student", DEMO.student, 403],
])("%s asks for an import", async (_, personId, outcome) => {
  const caller = kivora.as(personId);
  const before = people();
  expect((await send("upload_org", roster("Reds,Tom Ash,1"), { dry_run: "1" }, caller)).outcome).toBe(
    outcome,
  );
  expect((await send("upload_skills_csv", "Quick Code,Grade Level\nQ1,K", {}, caller)).outcome).toBe(outcome);
  expect(people()).toBe(before);
});

// Here an administrator of the school is refused. That staff do get the file is checked at the end
// of the first full import below.
test("the last file of a school is for staff alone", async () => {
  for (const file of ["csv", "log"]) {
    expect((await admin.get(`/api/org/get_${file}_file`, { org_id: DEMO.school })).outcome).toBe(403);
  }
});

// Stands outside the tests and so runs before the first of them. The case of one student as two
// needs it: row 77 means the demo student by ID, row 78 by address.
db.run("UPDATE person SET org_person_id = '77' WHERE person_id = @student", DEMO);

// Each case gives the rows and the complete errors, so an error too many fails as well. Among the
// passwords, Blue-Kite-77 is the one that passes: student 5 is in none of the lists. The full
// class has 101 students, with the IDs 0 to 100.
test.each<[string, string[], RosterErrors]>([
  [
    "a foreign domain",
    ["x@elsewhere.test|Reds,Tom,1"],
    { teacher_emails_with_invalid_domains: ["x@elsewhere.test"] },
  ],
  [
    "a family member's address",
    ["family@kivora.test|Reds,Tom,1"],
    { teacher_emails_of_others: ["family@kivora.test"] },
  ],
  [
    "a teacher among the students",
    ["Reds,Tom,1,wanda@willowbrook.test"],
    {
      classes_where_teacher_is_student: ["Reds"],
      students_with_same_email: { "wanda@willowbrook.test": ["1"] },
    },
  ],
  [
    "two ways to sign in",
    ["Reds,Tom,1,,google", "Reds,Ida,2,,class_code"],
    {
      classes_with_too_many_sign_in_modes: ["Reds"],
      students_missing_email: ["1", "2"],
    },
  ],
  [
    "one student as two",
    ["Reds,Mateo,77", "Blues,Mateo,78,student@kivora.test"],
    { students_with_same_email: { "student@kivora.test": ["77", "78"] } },
  ],
  [
    "one address twice",
    ["Reds,Tom,1,t@kivora.test", "Reds,Ida,2,t@kivora.test"],
    { students_with_same_email: { "t@kivora.test": ["1", "2"] } },
  ],
  [
    "passwords",
    [
      ...[
        "Reds,A,1,a@kivora.test,email",
        "Reds,B,2,b@kivora.test,email,short",
        "Reds,C,3,c@kivora.test,email,longenough",
      ],
      ...["Reds,D,4,d@kivora.test,email,P@ssw0rd!", "Reds,E,5,e@kivora.test,email,Blue-Kite-77"],
    ],
    {
      students_missing_password: ["1"],
      students_with_short_password: ["2"],
      students_with_invalid_password: ["3"],
      students_with_known_password: ["4"],
    },
  ],
  [
    "a full class",
    Array.from({ length: 101 }, (_, id) => `Reds,S,${id}`),
    { classes_with_too_many_students: ["Reds"] },
  ],
])("a roster with %s can't be imported", async (_, rows, errors) => {
  expect((await dryRun(...rows)).errors).toEqual(errors);
  const before = people();
  // What the dry run reports must also stop the real upload, and before anybody is created.
  expect((await send("upload_org", roster(...rows))).outcome).toBe(409);
  expect(people()).toBe(before);
});

// Follows one import from the dry run to the mails: who is new, who is known, what comes along,
// and that a password from the file works.
test("a school gets its classes, and everybody can sign in", async () => {
  // With this ID the row of Hana Sato finds her, which makes her the one existing student of the
  // report.
  db.run("UPDATE person SET org_person_id = '42' WHERE person_id = 'person.hana'");
  // She signs in with Google.
  db.change("person", { person_id: DEMO.newTeacher, email_verified: true, password_hash: null });
  // Tom stands in two classes, once as "Ash, Tom" in quotes. The ID 901 makes both rows one
  // student, so the report counts one new student for three new classes.
  const rows = [
    "Reds,Tom Ash,901,tom@kivora.test,email,Blue-Kite-77",
    "Whites,Hana Sato,42",
    'newteacher@kivora.test|Blues,"Ash, Tom",901',
  ];
  // What she has made without a school comes along.
  const own = { class_id: "class.own", join_date: 0 };
  // A class without org_id belongs to no school yet. Kit is in it to show that the students move
  // along with the class.
  db.put("class", { class_id: own.class_id, class_name: "Own", create_date: 0 });
  db.put("person", { person_id: "person.kit", display_name: "Kit", create_date: 0 });
  db.put("class_member", { ...own, person_id: "person.kit", role: "student" });
  db.put("class_member", { ...own, person_id: DEMO.newTeacher, role: "teacher" });
  // Where she only helps a friend, nothing does.
  const friends = { class_id: "class.friends", join_date: 0 };
  db.put("class", { class_id: friends.class_id, class_name: "Friend's", create_date: 0 });
  db.put("class_member", { ...friends, person_id: DEMO.support, role: "teacher" });
  db.put("class_member", { ...friends, person_id: DEMO.newTeacher, role: "teacher" });
  const report = await dryRun(...rows);
  expect(report).toMatchObject({
    new_classes: 3,
    new_teachers: 1,
    existing_teachers: 1,
    new_students: 1,
    existing_students: 1,
    warnings: { new_teachers_to_be_added_warnings: ["newteacher@kivora.test"] },
  });
  expect(report.errors).toEqual({});
  // The sign-in mode goes to classes whose rows name none. Reds says "email" and ends up with
  // "google", while Blues and Whites take the one given here.
  const options = { email_teachers: "1", student_sign_in_mode: "class_code_single_student" };
  const { response } = await send("upload_org", roster(...rows), options);
  expect(response.org.import_status_code).toBe("importing_roster");
  // The upload answers before its work is done, so this second one meets the first and is refused.
  // It must be sent before service.running is awaited.
  expect((await send("upload_org", roster("Greens,Ida,7"))).outcome).toBe(1020);
  await Promise.all(service.running);
  expect(statusOf("import_status_code")).toEqual({ code: "activated" });
  // The list of the school must show one Tom Ash, not one for each of his classes.
  const { response: list } = await admin.get("/api/org/student_list_v2", {
    org_id: DEMO.school,
    search_term: "Tom Ash",
  });
  expect(list.student_count).toBe(1);
  const members = db.all(
    `SELECT class_name, display_name, json_extract(class.settings, '$.student_sign_in_mode_v2') AS mode
     FROM class JOIN class_member USING (class_id) JOIN person USING (person_id)
     WHERE class_name IN ('Reds', 'Blues', 'Whites') ORDER BY class_name, display_name`,
  );
  expect(members).toEqual([
    { class_name: "Blues", display_name: "Sofia Brandt", mode: "class_code_single_student" },
    { class_name: "Blues", display_name: "Tom Ash", mode: "class_code_single_student" },
    { class_name: "Reds", display_name: "Tom Ash", mode: "google" },
    { class_name: "Reds", display_name: "Wanda Osei", mode: "google" },
    { class_name: "Whites", display_name: "Hana Sato", mode: "class_code_single_student" },
    { class_name: "Whites", display_name: "Wanda Osei", mode: "class_code_single_student" },
  ]);
  const placeOfKit =
    "SELECT org_id FROM org_student JOIN class USING (org_id) WHERE person_id = 'person.kit' AND class_id = 'class.own'";
  expect(db.get(placeOfKit)).toEqual({ org_id: DEMO.school });
  // The class of the friend still has no school, although the new teacher is a member there too.
  expect(classRow(db, friends.class_id)!.org_id).toBeNull();
  const signIn = { email: "tom@kivora.test", password: "Blue-Kite-77" };
  expect((await kivora.visitor.post("/api/auth/login", signIn)).outcome).toBe("OK");
  // Wanda is new and gets a link to activate her account. The other teacher has an account, and
  // her mail names the class.
  expect(service.outbox.to("wanda@willowbrook.test")!.link).toContain("activate_account");
  expect(service.outbox.to("newteacher@kivora.test")!.text).toContain("Blues");
  expect(service.outbox.to("schooladmin@kivora.test")!.subject).toBe("Your roster import is complete");
  const { response: kept } = await kivora
    .as(DEMO.staff)
    .get("/api/org/get_csv_file", { org_id: DEMO.school });
  expect(kept.csv_file).toContain("Tom Ash");
  // The file is kept for staff with the passwords taken out. Part of one is enough to look for.
  expect(kept.csv_file).not.toContain("Blue-Kite");
  // Tom has had this password since the import above, and a file may not give it to him again.
  expect((await dryRun("Greens,Tom Ash,901,,,Blue-Kite-77")).errors).toEqual({
    students_with_reused_password: ["901"],
  });
  // "reds" is the class Reds that is there by now: upper and lower case make no difference.
  const { class_data } = await dryRun("reds,Tom Ash,901", "Greens,Tom Ash,901");
  expect(Object.values(class_data)).toMatchObject([{ exists_already: true }, { exists_already: false }]);
});

test("classes get the grade levels of the file, and those that Kivora hasn't got are told before", async () => {
  // The keys are what the file says, the values what is stored. JavaScript moves the key "12" to
  // the front, as it looks like an index, but keys and values move together, so the comparison
  // below still holds.
  const levels = { K: "K", " pre-k ": "Pre-K", "12": "12", "": "other", "03": "other", "3rd grade": "other" };
  const file = [
    "Teacher Email,Teacher First Name,Teacher Last Name,Class Name,Student Name,Student ID,Grade Level",
    ...Object.keys(levels).map(
      (grade, id) => `wanda@willowbrook.test,Wanda,Osei,Year ${id},Bo ${id},Y${id},${grade}`,
    ),
  ].join("\r\n");
  const { class_data } = (await send("upload_org", file, { dry_run: "1" })).response.result;
  const unknown = Object.values(class_data as RosterDryRunReport["class_data"]).map(
    (row) => row.unknown_grade,
  );
  // An empty grade is stored as "other" too, but isn't reported: there was nothing to misread.
  expect(unknown.filter(Boolean)).toEqual(["03", "3rd grade"]);
  await send("upload_org", file);
  await Promise.all(service.running);
  // The underscore stands for one character, so this finds Year 0 to Year 5, in the order they
  // were written.
  const stored = db.column("SELECT settings FROM class WHERE class_name LIKE 'Year _' ORDER BY class_name");
  expect(stored.map((settings) => classSettings(settings).grade_level)).toEqual(Object.values(levels));
});

test("no two children of an imported class get the same picture", async () => {
  await send("upload_org", roster(...Array.from({ length: 40 }, (_, id) => `Dwarfs,Mia ${id},D${id}`)));
  await Promise.all(service.running);
  const photos = db.column(
    `SELECT photo FROM class JOIN class_student USING (class_id) JOIN person USING (person_id)
     WHERE class_name = 'Dwarfs'`,
  );
  // The first number proves that the 40 students were imported at all. Without it, two empty lists
  // would count as equal.
  expect([photos.length, new Set(photos).size]).toEqual([40, 40]);
});

// Three addresses that are or were somebody else's. One in use by a family member is left out with
// a warning, and its student comes in without it. A former one and one of an empty account go to
// the students.
test("one address that belongs elsewhere keeps nobody out", async () => {
  // A former student's of another school, who has another one by now.
  db.put("person", {
    person_id: "person.leo",
    display_name: "Leo",
    email: "leo@kivora.test",
    create_date: 0,
  });
  db.put("former_way_in", { person_id: "person.leo", email: "free@kivora.test" });
  // Whoever has looked in with Google before has an account with nothing in it.
  db.put("person", {
    person_id: "person.early",
    display_name: "Zoe",
    email: "zoe@kivora.test",
    create_date: 0,
  });
  const rows = [
    "Kites,Tom Ash,801,family@kivora.test,email,Blue-Kite-77",
    "Kites,Ida Bell,802,free@kivora.test,email,Blue-Kite-78",
    "Kites,Zoe Kay,803,zoe@kivora.test,email,Blue-Kite-79",
  ];
  const { errors, warnings } = await dryRun(...rows);
  expect(errors).toEqual({});
  expect(warnings.students_with_emails_of_others).toEqual([
    { student_id: "801", email: "family@kivora.test" },
  ]);
  await send("upload_org", roster(...rows));
  await Promise.all(service.running);
  // password_hash IS NOT NULL comes back from SQLite as 0 or 1. Tom has 0: without an address his
  // password isn't stored either.
  const added =
    "SELECT display_name, email, password_hash IS NOT NULL AS signs_in FROM person WHERE org_person_id IN ('801', '802', '803')";
  expect(db.all(added)).toEqual([
    { display_name: "Tom Ash", email: null, signs_in: 0 },
    { display_name: "Ida Bell", email: "free@kivora.test", signs_in: 1 },
    { display_name: "Zoe Kay", email: "zoe@kivora.test", signs_in: 1 },
  ]);

  // Nor does such an account stand in the way of those who have an address already.
  db.change("person", { person_id: "person.early", email: "ida@home.test" });
  const again = await dryRun("Kites,Ida Bell,802,ida@home.test,email,Blue-Kite-80");
  expect([again.errors, again.warnings.students_with_emails_of_others]).toEqual([
    {},
    [{ student_id: "802", email: "ida@home.test" }],
  ]);
});

test("somebody who takes an address meanwhile leaves the school as it was", async () => {
  const before = people();
  // Greens would be a new class, so a class left behind by the failed import would show here.
  const classes = db.count("SELECT count(*) FROM class");
  // Hashing the password takes a moment.
  await send("upload_org", roster("Greens,Ida,951,ida@kivora.test,email,Blue-Kite-77", "Whites,Bo,952"));
  // This runs while the import is still at work, after its checks have passed, and so takes the
  // address first.
  db.put("person", {
    person_id: "person.ida",
    display_name: "Ida",
    email: "ida@kivora.test",
    password_hash: "theirs",
    create_date: 0,
  });
  await Promise.all(service.running);
  expect(statusOf("import_status_code")).toEqual({ code: "error" });
  // The one person more is the one put in above. Bo, whose own row had no fault, must be gone as
  // well.
  expect([people(), db.count("SELECT count(*) FROM class")]).toEqual([before + 1, classes]);
  expect(service.outbox.to("schooladmin@kivora.test")!.subject).toBe("Your roster import has failed");
});

// A spreadsheet may turn 00042 into 42. As long as the file has no IDs with leading zeros, 42
// finds the student 00042. 43 and 7 find nobody, which makes two new students.
test("students whose numbers have lost their zeros are those who are there", async () => {
  db.run("UPDATE person SET org_person_id = '00042' WHERE person_id = 'person.hana'");
  const report = await dryRun("Greens,Hana Sato,42", "Greens,Hana Sato,43", "Greens,Felix,7");
  expect(report).toMatchObject({ existing_students: 1, new_students: 2 });
  // The second Hana Sato is new by her number but has a known name. lacks_id is false because the
  // one at the school has an ID.
  expect(report.warnings.new_students_with_known_names).toEqual([
    { student_id: "43", name: "Hana Sato", lacks_id: false },
  ]);
  // Where the file has whole numbers, a short one is somebody else's.
  expect(await dryRun("Greens,Hana Sato,00042", "Greens,Bo,42")).toMatchObject({ existing_students: 1 });
});

test("whoever has the number is shown by their own name, with a warning where the file has another", async () => {
  db.run("UPDATE person SET org_person_id = 'A-7' WHERE person_id = 'person.hana'");
  // IDs are compared without regard to case, so a-7 finds A-7. The report then shows the name the
  // school has, not the one in the file.
  const { class_data, warnings } = await dryRun("Greens,Tom Ash,a-7", 'Greens,"Nguyen, Dylan",B-8');
  const students = [
    { name: "Hana Sato", status: "Existing student" },
    { name: "Dylan Nguyen", status: "New student" },
  ];
  expect(Object.values(class_data)).toMatchObject([{ students }]);
  const other = { student_id: "a-7", name: "Tom Ash", current_name: "Hana Sato" };
  expect(warnings.students_with_other_names).toEqual([other]);
  // "Sato, Hana" is read as Hana Sato, so it is the same name and needs no warning.
  expect((await dryRun('Greens,"Sato, Hana",A-7')).warnings.students_with_other_names).toEqual([]);
});

test("only those whom the file would have named are archived as students who have left", async () => {
  // One has neither ID nor address, one has an address alone and one an ID alone. Each kind of
  // file can miss only those it could have named.
  const former = [
    { display_name: "Zoë Lund" },
    { display_name: "Ana Ek", email: "ana@kivora.test" },
    { display_name: "Kim Ek", org_person_id: "K-1" },
  ];
  for (const { display_name, ...known } of former) {
    const student = { person_id: `person.${display_name}`, display_name };
    db.put("person", { ...student, ...known, create_date: 0 });
    db.put("org_student", { ...student, org_id: DEMO.school });
  }
  const rows = ['Larks,"Lund, Zoe",981', "Larks,Ana Maria Ek,982", "Larks,Kim Ek,983"];
  // Zoe matches Zoë without the accent. Ana Maria Ek isn't reported, as her name differs from Ana
  // Ek.
  expect((await dryRun(...rows)).warnings.new_students_with_known_names).toEqual([
    { student_id: "981", name: "Zoe Lund", lacks_id: true },
    { student_id: "983", name: "Kim Ek", lacks_id: false },
  ]);
  const archivedWith = async (file: string) => {
    // Brings back whoever an earlier run archived, so that each run begins with the same students.
    db.run("UPDATE org_student SET archive_date = NULL");
    const { warnings } = (await send("upload_org", file, { dry_run: "1" })).response.result;
    await send("upload_org", file, { archive_students: "1" });
    await Promise.all(service.running);
    const archived = db.column("SELECT display_name FROM org_student WHERE archive_date IS NOT NULL");
    // The number foretold by the dry run must be the number archived. The names are then narrowed
    // to the three from above, as other students of the school are archived too.
    expect(archived).toHaveLength(warnings.num_students_to_archive);
    return former.map(({ display_name }) => display_name).filter((name) => archived.includes(name));
  };
  // The file has IDs, so only Kim, who has one, counts as missing from it.
  expect(await archivedWith(roster(...rows))).toEqual(["Kim Ek"]);
  // Takes the column out of the header and its empty field out of the row, so that the file knows
  // students by address. replace changes the first match only, which is enough with a single row.
  const withoutIds = roster("Finches,Bo,,bo@kivora.test").replace("Student ID,", "").replace(",,", ",");
  expect(await archivedWith(withoutIds)).toEqual(["Ana Ek"]);
});

test("a colleague who has seen the school before the same import is told to look again", async () => {
  const rows = ["Owls,Mia Roth,971", "Owls,Tim Roth,972"];
  // The key stands for the school as the dry run saw it. The first import with it goes through and
  // changes the school, so the same key is refused afterwards.
  const { report_key } = await dryRun(...rows);
  expect((await send("upload_org", roster(...rows), { report_key })).outcome).toBe(200);
  await Promise.all(service.running);
  const { outcome, error } = await send("upload_org", roster(...rows), { report_key });
  expect([outcome, error.error_title]).toEqual([409, "Your school has changed."]);
});

test("an import that meets a full disk is taken back whole, and lets the school go", async () => {
  const before = people();
  // 300 students in four classes of 75, enough for the import to be caught halfway.
  const rows = Array.from({ length: 300 }, (_, id) => `Bears ${id % 4},Cub ${id},${8000 + id}`);
  await send("upload_org", roster(...rows));
  // Waits for the first new person, without a pause between looks, so that there is something to
  // take back when the disk fills up.
  await expect.poll(() => people() > before, { interval: 0 }).toBe(true);
  // From here on each transaction fails, those of the import and those that would undo it.
  const disk = vi.spyOn(db, "transaction").mockImplementation(() => {
    throw new Error("database or disk is full");
  });
  // More than one call means that it was tried again after a failure.
  await expect.poll(() => disk.mock.calls.length).toBeGreaterThan(1);
  // The failure can't be recorded either, so the school still counts as importing.
  expect(statusOf("import_status_code")).toEqual({ code: "importing_roster" });
  // With room on the disk the next try succeeds, and only then does service.running settle.
  disk.mockRestore();
  await Promise.all(service.running);
  expect(statusOf("import_status_code")).toEqual({ code: "error" });
  expect(people()).toBe(before);
  // Student 8000 was in the import taken back. Both the ID and the school are free again.
  expect((await send("upload_org", roster("Bears,Cub,8000"))).outcome).toBe(200);
  await Promise.all(service.running);
});

test("after a restart a school is free of an import whose administrator is gone", async () => {
  const before = people();
  // Three steps of an import that stopped: the first two are done and their people exist, the
  // third was never begun. Taking it back has to remove two people and cope with the one who isn't
  // there.
  const steps = Array.from({ length: 3 }, (_, position) => `person.left-${position}`);
  db.put("roster_import", {
    import_id: "roster.left",
    org_id: DEMO.school,
    create_date: 0,
    csv_name: "",
    state: "ready",
  });
  for (const [position, person_id] of steps.entries()) {
    const step = JSON.stringify({ type: "student", person_id });
    db.put("roster_step", { import_id: "roster.left", position, step, is_done: position < 2 });
    if (position < 2) db.put("person", { person_id, display_name: "Left", create_date: 0 });
  }
  // Leaves the school as a stopped process would: marked as importing, with nobody at work on it.
  setImportStatus(service, DEMO.school, "import_status_code", "importing_roster");
  endForsakenImports(service);
  await Promise.all(service.running);
  expect([statusOf("import_status_code"), people()]).toEqual([{ code: "error" }, before]);
});

// An upload only reads the file and counts what it would do. The import is a second request that
// names the upload by its csv_s3_id.
test("skills are found by their code", async () => {
  const upload = async (file: string) => (await send("upload_skills_csv", file)).response.result;
  expect((await upload("Quick Code,Grade Level\nQ1,13")).errors).toHaveLength(1);
  const importIt = async (file: string, caller = admin) => {
    const { csv_s3_id, counts } = await upload(file);
    const { outcome } = await caller.post("/api/org/import_skills", { org_id: DEMO.school, csv_s3_id });
    await Promise.all(service.running);
    return [outcome, counts.num_new_skills, counts.num_updated_skills];
  };
  // The grades "k" and "ALL" are both accepted, while 13 above was an error.
  expect(await importIt("Name,Quick Code,Grade Level\nReads,Q1,k\nWrites,Q2,ALL")).toEqual(["OK", 2, 0]);
  // q1 finds Q1, so this is an update. The file has no names, and the skill keeps the name Reads
  // while grade and subject change.
  expect(await importIt("Quick Code,Grade Level,Subject\nq1,2,English")).toEqual(["OK", 0, 1]);
  expect(db.get("SELECT name, grade_level, subject FROM skill WHERE code = 'q1'")).toEqual({
    name: "Reads",
    grade_level: "2",
    subject: "English",
  });
  expect(service.outbox.to("schooladmin@kivora.test")!.text).toBe("New skills: 0. Updated skills: 1.");
  // The school administrator uploads and somebody else asks for the import, who doesn't find the
  // file even with the right ID. The counts come from the upload and are there all the same.
  expect(await importIt("Quick Code,Grade Level\nQ3,K", kivora.as(DEMO.districtAdmin))).toEqual([404, 1, 0]);
});
