import { expect, test } from "vitest";
import { SIGN_IN_ERRORS } from "../../../src/core/records/sign_in";
import type { SchoolStudentPage } from "../../../src/core/records/school_tables";
import { DEMO, DEMO_PASSWORD } from "../../people/demo";
import { startTestService } from "../../test_service";

const kivora = await startTestService();
const { db, outbox } = kivora.service;
const admin = kivora.as(DEMO.schoolAdmin);
const SCHOOL = { org_id: DEMO.school };
const HARBOUR = { org_id: DEMO.school2 };

const EVERYBODY = {
  admin,
  visitor: kivora.visitor,
  teacher: kivora.as(DEMO.teacher),
  staff: kivora.as(DEMO.staff),
  district: kivora.as(DEMO.districtAdmin),
  family: kivora.as(DEMO.family),
  pending: kivora.as("person.nadia"),
};

test.each<["get" | "post", name: string, params?: Record<string, string>]>([
  ["post", "create_org_teacher", { first_name: "A", last_name: "B", email: "priya@home.test" }],
  ["post", "create_org_class", { class_name: "A", teacher_ids: DEMO.teacher }],
  ["get", "all_students"],
  ["get", "get_associated_teachers"],
  ["get", "get_bulk_teacher_transfer_summary", { teacher_emails: "a@b.test" }],
  ["post", "bulk_transfer_teachers_into_org", { teacher_ids: DEMO.teacher }],
  ["post", "bulk_hide_pending_teachers", { teacher_ids: "person.nadia" }],
  ["post", "send_teacher_account_activation_email"],
  ["post", "bulk_archive_students", { count_only: "true" }],
])("only administrators of the school %s %s", async (method, name, params) => {
  const refused = [];
  for (const [who, caller] of Object.entries(EVERYBODY)) {
    const { outcome } = await caller[method](`/api/org/${name}`, { ...SCHOOL, ...params });
    if (outcome === 403 || outcome === 610) refused.push(who);
  }
  expect(refused).toEqual(["visitor", "teacher", "family", "pending"]);
  expect((await admin[method](`/api/org/${name}`, { ...HARBOUR, ...params })).outcome).toBe(403);
});

test("a new teacher gets a link to activate the account, and again until they have come", async () => {
  const teacher = { ...SCHOOL, first_name: " Uma ", last_name: "Reyes", email: "uma@home.test" };
  const { response } = await admin.post("/api/org/create_org_teacher", {
    ...teacher,
    email: "uma@hone.test",
  });
  expect(response.teacher_obj).toMatchObject({
    display_name: "Uma Reyes",
    org_teaches_orgs_ids: [DEMO.school],
  });
  // Mistyped at first.
  const stranger = outbox.to("uma@hone.test")!.link!.split("/").at(-1);
  const { person_id: teacher_id } = response.teacher_obj;
  const corrected = { ...SCHOOL, teacher_id, email: teacher.email, admin_password: DEMO_PASSWORD };
  expect((await admin.post("/api/org/update_teacher_settings", corrected)).response.email).toBe(
    teacher.email,
  );
  const opened = await kivora.visitor.post("/api/auth/activate_org_account", {
    password_token: stranger,
    new_password: "long enough",
    data_protection_requirements: "tos_and_privacy_policy",
  });
  expect(opened.outcome).toBe(SIGN_IN_ERRORS.invalidPasswordToken);
  const first = outbox.to("uma@home.test")!.link!;
  expect((await admin.post("/api/org/create_org_teacher", teacher)).outcome).toBe(409);

  await admin.post("/api/org/send_teacher_account_activation_email", SCHOOL);
  const second = outbox.to("uma@home.test")!.link!;
  expect(second).not.toBe(first);
  expect(outbox.to("teacher@kivora.test")?.subject).not.toContain("Activate");
  const { outcome } = await kivora.visitor.post("/api/auth/activate_org_account", {
    password_token: second.split("/").at(-1),
    new_password: "long enough",
    data_protection_requirements: "tos_and_privacy_policy",
  });
  expect(outcome).toBe("OK");
  // Neither she nor whom a roster has brought to a school must choose it in the directory.
  const [rostered] = db.column(
    "SELECT person_id FROM person_role WHERE scope_id = 'org.alder-creek' AND role = 'teacher'",
  );
  for (const [id, org_id] of [
    [response.teacher_obj.person_id, DEMO.school],
    [rostered, "org.alder-creek"],
  ]) {
    const dashboard = await kivora.as(id).get("/api/person/teacher/get_dashboard_info_v3");
    expect(dashboard.response.current_school).toMatchObject({ org_id });
  }
  outbox.mails.length = 0;
  await admin.post("/api/org/send_teacher_account_activation_email", SCHOOL);
  expect(outbox.to("uma@home.test")).toBeUndefined();
});

test("an address with an account leads to the question whether to move it", async () => {
  const create = async (email: string) => {
    const teacher = { ...SCHOOL, first_name: "A", last_name: "B", email };
    return admin.post("/api/org/create_org_teacher", teacher);
  };
  const { response } = await create("newteacher@kivora.test");
  expect(response).toEqual({
    teacher_obj: {
      person_id: DEMO.newTeacher,
      email: "newteacher@kivora.test",
      teaches_ids: [],
      org_teaches_orgs_ids: [],
    },
    move_existing_teacher: true,
  });
  expect((await create("student@kivora.test")).outcome).not.toBe("OK");
});

test("a class has the chosen teachers of the school, who hear of it", async () => {
  const create = (teacher_ids: string) =>
    admin.post("/api/org/create_org_class", {
      ...SCHOOL,
      class_name: "Room 21",
      grade_level: "4",
      student_sign_in_mode: "google",
      teacher_ids,
    });
  expect((await create(`${DEMO.teacher}:::${DEMO.newTeacher}`)).outcome).toBe(404);
  const { response } = await create(`${DEMO.teacher}:::${DEMO.coteacher}`);
  expect(response.class).toMatchObject({
    name: "Room 21",
    org_id: DEMO.school,
    grade_level: "4",
    student_sign_in_mode_v2: "google",
  });
  const teachers = response.class.teachers.objects.map(({ person_id }: { person_id: string }) => person_id);
  expect(teachers.sort()).toEqual([DEMO.coteacher, DEMO.teacher]);
  expect(outbox.to("coteacher@kivora.test")!.subject).toContain("Room 21");
  expect(outbox.to("coteacher@kivora.test")!.text).not.toContain("activate");

  const awaited = { ...SCHOOL, first_name: "Ivo", last_name: "Lang", email: "ivo@kivora.test" };
  const { teacher_obj } = (await admin.post("/api/org/create_org_teacher", awaited)).response;
  await create(teacher_obj.person_id);
  expect(outbox.to(awaited.email)!.text).toContain("activate your account first");
});

test("a class of a school never stays without a teacher: the administrator takes over", async () => {
  const room3 = { class_id: DEMO.room3 };
  const remove = (who: typeof admin, teacher_id: string) =>
    who.post("/api/class/remove_teacher", { ...room3, teacher_id });
  const { response } = await remove(kivora.as(DEMO.coteacher), DEMO.coteacher);
  expect(response).toMatchObject({
    class: { ...room3, teachers: { objects: [{ person_id: DEMO.schoolAdmin }] } },
    teacher: { person_id: DEMO.coteacher },
  });
  expect(response.teacher.teaches_ids).not.toContain(DEMO.room3);
  expect((await remove(admin, DEMO.schoolAdmin)).outcome).toBe(409);
  const back = { ...SCHOOL, ...room3, teacher_id: DEMO.coteacher };
  const added = await admin.post("/api/org/add_teacher_to_class", back);
  expect(added.response.teacher.teaches_ids).toContain(DEMO.room3);
});

test("only those who are in no class any more are archived, once somebody says so", async () => {
  const archive = async (count_only: string | undefined) =>
    (await admin.post("/api/org/bulk_archive_students", { ...SCHOOL, count_only })).response.num_students;
  const active = async () => {
    const params = { ...SCHOOL, search_term: "ottilie", hide_archived_students: "1" };
    return (await admin.get<SchoolStudentPage>("/api/org/student_list_v2", params)).response.student_count;
  };
  db.put("outside_id", { provider: "clever", outside_id: "r-1", owner_id: "person.rafael" });
  expect([await archive("true"), await archive(undefined), await active()]).toEqual([1, 1, 1]);
  expect([await archive("false"), await archive("true"), await active()]).toEqual([1, 0, 0]);
});

test("two students become one, with all that each had, and the way in that was chosen", async () => {
  db.run("UPDATE person SET org_person_id = 'W-1' WHERE person_id = 'person.felix'");
  const merge = (who: typeof admin, params: object) =>
    who.post("/api/person/student/merge_students", {
      student_id_1: "person.felix",
      student_id_2: DEMO.student,
      display_name: "Felix M.",
      first_name: "Felix",
      last_name: "",
      email: "somebody@else.test",
      ...params,
    });
  expect((await merge(kivora.as(DEMO.coteacher), {})).outcome).toBe(403);
  expect((await merge(admin, HARBOUR)).outcome).toBe(403);
  expect((await merge(admin, { student_id_2: DEMO.teacher })).outcome).toBe(403);
  expect((await merge(admin, SCHOOL)).outcome).toBe("OK");

  const info = async (person_id: string) =>
    (await admin.get("/api/person/student/info_v2", { ...SCHOOL, person_id })).response.student;
  const student = await info("person.felix");
  expect(student).toMatchObject({
    display_name: "Felix M.",
    email: "student@kivora.test",
    org_person_id: "W-1",
    parents: { objects: [{ person_id: DEMO.family }] },
  });
  expect(student.attends_ids).toEqual([DEMO.room12, DEMO.readingClub]);
  // Links to the account that is gone lead on.
  expect((await info(DEMO.student)).person_id).toBe("person.felix");
  const feed = await admin.get("/api/org/student_feed", { ...SCHOOL, student_id: DEMO.student, limit: 8 });
  expect(feed.response.items.objects.length).toBeGreaterThan(0);
  const signIn = { email: "student@kivora.test", password: "learning-journal" };
  expect((await kivora.visitor.post("/api/auth/login", signIn)).response.person?.person_id).toBe(
    "person.felix",
  );
});

test("a student in no class has a journal at the school, for its administrators alone", async () => {
  const outcomes = [admin, kivora.as(DEMO.teacher)].map(async (caller) => {
    const params = { ...SCHOOL, student_id: "person.signe", limit: 8 };
    return (await caller.get("/api/org/student_feed", params)).outcome;
  });
  expect(await Promise.all(outcomes)).toEqual(["OK", 403]);
});

test("a new student of the class comes with the school's id, and an account where one is given", async () => {
  const add = (params: object) =>
    admin.post("/api/class/add_student_v2", { class_id: DEMO.readingClub, ...params });
  const fern = { student_name: "Fern Okoye", student_org_id: "W-77", student_email: "fern@home.test" };
  expect((await add({ ...fern, student_password: "short" })).outcome).toBe(400);
  const { response } = await add(fern);
  expect(response).toMatchObject({
    display_name: "Fern Okoye",
    org_person_id: "W-77",
    email: "fern@home.test",
  });
  expect((await add({ student_name: "Somebody", student_org_id: "W-77" })).outcome).toBe(1004);
  const other = { student_id: response.person_id, student_email: "other@home.test" };
  expect((await add(other)).outcome).toBe(409);
  const hana = {
    student_id: "person.hana",
    student_email: "hana@home.test",
    student_password: "long enough",
  };
  expect((await add(hana)).response.email).toBe("hana@home.test");
});

test("every student whom a new class of a large school can take is listed, once", async () => {
  // Archived in summer, when they were at another school already.
  const moved = { person_id: "person.moved", display_name: "Anna" };
  db.put("person", { ...moved, create_date: 0 });
  db.put("org_student", { ...moved, ...SCHOOL, archive_date: 1 });
  db.put("org_student", { ...moved, ...HARBOUR });
  db.transaction(() => {
    for (let count = 0; count < 4100; count++) {
      const student = { person_id: `person.many-${count}`, display_name: count % 2 ? "anna" : "Anna" };
      db.put("person", { ...student, create_date: 0 });
      db.put("org_student", { ...student, ...SCHOOL });
    }
  });
  const { response } = await admin.get("/api/org/all_students", SCHOOL);
  const ids = response.students.map(({ person_id }: { person_id: string }) => person_id);
  expect(new Set(ids).size).toBe(ids.length);
  expect(ids).toHaveLength(db.count("SELECT count(*) FROM org_student WHERE org_id = @org_id", SCHOOL) - 1);
});

test("whoever still lists people whom a colleague has merged or removed is told so, and not sent away", async () => {
  const student_ids = ["person.twin-1", "person.twin-2"];
  for (const person_id of student_ids) {
    db.put("person", { person_id, display_name: "Twin", create_date: 0 });
    db.put("class_member", { class_id: DEMO.room12, person_id, role: "student", join_date: 0 });
  }
  const [student_id_1, student_id] = student_ids as [string, string];
  const both = { ...SCHOOL, student_id_1, student_id_2: student_id };
  expect((await admin.post("/api/person/student/merge_students", both)).outcome).toBe("OK");
  const teacher = { ...SCHOOL, teacher_id: DEMO.newTeacher };
  const requests: [path: string, params: object, outcome: unknown][] = [
    ["archive_student", { ...SCHOOL, student_id }, 409],
    ["bulk_update_student_ids", { ...SCHOOL, student_id_data: { [student_id]: "T-2" } }, 409],
    ["update_teacher_settings", { ...teacher, first_name: "Sofia" }, 404],
    ["remove_teacher_from_school_and_classes", teacher, 404],
  ];
  for (const [path, params, outcome] of requests) {
    expect([path, (await admin.post(`/api/org/${path}`, params as typeof SCHOOL)).outcome]).toEqual([
      path,
      outcome,
    ]);
  }
});
