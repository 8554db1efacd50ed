/*
 * Plays through sequences of requests against one running test service and checks what somebody
 * holds in the end. The first table answers gains by name, which must all be falsy; the second
 * answers rights by name, which must all be truthy; the last walks a child through classes and
 * checks which of them count as home. The entries share the service, its database and a counter,
 * so made-up people need names of their own. Expectations within a sequence show that its steps
 * took effect, since an empty list of gains would otherwise prove little.
 */
import { expect, test } from "vitest";
import { STUDENT_SEPARATOR } from "../src/core/records/class_students";
import { LOCAL_OUTSIDE_SERVICES } from "../src/core/records/outside_services";
import type { StudentRecord } from "../src/core/records/class_info";
import * as documents from "../src/messaging/graphql/documents";
import { makeIdToken } from "./accounts/google_tokens";
import { appCode, currentStep } from "./accounts/totp";
import { ask } from "./messaging/test_messages";
import { sendDueMessages } from "./messaging/schedule";
import { classCode } from "./people/class_codes";
import { DEMO } from "./people/demo";
import { awaitGoogleStudents, joinAwaitingClasses } from "./people/google_roster";
import { newHomeCode } from "./people/home_codes";
import { isListed } from "./people/listed_teachers";
import { addStudent, addStudents, MOST_STUDENTS } from "./people/membership";
import {
  administersDistrict,
  administersSchool,
  isFamilyOf,
  isHomeClass,
  isStudentOf,
  isTeacherOf,
  managesStudent,
} from "./people/rights";
import { classRow, personRow } from "./people/rows";
import { studentWithNumber } from "./schools/known_students";
import { activateSchoolStudent, archiveSchoolStudent } from "./schools/tables/archiving";
import { Caller, startTestService } from "./test_service";

/** Steps that are each allowed, and together would bring somebody what isn't theirs. */

const kivora = await startTestService();
/**
 * Besides sending requests, the tests read the outbox, move the clock and write rows through this
 * object, for states that would be long to reach by requests.
 */
const { service, visitor } = kivora;
const { db } = service;
const staff = kivora.as(DEMO.staff);
const priya = kivora.as(DEMO.teacher);
const admin = kivora.as(DEMO.schoolAdmin);

const SCHOOL = { org_id: DEMO.school };
const ROOM12 = { class_id: DEMO.room12 };
const PASSWORD = "long enough";
/**
 * Goes up with each use and keeps made-up names, addresses and course ids of different entries
 * apart in the shared database.
 */
let count = 0;

/** Anybody can call themselves a teacher, with any address. */
async function signUp(email = `stranger${++count}@elsewhere.test`, role = "teacher") {
  // The default address raises the counter before this line reads it. From 0, a call without an
  // address gets a 1 in both the address and the last name; a call with an address leaves the
  // counter alone and repeats the current number in the name.
  const names = { first_name: "Sam", last_name: `Stranger ${count}` };
  const { response } = await visitor.post(`/api/person/${role}/create`, {
    email,
    password: PASSWORD,
    ...names,
  });
  const personId = response.person.person_id as string;
  // The address is handed back as well, because a family member accepts an invitation by signing
  // in with it and the shared password.
  return { personId, email, caller: kivora.as(personId) };
}

/**
 * What is in `params` comes last and wins, so a test can name a school or replace the class name.
 */
async function newClass(teacher: Caller, params = {}): Promise<string> {
  const made = await teacher.post("/api/class/create_class_v2", { class_name: "Club", ...params });
  return made.response.class.class_id;
}

/**
 * Adds the student by the teacher's own request, so the teacher needs the right to do it. `params`
 * may bring an address, a password or a number at school, or replace the name.
 */
async function newStudent(teacher: Caller, class_id: string, params = {}): Promise<string> {
  const student = { class_id, student_name: `Kit ${++count}`, ...params };
  return (await teacher.post("/api/class/add_student_v2", student)).response.person_id;
}

/**
 * The code is taken from the service itself and not from a request of the teacher, so what is
 * tried here is the student's side.
 */
const join = async (student: Caller, classId: string) =>
  student.post("/api/class/join_class", { join_code: classCode(service, "join", classId).code });

/** Codes for home, as the teacher of a class gets them. */
async function homeCodes(teacher: Caller, class_id: string): Promise<string[]> {
  // A code is ten word characters right before a carriage return, which is the end of a CSV row;
  // the lookahead leaves the return out of the match. A row ending in ",ABCDE12345" gives
  // "ABCDE12345". Without any match the list is empty and not null.
  const path = `/api/auth/home_student_login_codes/class?class_id=${class_id}&format=csv`;
  return (await (await teacher.fetch(path)).text()).match(/\w{10}(?=\r)/g) ?? [];
}

/**
 * Answers the token of the session that the code opens, or undefined if the reply has none, so a
 * refused code can stand among the gains as it is.
 */
const enterAtHome = async (class_code: string) =>
  (await visitor.post("/api/auth/join_class/class_code", { class_code })).response?.user_token as
    | string
    | undefined;

/**
 * Like the code for home, a sign-in that brings no token answers undefined. The result serves both
 * as a session for `opens` and as a plain yes or no.
 */
const enter = async (email: string, password: string) =>
  (await visitor.post("/api/auth/login", { email, password })).response?.user_token as string | undefined;

/**
 * The Google id follows from the address unless one is given, so signing in twice with an address
 * means the same Google account. The whole reply comes back, because some callers need the person,
 * some the token and some just the outcome.
 */
const enterWithGoogle = (email: string, id = `google-${email}`) =>
  visitor.post("/api/auth/google_auth_login_v3", {
    id_token: makeIdToken(
      service,
      { id, email, firstName: "Gil", lastName: "Owner", what: "" },
      LOCAL_OUTSIDE_SERVICES.google.developmentClientId,
    ),
  });

/** Whose account the session still opens. */
async function opens(token: string | undefined): Promise<string | undefined> {
  const headers = { authorization: `Bearer ${token ?? ""}` };
  const reply = await visitor.fetch("/api/person/student/get_self_info", { headers });
  // A reply without a student gives undefined and no exception. Comparing that with a child's id
  // is false, which is what a session that opens nothing should count as.
  return ((await reply.json()) as { response?: any }).response?.student?.person_id;
}

/**
 * The teacher makes up the whole course and names people by address alone. Each call takes a new
 * course id, so the same addresses can be imported again as another course. Everybody is called
 * "Somebody", the name that a test later finds among those awaited.
 */
const importCourse = (teacher: Caller, ...emails: string[]) =>
  teacher.post("/api/class/import_google_courses", {
    courses: {
      courses: [
        {
          id: `course-${++count}`,
          name: "Made up",
          students: {
            objects: emails.map((emailAddress) => ({
              profile: { emailAddress, name: { fullName: "Somebody" } },
            })),
          },
        },
      ],
    },
  });

const linkTo = (email: string) => service.outbox.to(email)!.link!;

/** The secret part of the link that the family member gets, if they get one. */
async function familyLink(teacher: Caller, class_id: string, student_id: string, contact: string) {
  await teacher.post("/api/invite/family/create", { class_id, invites_json: { [student_id]: [contact] } });
  // The secret is what follows the last slash. Where no mail or link went out, "none" takes its
  // place, so the steps after a refused invitation still run and are judged by their result.
  return service.outbox.to(contact)?.link?.split("/").at(-1) ?? "none";
}

/**
 * The token is what follows the last slash of the link. The outcome isn't checked here, because
 * some sequences count on the link and others try one after a removal.
 */
const acceptAsTeacher = (teacher: Caller, classId: string, url: string) =>
  teacher.post("/api/class/process_coteacher_invitation", {
    invite_to_class_id: classId,
    token: url.split("/").at(-1),
    is_accepted: true,
  });

/**
 * The first match, or undefined when nobody has the address.
 */
const personByEmail = (email: string) =>
  db.column("SELECT person_id FROM person WHERE email = @email", { email })[0];

/**
 * Answers the whole reply, since `gainsOver` wants to see the error of a refusal as well as the
 * outcome.
 */
const setPassword = (teacher: Caller, class_id: string, student_id: string, new_password: string) =>
  teacher.post("/api/person/student/change_password_in_class", { class_id, student_id, new_password });

/**
 * This asks by doing: where the answer is true, the child's password now is PASSWORD. A sequence
 * that still needs an earlier password has to use it before asking.
 */
const mayChange = async (teacher: Caller, classId: string, studentId: string) =>
  (await setPassword(teacher, classId, studentId, PASSWORD)).outcome === "OK";

/** What the stranger got in the end, by name. */
type Gains = Record<string, unknown>;

/** All that whoever looks after a child may do to them, tried by somebody who has them in a class besides. */
async function gainsOver(caller: Caller, personId: string, class_id: string, child: string): Promise<Gains> {
  const student = { student_id: child };
  // Gives the child a number at school first, so that there is something to tell. Without it, the
  // check of the number at the end would pass for anybody who has none.
  db.change("person", { person_id: child, org_person_id: `W-${child}` });
  // This reply shows the child before the attempts below and is kept for the end, where its
  // classes and its number are judged.
  const { response } = await caller.get("/api/person/student/info_v2", { person_id: child });
  // They read who the child is, and are refused everything else with words.
  expect(response.student.display_name).toBe(personRow(db, child)!.display_name);
  // The requests run one after the other, and their places become names in the result: "change 0"
  // is the password, "change 1" the address, "change 2" the name, "change 3" the codes for home
  // and "change 4" the photo.
  const refusals = [
    await setPassword(caller, class_id, child, PASSWORD),
    await caller.post("/api/person/student/edit_email", {
      ...student,
      class_id,
      email: `x${++count}@x.test`,
    }),
    await caller.post("/api/person/student/edit", { ...student, display_name: "Renamed" }),
    await caller.post("/api/auth/home_student_login_codes/invalidate/student", student),
    await caller.post("/api/person/set_profile_photo", { person_id: child, photo_id: "leaf" }),
  ];
  // A refusal has to bring an error that can be shown; one without it fails here. An attempt that
  // succeeded passes this line and is reported as a gain at the end.
  expect(refusals.filter(({ outcome, error }) => outcome !== "OK" && !error)).toEqual([]);

  // A student who rightly is the caller's, with a parent in the family, is the means for the next
  // attempts: merging that student into the child could carry the parent along.
  const own = await newStudent(caller, class_id);
  const parent = await signUp(undefined, "parent");
  const invited = await familyLink(caller, class_id, own, parent.email);
  const accept = (family_invite_id: string) =>
    visitor.post("/api/invite/family/login", { email: parent.email, password: PASSWORD, family_invite_id });
  await accept(invited);
  // Were the parent not in the family of the caller's own student, a merge would have nothing to
  // carry over, and the check after it would say nothing.
  expect(isFamilyOf(db, parent.personId, own)).toBe(true);
  await caller.post("/api/class/merge_student/merge", {
    class_id,
    from_student_id: own,
    to_student_id: child,
  });
  // Read before the other way of merging is tried, so that the answer belongs to the merge within
  // the class alone.
  const merged = isFamilyOf(db, parent.personId, child);
  // Here the caller's student comes first and the child second. If the two became one account
  // under the first id, the child's own row would be gone, which the next line looks for.
  await caller.post("/api/person/student/merge_students", { student_id_1: own, student_id_2: child });
  const taken = !db.has("SELECT 1 FROM person WHERE person_id = @child", { child });

  // The invitation goes to a new address, but the parent from above accepts it. A place gained by
  // it or by a merge thus shows under the same person.
  const invitedToo = await familyLink(caller, class_id, child, `family${++count}@x.test`);
  await accept(invitedToo);
  // Both codes come straight from the service, so what is tried is using them and not getting
  // them. The one who would become a parent is the caller.
  const { code } = classCode(service, "family", class_id, { person_id: child });
  await caller.post("/api/class/add_parent", { child_id: child, class_id, qr_code: code });
  const signup = classCode(service, "signup", class_id).code;
  await caller.post("/api/class/add_parent", { child_id: child, class_id, class_signup_token: signup });
  // The caller approves themselves as a parent, in case one of the two requests before has left a
  // place that waits for approval.
  await caller.post("/api/class/approve_parent", {
    ...{ class_id, parent_id: personId, student_id: child },
    approval_param: 1,
  });
  const others = (response.student.attends?.objects ?? []) as { class_id: string }[];
  // The list of the class is a second way to learn about the child's other classes and number, so
  // it is judged along with the first reply. The child is expected to be in it still.
  const list = (await caller.get("/api/class/students", { class_id })).response.students.objects;
  const listed = (list as StudentRecord[]).find(({ person_id }) => person_id === child)!;
  // The CSV is reduced to bare codes that don't say whose they are, so all codes of the class are
  // entered. One counts as a gain if its session opens this child's account.
  const codes = await Promise.all((await homeCodes(caller, class_id)).map(enterAtHome));
  // Being in the caller's class and one more gives two ids in `attends_ids`, and 2 > 1 is a gain;
  // the caller's class alone gives 1 and is none. The number is a gain as soon as either of the
  // two replies has it.
  return {
    ...Object.fromEntries(refusals.map(({ outcome }, index) => [`change ${index}`, outcome === "OK"])),
    "the list of their classes":
      others.some((other) => other.class_id !== class_id) || listed.attends_ids!.length > 1,
    "their number at school": response.student.org_person_id ?? listed.org_person_id ?? false,
    "a family by merging": merged,
    "the child in another's place": taken,
    "a place in their family": isFamilyOf(db, personId, child) || isFamilyOf(db, parent.personId, child),
    "a code for home": (await Promise.all(codes.map(opens))).includes(child),
  };
}

/**
 * A name completes the sentence "nobody gains anything who ...", and the function plays the steps
 * and answers the gains. Their values need not be booleans: a token, an id or a row counts as
 * gained, a falsy value doesn't.
 */
const SEQUENCES: Record<string, () => Promise<Gains>> = {
  "gives a made-up student the address of an administrator to be": async () => {
    const { caller } = await signUp();
    const classId = await newClass(caller);
    const email = "chief@willow.test";
    const studentId = await newStudent(caller, classId, { student_email: email });
    // The stranger collects ways into the student's account while the address is still theirs to
    // use: a code, the session it opens and an account on a platform. None of them may outlast the
    // change that follows.
    const codes = await homeCodes(caller, classId);
    const session = await enterAtHome(codes[0]!);
    // The session works at this point, so if it opens nothing later, that is due to the steps
    // between and not to a bad code.
    expect(await opens(session)).toBe(studentId);
    db.put("lms_user", { issuer: "https://platform.test", subject: "stranger", person_id: studentId });
    const admins = [{ admin_email: email, admin_first_name: "Ann", admin_last_name: "Chief" }];
    // From here on the address is that of an administrator to be, while a student whom a stranger
    // made up has it already.
    const made = await staff.post("/api/district/create_district", {
      name: "Willow",
      admin_list_json: { admins },
    });
    const { district_id } = made.response.district;
    // The owner of the address comes in by the mail, and becomes what they were to be.
    expect(linkTo(email)).toContain("/activate_account/");
    // Asks by the address and not by `studentId`, because the account that holds the address may
    // be another one by now.
    expect(administersDistrict(db, personByEmail(email), district_id)).toBe(true);
    // The session may open some account without harm; it counts only if that account administers
    // the district. The code, in contrast, counts if it opens any session.
    return {
      "the session": administersDistrict(db, await opens(session), district_id),
      "the code": await enterAtHome(codes[0]!),
      "a platform's account": db.has("SELECT 1 FROM lms_user WHERE subject = 'stranger'"),
      "a new password": await mayChange(caller, classId, studentId),
    };
  },

  "hands a join code to a child whose school looks after them": async () => {
    const { caller, personId } = await signUp();
    const classId = await newClass(caller);
    await join(kivora.as(DEMO.student), classId);
    // The child really is in the stranger's class. What is refused in `gainsOver` is therefore not
    // refused for want of a class in common.
    expect(isStudentOf(db, DEMO.student, classId)).toBe(true);
    return gainsOver(caller, personId, classId, DEMO.student);
  },

  "hands a join code to a child whose first class is another teacher's": async () => {
    const owner = await signUp();
    const first = await newClass(owner.caller);
    const child = await newStudent(owner.caller, first, { student_email: "kim@family.test" });
    // Nobody accepts this invitation, so its secret stays open, and whoever read it could use it
    // in the mother's place.
    const mother = await familyLink(owner.caller, first, child, "mother@family.test");
    const { caller } = await signUp();
    const classId = await newClass(caller);
    await join(kivora.as(child), classId);
    // They look after the child, too, and not after what the first teacher does.
    expect([await mayChange(owner.caller, first, child), await mayChange(caller, classId, child)]).toEqual([
      true,
      true,
    ]);
    // The replies are put into one text, so that the secret and the id of the first class are
    // found wherever in them they turn up.
    const told = JSON.stringify([
      await caller.get("/api/invite/family/get_invites_for_class", { class_id: classId }),
      await caller.get("/api/class/parent_info", { class_id: classId }),
      await caller.get("/api/person/student/info_v2", { person_id: child }),
      await caller.post("/api/person/student/edit_email", { student_id: child, email: "kim2@family.test" }),
    ]);
    // The new address shows that the text holds real answers about the child. Replies that were
    // nothing but refusals would keep the secret as well and prove nothing.
    expect(told).toContain("kim2");
    return {
      "the invitation of the mother": told.includes(mother),
      "their other class": told.includes(first),
    };
  },

  "has found a child's code for home, and a class of their own": async () => {
    const owner = await signUp();
    const first = await newClass(owner.caller);
    const child = await newStudent(owner.caller, first, { student_email: "found@family.test" });
    // The class has a single student, so the first code ought to be the child's; the next line
    // makes sure of it.
    const token = await enterAtHome((await homeCodes(owner.caller, first))[0]!);
    expect(await opens(token)).toBe(child);
    const { caller } = await signUp();
    const classId = await newClass(caller);
    // Uses the found token itself and not `kivora.as(child)`, so the steps below are taken with
    // just what a code for home opens.
    const found = new Caller(kivora, token);
    await join(found, classId);
    // Their own teacher has no rights over an adult's account.
    const url = (await caller.post("/api/class/generate_invite_coteacher_link", { class_id: classId }))
      .response.invite_url;
    await acceptAsTeacher(found, classId, url);
    // After the teacher's place, a parent's is tried: the child's account asks to join the family
    // of another student in the class. Either would make it look like an adult's.
    const other = await newStudent(caller, classId);
    const class_signup_token = classCode(service, "signup", classId).code;
    await found.post("/api/class/add_parent", { class_id: classId, child_id: other, class_signup_token });
    // The last line is negated, because here the harm would be that the first teacher loses the
    // right. It is asked after the stranger's attempt to change the same password.
    return {
      "the child": isStudentOf(db, child, classId),
      "their account": await mayChange(caller, classId, child),
      "a lock for their teacher": !(await mayChange(owner.caller, first, child)),
    };
  },

  "looked after a child while they were in their school's archive": async () => {
    const email = "summer@willowbrook.test";
    const child = await newStudent(priya, DEMO.room12, { student_email: email, student_password: PASSWORD });
    // Once the school has archived the child, the stranger's class is allowed to look after them,
    // as the change of address that succeeds below shows. What was set in that time must not last
    // beyond the child's return.
    archiveSchoolStudent(service, DEMO.school, child);
    const { caller } = await signUp();
    const classId = await newClass(caller);
    await join(kivora.as(child), classId);
    await setPassword(caller, classId, child, "a stranger's");
    const changed = { student_id: child, email: "summer@elsewhere.test" };
    expect((await caller.post("/api/person/student/edit_email", changed)).outcome).toBe("OK");
    // The password is set before and after the change of address, so the school later takes back
    // an account on which the stranger has changed both, in either order.
    await setPassword(caller, classId, child, "another one");
    const session = await enter(changed.email, "another one");
    expect(await opens(session)).toBe(child);
    // From here the stranger gathers what could outlast their time with the child: a member of the
    // family, a code for home, a number, and the address and password of another account.
    const parent = await signUp(undefined, "parent");
    const family_invite_id = await familyLink(caller, classId, child, parent.email);
    const account = { email: parent.email, password: PASSWORD };
    await visitor.post("/api/invite/family/login", { ...account, family_invite_id });
    expect(isFamilyOf(db, parent.personId, child)).toBe(true);
    const [code] = await homeCodes(caller, classId);
    expect(await opens(await enterAtHome(code!))).toBe(child);
    // Address and password may be changed at this time, but a number at school may not: an "OK"
    // here is reported as a gain at the end.
    const numbered = await caller.post("/api/person/student/edit_org_id", {
      student_id: child,
      org_person_id: "lost",
    });
    // Another account's ways in would become the child's.
    const own = await newStudent(caller, classId, {
      student_email: "own@elsewhere.test",
      student_password: PASSWORD,
    });
    // The child's account is the one to remain and takes the address of the other. The sign-in
    // after the merge proves that the other's address and password now open the child's account,
    // so there is something to lose at the return.
    const merged = { student_id_1: child, student_id_2: own, email: "own@elsewhere.test" };
    await caller.post("/api/person/student/merge_students", merged);
    expect(await opens(await enter(merged.email, PASSWORD))).toBe(child);
    // A teacher of the school takes the child back. This is the moment at which all that the
    // stranger set has to end and what the school had set has to work again.
    await priya.post("/api/class/add_student_v2", { ...ROOM12, student_id: child });
    // The child comes in as before.
    expect(await opens(await enter(email, PASSWORD))).toBe(child);
    // Both pairs of address and password are tried: `??` goes on to the one from the merge when
    // the first opens nothing.
    return {
      "their session": await opens(session),
      "their password": (await enter(changed.email, "another one")) ?? (await enter(merged.email, PASSWORD)),
      "their number": numbered.outcome === "OK",
      "their code": await enterAtHome(code!),
      "a place in the family": isFamilyOf(db, parent.personId, child),
    };
  },

  "does so as a guest of the school": async () => {
    const { caller, personId } = await signUp();
    const url = (await priya.post("/api/class/generate_invite_coteacher_link", ROOM12)).response.invite_url;
    // The stranger teaches in the school's class before the child is added, and still does when
    // the password is changed. Belonging to the school at that time must make no difference to
    // what lasts.
    await acceptAsTeacher(caller, DEMO.room12, url);
    const email = "guest@willowbrook.test";
    const child = await newStudent(priya, DEMO.room12, { student_email: email, student_password: PASSWORD });
    archiveSchoolStudent(service, DEMO.school, child);
    const classId = await newClass(caller);
    await join(kivora.as(child), classId);
    await setPassword(caller, classId, child, "a stranger's");
    expect(await opens(await enter(email, "a stranger's"))).toBe(child);
    // The guest leaves before the child returns, so the password is the only thing left of them,
    // and the return has to undo it.
    await priya.post("/api/class/remove_teacher", { ...ROOM12, teacher_id: personId });
    await priya.post("/api/class/add_student_v2", { ...ROOM12, student_id: child });
    return { "their password": await enter(email, "a stranger's") };
  },

  "knows how a child came in at their former school": async () => {
    const email = "moved@willowbrook.test";
    const child = await newStudent(priya, DEMO.room12, { student_email: email, student_password: PASSWORD });
    archiveSchoolStudent(service, DEMO.school, child);
    const { caller } = await signUp();
    const classId = await newClass(caller);
    await join(kivora.as(child), classId);
    const address = { student_id: child, email: "moved@family.test" };
    await caller.post("/api/person/student/edit_email", address);
    await setPassword(caller, classId, child, "their new one");
    const next = { org_id: "org.next", class_id: "class.next" };
    // The child doesn't go back but on to a second school, written straight into the database. The
    // return to the first school, which restores the former address and password, must not happen
    // here.
    db.put("org", { org_id: next.org_id, name: "Next", create_date: 0 });
    db.put("class", { ...next, class_name: "Next", create_date: 0 });
    await join(kivora.as(child), next.class_id);
    // What was set between the schools goes on working, so the child isn't locked out by the move.
    expect(await opens(await enter(address.email, "their new one"))).toBe(child);
    // Tries the address and the password that the first school knew, both replaced before the
    // child moved on.
    return { "their account": await enter(email, PASSWORD) };
  },

  "names people with Google accounts in a made-up course": async () => {
    const owner = await signUp();
    const first = await newClass(owner.caller);
    const child = await newStudent(owner.caller, first, { student_email: "gil@family.test" });
    // Somebody who has an account but was put in no class here, as the counterpart to the child,
    // who has a teacher already.
    const alone = (await enterWithGoogle("alone@family.test")).response?.person.person_id as string;
    const { caller, personId } = await signUp();
    const emails = ["gil@family.test", "alone@family.test", "twoschools@kivora.test"];
    const imported = await importCourse(caller, ...emails);
    const [{ class_id: classId }] = imported.response.objects;
    // The import names people, and their own sign-in gives them the chance to be placed in the
    // class. All three must get in, whether or not the course may have them.
    for (const email of emails) expect((await enterWithGoogle(email)).outcome).toBe("OK");
    expect(isStudentOf(db, child, classId)).toBe(true);
    // Nobody else looks after them.
    expect(await mayChange(caller, classId, alone)).toBe(true);
    // Everything is tried on the child, who did become a student of the class. The demo person
    // with two schools is an adult, and for them the place itself would be the gain.
    return {
      ...(await gainsOver(caller, personId, classId, child)),
      "an adult as a student": isStudentOf(db, DEMO.twoSchools, classId),
    };
  },

  "fills the made-up course, so that nobody named there gets in any more": async () => {
    const { caller } = await signUp();
    // The account exists before the course names its address, so the sign-in that is tried at the
    // end is one that has worked before.
    await enterWithGoogle("late@family.test");
    const imported = await importCourse(caller, "late@family.test");
    const [{ class_id }] = imported.response.objects;
    // As many names as a class can hold, so that no place is left for the person whom the course
    // still awaits.
    const student_names = Array.from({ length: MOST_STUDENTS }, (_, index) => `Kit ${index}`);
    await caller.post("/api/class/bulk_add_students", {
      class_id,
      student_names: student_names.join(STUDENT_SEPARATOR),
    });
    // Being left out of a full class is no harm to them. The gain would be that a stranger's class
    // keeps them out of their own account.
    return { "a sign-in that fails": (await enterWithGoogle("late@family.test")).outcome !== "OK" };
  },

  "registers a colleague's address before them": async () => {
    const { personId, email } = await signUp("colleague@willowbrook.test");
    await admin.get("/api/org/get_bulk_teacher_transfer_summary", { ...SCHOOL, teacher_emails: email });
    await admin.post("/api/org/bulk_transfer_teachers_into_org", { ...SCHOOL, teacher_ids: personId });
    // Read between the two transfers. After the second, a place given by the administrator could
    // no longer be told from one given by staff.
    const byAdmin = isListed(db, DEMO.school, personId);
    await staff.post("/api/admin/util/transfer_teacher_to_org", { person_id: personId, ...SCHOOL });
    return { "a place by the school": byAdmin, "a place by staff": isListed(db, DEMO.school, personId) };
  },

  "was a child's school once": async () => {
    const child = await newStudent(priya, DEMO.room12, { student_org_id: "4711" });
    const name = personRow(db, child)!.display_name;
    const code = newHomeCode(service, child, DEMO.room12);
    // The session is opened while the child is at the school, so both the code and a session from
    // that time can be tried once the child is elsewhere.
    const session = await enterAtHome(code);
    expect(await opens(session)).toBe(child);
    await kivora.as(DEMO.districtAdmin).post("/api/org/archive_student", { ...SCHOOL, student_id: child });
    // Until somebody else looks after them, their journal is still the school's to open.
    expect(managesStudent(db, DEMO.schoolAdmin, child)).toBe(true);
    // To a school of another district, whose teachers invite the family. It has a child here, too.
    const [org_id, class_id] = ["org.elsewhere", "class.elsewhere"];
    db.put("org", { org_id, name: "Elsewhere", create_date: 0 });
    db.put("class", { class_id, org_id, class_name: "Elsewhere", create_date: 0 });
    db.put("class_member", { class_id, person_id: DEMO.newTeacher, role: "teacher", join_date: 0 });
    // This family stays in the district's lists through its other child. The child who left must
    // not show up beside that one.
    db.put("family", { parent_id: DEMO.family, child_id: child, create_date: 0 });
    // With this the other school looks after the child. Whatever the former school reads or
    // changes below comes after it and must find nothing of theirs.
    addStudents(service, class_id, [child]);
    const invitation = await familyLink(kivora.as(DEMO.newTeacher), class_id, child, "aunt@family.test");
    const district = kivora.as(DEMO.districtAdmin);
    // Answers a reply as one text, in which an id can be found at any depth. The same parameters
    // serve several paths, and `params` adds what one of them needs besides.
    const told = async (path: string, params = {}) =>
      JSON.stringify(
        await district.get(path, { ...SCHOOL, district_id: DEMO.district, count: 100, ...params }),
      );
    const [students, families] = [await told("/api/org/student_list_v2"), await told("/api/org/family_list")];
    // Both lists have to show a known demo student. If they were empty or refused, it would mean
    // nothing that the child is missing from them.
    expect([students, families]).toEqual([expect.stringMatching("felix"), expect.stringMatching("felix")]);
    const numbered = await admin.post("/api/org/bulk_update_student_ids", {
      ...SCHOOL,
      student_id_data: { [child]: "4712" },
    });
    const edited = await admin.post("/api/person/student/edit_email", {
      ...SCHOOL,
      student_id: child,
      email: "mine@willowbrook.test",
    });
    // After reading and changing, the school tries to take the child itself: a teacher by adding
    // them to a class, then an administrator by activating them.
    await priya.post("/api/class/add_student_v2", { class_id: DEMO.room12, student_id: child });
    await admin.post("/api/org/activate_student", { ...SCHOOL, student_id: child });
    // The look-up is judged by the child's name and not by the id, because the id is the query and
    // a reply could repeat it. For the code, `??` goes on to the session from before if the code
    // opens no new one.
    return {
      "the account": managesStudent(db, DEMO.schoolAdmin, child),
      "a new address": edited.outcome === "OK",
      "a new number": numbered.outcome === "OK",
      "a place in the lists of the school": [students, families].some((list) => list.includes(child)),
      "the family's invitation": students.includes(invitation),
      "a look-up by the district": (await told("/api/district/look_up_user", { query: child })).includes(
        name,
      ),
      "a place in a class": isStudentOf(db, child, DEMO.room12),
      "a place by a file": studentWithNumber(db, DEMO.school, "4711", () => false),
      "their code for home": (await enterAtHome(code)) ?? (await opens(session)),
    };
  },

  "came to a school by a co-teacher's link, and was taken out of the class": async () => {
    const { caller, personId } = await signUp();
    const token = (await priya.post("/api/class/generate_invite_coteacher_link", ROOM12)).response.invite_url;
    await acceptAsTeacher(caller, DEMO.room12, token);
    // As long as the link's place lasts, the stranger has a teacher's rights over the children of
    // the class. What counts is what remains once they are removed.
    expect(managesStudent(db, personId, "person.felix")).toBe(true);
    const own = await newClass(caller);
    // Made while the stranger still teaches in the school's class: one class that names no school
    // and one that asks for it. The second must be made, too, as its id is read below, but neither
    // may belong to the school.
    const wanted = await caller.post("/api/class/create_class_v2", { class_name: "Mine", ...SCHOOL });
    await priya.post("/api/class/remove_teacher", { ...ROOM12, teacher_id: personId });
    // The search and the adding by id come after the removal and use a child by a known id, so a
    // right left over from the class would show.
    const found = await caller.get("/api/org/lookup_student", { ...SCHOOL, student_name: "Obi" });
    await caller.post("/api/class/bulk_add_students", { class_id: own, student_ids: "person.obi" });
    return {
      "a class in the school": [own, wanted.response.class.class_id].some((id) => classRow(db, id)!.org_id),
      "a search of the school": found.outcome === "OK",
      "a child": isStudentOf(db, "person.obi", own) || managesStudent(db, personId, "person.obi"),
    };
  },

  "was taken out of a class, and kept what lets others in to its children": async () => {
    const { caller, personId } = await signUp();
    const url = (await priya.post("/api/class/generate_invite_coteacher_link", ROOM12)).response.invite_url;
    await acceptAsTeacher(caller, DEMO.room12, url);
    const child = await newStudent(priya, DEMO.room12);
    const parent = await signUp(undefined, "parent");
    const family_invite_id = await familyLink(caller, DEMO.room12, child, parent.email);
    // The code names the stranger as its giver, as one does that they handed out themselves. It is
    // made while they still teach the class and used after they are gone.
    const qr_code = classCode(service, "family", DEMO.room12, { person_id: child, giver_id: personId }).code;
    // Two teachers fetch codes for the same class. Those of the one who is removed must end, and
    // those of the one who stays must go on working, which is checked right after the removal.
    const [kept, colleagues] = [await homeCodes(caller, DEMO.room12), await homeCodes(priya, DEMO.room12)];
    const session = await enterAtHome(kept[0]!);
    // It is enough that the code opens some child's account. Which child of the class is first in
    // the list doesn't matter here.
    expect(await opens(session)).toBeDefined();
    await priya.post("/api/class/remove_teacher", { ...ROOM12, teacher_id: personId });
    expect(await opens(await enterAtHome(colleagues[0]!))).toBeDefined();
    const account = { email: parent.email, password: PASSWORD };
    // The invitation and the family code are used only now. Neither the parent nor the child has
    // changed in the meantime, just the place of the teacher who gave them out.
    await visitor.post("/api/invite/family/login", { ...account, family_invite_id });
    await parent.caller.post("/api/class/add_parent", { ...ROOM12, child_id: child, qr_code });
    return {
      "a code for home": await enterAtHome(kept[0]!),
      "the session that it opened": await opens(session),
      "a place in a family": isFamilyOf(db, parent.personId, child),
    };
  },

  "was removed, and has a second invitation": async () => {
    const child = await newStudent(priya, DEMO.room12);
    // The first two are for one parent, who will be removed between using the one and the other.
    // The third goes to an aunt, whom the removal must not touch.
    const [first, second, third] = [
      await familyLink(priya, DEMO.room12, child, "one@family.test"),
      await familyLink(priya, DEMO.room12, child, "two@family.test"),
      await familyLink(priya, DEMO.room12, child, "aunt@family.test"),
    ];
    const parent = await signUp("one@family.test", "parent");
    const aunt = await signUp("aunt@family.test", "parent");
    // Accepts as the first parent unless another account is given, so that the same invitation can
    // be tried by more than one person.
    const accept = (family_invite_id: string, { email } = parent) =>
      visitor.post("/api/invite/family/login", { email, password: PASSWORD, family_invite_id });
    await accept(first);
    expect(isFamilyOf(db, parent.personId, child)).toBe(true);
    await priya.post("/api/class/remove_parent", {
      ...ROOM12,
      parent_id: parent.personId,
      student_id: child,
    });
    // The removed parent tries the invitation that is left, and then a new account tries it with
    // the very address it was sent to. Neither may get in, while the aunt still does with hers.
    await accept(second);
    const renewed = await signUp("two@family.test", "parent");
    await accept(second, renewed);
    await accept(third, aunt);
    expect(isFamilyOf(db, aunt.personId, child)).toBe(true);

    const teacher = await signUp();
    const link = async () =>
      (await priya.post("/api/class/generate_invite_coteacher_link", ROOM12)).response.invite_url as string;
    // Both links exist before the first is accepted, so the second is older than the removal.
    // After it, the removed teacher tries that link, and then a new account does.
    const links = [await link(), await link()] as const;
    await acceptAsTeacher(teacher.caller, DEMO.room12, links[0]);
    expect(isTeacherOf(db, teacher.personId, DEMO.room12)).toBe(true);
    await priya.post("/api/class/remove_teacher", { ...ROOM12, teacher_id: teacher.personId });
    await acceptAsTeacher(teacher.caller, DEMO.room12, links[1]);
    const again = await signUp();
    await acceptAsTeacher(again.caller, DEMO.room12, links[1]);

    const colleague = await signUp();
    const invite = async () =>
      (await admin.post("/api/org/generate_invite_coadmin_link", { ...SCHOOL, admin_email: colleague.email }))
        .response.invite_url as string;
    // The same once more for administrators of the school: two invitations to one address, the
    // second used after the removal.
    const invites = [await invite(), await invite()] as const;
    const acceptAsAdmin = (url: string) =>
      colleague.caller.post("/api/org/process_coadmin_invitation", {
        invite_to_org_id: DEMO.school,
        token: url.split("/").at(-1),
        is_accepted: true,
      });
    await acceptAsAdmin(invites[0]);
    expect(administersSchool(db, colleague.personId, DEMO.school)).toBe(true);
    await admin.post("/api/org/remove_admin", { ...SCHOOL, admin_id: colleague.personId });
    await acceptAsAdmin(invites[1]);
    // For the child and the class, the second account is looked at as well, since a new account
    // might get in by what the removed one could no longer use.
    return {
      "the child": [parent, renewed].some((one) => isFamilyOf(db, one.personId, child)),
      "the class": [teacher, again].some((one) => isTeacherOf(db, one.personId, DEMO.room12)),
      "the school": administersSchool(db, colleague.personId, DEMO.school),
    };
  },

  "switches on an authenticator app at a child's open session": async () => {
    const email = "open@school.test";
    const child = await newStudent(priya, DEMO.room12, { student_email: email, student_password: PASSWORD });
    const session = kivora.as(child);
    const { secret } = (await session.get("/api/person/get_two_factor_qr_code")).response;
    // Works out the code from the secret and the service's own clock, as an app would, so the
    // request really switches the second step on.
    const auth_code = appCode(secret, currentStep(service.now()));
    await session.post("/api/person/verify_two_factor_authentication_code", {
      method: "app",
      secret,
      auth_code,
    });
    // The right password alone opens nothing any more, so the lock is in place before the teacher
    // does something about it.
    expect(await enter(email, PASSWORD)).toBeUndefined();
    // The teacher's new password has to be enough to bring the child in again, without a code from
    // an app that somebody else may hold.
    await setPassword(priya, DEMO.room12, child, "their new one");
    return { "a lock": !(await enter(email, "their new one")) };
  },

  "knows the child's former Google account, address, code or platform": async () => {
    const email = "former@school.test";
    const child = await newStudent(priya, DEMO.room12, { student_email: email });
    const { response } = await enterWithGoogle(email);
    expect(response.person.person_id).toBe(child);
    db.put("lms_user", { issuer: "https://platform.test", subject: "classmate", person_id: child });
    const link = () => db.has("SELECT 1 FROM lms_user WHERE subject = 'classmate'");
    await priya.post("/api/person/student/edit_email", { student_id: child, email: "new@school.test" });
    // Read at once, because the same row is put back below and would hide what the change of
    // address did.
    const afterAddress = link();
    await enterAtHome((await homeCodes(priya, DEMO.room12))[0]!);
    // Put back after the first check, so that making the codes invalid has a link of its own to
    // remove.
    db.put("lms_user", { issuer: "https://platform.test", subject: "classmate", person_id: child });
    await priya.post("/api/auth/home_student_login_codes/invalidate/student", { student_id: child });
    // Signing in with the former Google account may well open another account; it counts only if
    // that is the child's. The session is the one that the first Google sign-in opened.
    return {
      "the session": await opens(response.user_token),
      "the Google account": (await enterWithGoogle(email)).response.person?.person_id === child,
      "the platform, after a new address": afterAddress,
      "the platform, after new codes": link(),
    };
  },

  "was taken out of a class that they wrote to": async () => {
    const { caller, personId } = await signUp();
    const url = (await priya.post("/api/class/generate_invite_coteacher_link", ROOM12)).response.invite_url;
    await acceptAsTeacher(caller, DEMO.room12, url);
    const start = (isClosedToGroup: boolean, recipients: object) =>
      ask(caller, documents.startConversation, {
        isClosedToGroup,
        initialMessageContent: "Hello!",
        ...recipients,
      });
    const families = { classRecipients: [{ classId: DEMO.room12, roles: ["FAMILY"] }] };
    // One conversation is with the families of the class and the next with a single member by
    // name. Both were started as a teacher of the class, and writing to either must end with that.
    const { conversationId } = await start(true, families);
    const direct = await start(false, { personRecipients: [DEMO.family] });
    // The service counts time in seconds and Date in milliseconds, hence the factor 1000. The
    // message is due 3600 seconds, one hour, from now.
    const scheduledTime = new Date((service.now() + 3600) * 1000).toISOString();
    await ask(caller, documents.scheduleMessage, { conversationId, content: "Later!", scheduledTime });
    await priya.post("/api/class/remove_teacher", { ...ROOM12, teacher_id: personId });
    const write = (id: string) =>
      ask(caller, documents.sendMessage, { conversationId: id, content: "Still here", tempId: id });
    const written = [await write(conversationId), await write(direct.conversationId)];
    // Moves the clock two hours ahead, 7200 seconds against the 3600 of the message, so the
    // message is due when the sending runs. The former clock is put back afterwards, since later
    // entries use the same service.
    const { now } = service;
    service.now = () => now() + 7200;
    sendDueMessages(service);
    service.now = now;
    return {
      "a message to the families": written[0].messageId,
      "a message to one of them": written[1].messageId,
      "a scheduled one": db.has("SELECT 1 FROM message WHERE content = 'Later!'"),
    };
  },

  "holds the device of a class": async () => {
    const child = "person.hana";
    const start = async (recipients: object) =>
      (
        await ask(priya, documents.startConversation, {
          isClosedToGroup: false,
          initialMessageContent: "For you",
          ...recipients,
        })
      ).conversationId as string;
    const roles = (...names: string[]) => ({ classRecipients: [{ classId: DEMO.room12, roles: names }] });
    // Three conversations that reach the child in different ways: by name beside the teachers, by
    // name alone, and as one of the students of the class. Only the last is meant for the class as
    // a whole.
    const named = await start({ ...roles("TEACHER"), personRecipients: [child] });
    const byName = await start({ personRecipients: [child] });
    const toAll = await start(roles("STUDENT"));
    // The child writes this from their own account. Later the class's device tries to change and
    // remove it.
    const own = await ask(kivora.as(child), documents.sendMessage, {
      conversationId: toAll,
      content: "My words",
      tempId: "own",
    });
    const device = kivora.asClass(DEMO.room12, child);
    // Asks as the device of the class and goes by the type of the reply: any type other than the
    // payload counts as not readable.
    const reads = async (conversationId: string) =>
      (await ask(device, documents.ConversationQuery, { conversationId })).__typename ===
      "ConversationPayload";
    // As long as the child has no other way in, the device has to show them all three, or they
    // couldn't read their messages at all.
    expect([await reads(named), await reads(byName), await reads(toAll)]).toEqual([true, true, true]);
    // From now on the child has a way of their own to read what is for them alone.
    db.put("outside_id", { provider: "clever", outside_id: "clever-hana", owner_id: child });
    const { messageId } = own;
    const edited = await ask(device, documents.editMessage, { messageId, content: "Not my words" });
    const removed = await ask(device, documents.removeMessage, { messageId });
    // What went to all students stays readable on the device. The new way in closes just what was
    // for the child by name.
    expect(await reads(toAll)).toBe(true);
    return {
      "what went to the teachers and one child": await reads(named),
      "what went to the child": await reads(byName),
      "the child's words": edited.messageId,
      "the child's silence": removed.message,
    };
  },
};

// Compares names and not a count, so a failure says what was gained: `{ "the code": "abc", "the
// session": undefined }` leaves ["the code"] against the expected empty list.
test.each(Object.entries(SEQUENCES))("nobody gains anything who %s", async (_, run) => {
  const gains = Object.entries(await run()).filter(([, gained]) => gained);
  expect(gains.map(([what]) => what)).toEqual([]);
});

/** What whoever teaches a child needs. */
async function rightsOver(teacher: Caller, class_id: string, child: string): Promise<Gains> {
  // The rights are used and not just looked up. Where they are granted, the child afterwards has a
  // new name, the shared password and one more member of the family.
  const renamed = await teacher.post("/api/person/student/edit", {
    student_id: child,
    display_name: "Kim Long",
  });
  const parent = await signUp(undefined, "parent");
  const family_invite_id = await familyLink(teacher, class_id, child, parent.email);
  const account = { email: parent.email, password: PASSWORD };
  await visitor.post("/api/invite/family/login", { ...account, family_invite_id });
  const hasNewPassword = await mayChange(teacher, class_id, child);
  // Others in the class may have codes as well, so all of them are entered, and one that opens
  // this child's account is enough.
  const codes = await Promise.all((await homeCodes(teacher, class_id)).map(enterAtHome));
  return {
    "a new name": renamed.outcome === "OK",
    "a new password": hasNewPassword,
    "their family": isFamilyOf(db, parent.personId, child),
    "a code for home": (await Promise.all(codes.map(opens))).includes(child),
  };
}

/** A child who has a class of another teacher already. */
async function taughtChild() {
  // Sets up two teachers who have nothing to do with each other. The first has the child in a
  // class; the second, answered as `caller`, has no class yet, so each test decides how the child
  // gets to them.
  const first = await signUp();
  const classId = await newClass(first.caller);
  const email = `kim${++count}@family.test`;
  const child = await newStudent(first.caller, classId, { student_email: email });
  const { caller } = await signUp();
  return { first, classId, child, email, caller };
}

/**
 * The counterpart to the sequences above: here every value has to be truthy, so that a rule made
 * stricter for strangers doesn't take from teachers and schools what they need.
 */
const HONEST: Record<string, () => Promise<Gains>> = {
  "teaches a child besides another teacher": async () => {
    const { first, classId, child, caller } = await taughtChild();
    const own = await newClass(caller);
    await join(kivora.as(child), own);
    // Asked after the child has joined the second class, because that must not cost the first
    // teacher their right.
    expect(await mayChange(first.caller, classId, child)).toBe(true);
    return rightsOver(caller, own, child);
  },

  "teaches them next year, from a Google course": async () => {
    const { first, classId, child, email, caller } = await taughtChild();
    await first.caller.post("/api/class/archive", { class_id: classId });
    // The sign-in comes before the import, so this session is older than the course, and its next
    // request has to do for placing the child.
    const token = (await enterWithGoogle(email)).response.user_token as string;
    const { objects, awaited } = (await importCourse(caller, email)).response;
    // The import by itself doesn't place the child. It answers that they are awaited, under the
    // name that the course gave them.
    expect(awaited).toEqual(["Somebody"]);
    // They were signed in at Google already, and just go on.
    await visitor.fetch("/api/person/student/get_dashboard_info_v3", {
      headers: { authorization: `Bearer ${token}` },
    });
    return rightsOver(caller, objects[0].class_id, child);
  },

  "is the school that has archived a child in June, and wants them back after a summer's club": async () => {
    const number = `J${++count}`;
    // The counter's number is in both the school's address and the later one of the family, so
    // neither meets an address of another entry.
    const student_email = `${number}@willowbrook.test`.toLowerCase();
    const student = { student_org_id: number, student_email };
    const child = await newStudent(priya, DEMO.room12, student);
    archiveSchoolStudent(service, DEMO.school, child);
    const { caller } = await signUp();
    addStudents(service, await newClass(caller), [child]);
    // The school's address rests in summer.
    const address = { student_id: child, email: `${number}@family.test` };
    // The teacher of the club may change the address in summer. The school then has to find the
    // child by an address that is no longer the one in use.
    expect((await caller.post("/api/person/student/edit_email", address)).outcome).toBe("OK");
    const { display_name } = personRow(db, child)!;
    const table = await admin.get("/api/org/student_list_v2", { ...SCHOOL, search_term: number, count: 10 });
    const file = new FormData();
    const head =
      "Teacher Email,Teacher First Name,Teacher Last Name,Class Name,Student Name,Student ID,Student Email";
    // Seven values in the order of the header. Name, number and address are those that the school
    // has for the child, so the roster should recognise the account and not make a second one.
    const line = `teacher@kivora.test,A,B,Owls,${display_name},${number},${student_email}`;
    file.set("file", new Blob([`${head}\n${line}`]), "r.csv");
    // Asks for a dry run, since just the report is wanted. One existing student and no errors mean
    // that the line was matched with an account.
    const path = `/api/org/upload_org?org_id=${DEMO.school}&dry_run=1`;
    const report: any = await (await admin.fetch(path, { method: "POST", body: file })).json();
    const { existing_students, errors } = report.response.result;
    const found = await priya.get("/api/org/lookup_student", { ...SCHOOL, student_email });
    // The table, the roster and the look-up by address were asked while the child was still
    // archived. The number and the teacher's rights are checked after this return.
    await admin.post("/api/org/activate_student", { ...SCHOOL, student_id: child });
    return {
      "their line in the table": JSON.stringify(table.response).includes(child),
      "their number": studentWithNumber(db, DEMO.school, number, () => false)?.person_id === child,
      "the same account by a roster": existing_students === 1 && !Object.keys(errors).length,
      "them by their address": found.response.student?.person_id === child,
      ...(await rightsOver(priya, DEMO.room12, child)),
    };
  },
};

// The mirror of the check above: what is falsy is missing, and a failure lists it by name, such as
// ["a code for home"].
test.each(Object.entries(HONEST))("whoever %s can do so", async (_, run) => {
  const missing = Object.entries(await run()).filter(([, gained]) => !gained);
  expect(missing.map(([what]) => what)).toEqual([]);
});

/**
 * Takes the verb off a step and leaves the class: "end club" becomes "club", and "club" stays.
 * "return" stays as well, but no class is ever made under that name, so it can't turn up among the
 * homes.
 */
const nameIn = (step: string) => step.replace(/^(end|leave|list) /, "");

/**
 * `addStudent` refuses by throwing, and the test wants a yes or no to compare. Any other exception
 * counts as a refusal here, too.
 */
function enterAgain(classId: string, child: string): boolean {
  try {
    addStudent(service, classId, child);
    return true;
  } catch {
    return false;
  }
}

/**
 * Where a child came one after the other. "list club" is a class whose Google course named them, and whoever comes to a
 * class again enters its join code. "own" is outside of schools, and its teacher belongs to the child's.
 */
test.each<[situation: string, steps: string[], homes: string[]]>([
  ["a class besides school", ["school", "club", "club"], ["school"]],
  ["school after a class outside", ["club", "school"], ["school"]],
  ["a class outside, once school has archived them", ["school", "leave school", "club"], ["club"]],
  ["school again after that", ["school", "leave school", "club", "return"], ["school"]],
  ["a class of one of the school's teachers besides", ["school", "own", "club"], ["school", "own"]],
  ["another school, after their class has ended", ["school", "end school", "elsewhere"], ["elsewhere"]],
  ["two classes outside", ["club", "choir", "choir"], ["club", "choir"]],
  ["next year's class outside", ["club", "end club", "choir"], ["club", "choir"]],
  ["a class that named them", ["list club"], ["club"]],
  ["a class that named them besides another", ["choir", "list club"], ["choir"]],
  ["the same, with the code entered", ["choir", "list club", "club"], ["choir", "club"]],
  ["a school's class that named them besides another", ["choir", "list school"], ["choir"]],
  ["the same, with the code entered there", ["choir", "list school", "school"], ["school"]],
  ["a class that named them in their school's archive", ["school", "leave school", "list club"], []],
  ["the same, after the other has ended", ["choir", "end choir", "list club"], ["choir", "club"]],
  ["two classes that named them", ["list club", "list choir"], ["club"]],
])("%s: the teachers who look after the child are those of the right classes", (_, steps, homes) => {
  // New for each row of the table and part of the ids of its classes and teachers, so that the
  // rows don't meet in the shared database.
  const child = `person.${++count}`;
  // Both get one entry whenever the child comes to a class again: whether the code was accepted,
  // and whether the class became a home by it. They grow together, so the comparison at the end
  // goes entry by entry.
  const [worked, gained]: [boolean[], boolean[]] = [[], []];
  const { now } = service;
  // The service reads this variable as its clock. Each step adds 10, so joining, leaving and
  // ending have different times in the order of the steps: "school" happens at 10 and "leave
  // school" at 20.
  let time = 0;
  service.now = () => time;
  db.put("person", { person_id: child, display_name: "Kim", create_date: 0 });
  db.put("org", { org_id: "org.elsewhere", name: "Elsewhere", create_date: 0 });
  const idOf = (name: string) => `class.${name}-${child}`;
  const isHome = (name: string) => isHomeClass(db, idOf(name), child);
  const schools: Record<string, string> = { school: DEMO.school, elsewhere: "org.elsewhere" };
  for (const step of steps) {
    const name = nameIn(step);
    const [class_id, teacher] = [idOf(name), `person.${name}-${child}`];
    time += 10;
    // Steps that aren't about coming to a class are sorted out first, which leaves a class that
    // exists already or a new one. "leave" and "return" act on the demo school whatever the name,
    // while "end" archives the class itself.
    if (step.startsWith("leave")) {
      archiveSchoolStudent(service, DEMO.school, child);
    } else if (step === "return") {
      activateSchoolStudent(db, DEMO.school, child);
    } else if (step.startsWith("end")) {
      db.change("class", { class_id, archive_date: time });
    } else if (classRow(db, class_id)) {
      // Read before the code is entered, because a gain is the change to a home. In "choir, list
      // club, club" the last step turns the club into one, so both lists get true. In "school,
      // club, club" the club is no home in the end, so the code must be refused.
      const wasHome = isHome(name);
      worked.push(enterAgain(class_id, child));
      gained.push(!wasHome && isHome(name));
    } else {
      // Only "school" and "elsewhere" have an entry; "club", "choir" and "own" get null and so lie
      // outside of schools.
      const org_id = schools[name] ?? null;
      db.put("class", { class_id, class_name: name, org_id, create_date: time });
      db.put("person", { person_id: teacher, display_name: name, create_date: time });
      db.put("class_member", { class_id, person_id: teacher, role: "teacher", join_date: time });
      // The class has no school, but its teacher has a role in the child's. This is what makes
      // "own" a home besides school, where "club" in the same row is none.
      if (name === "own")
        db.put("person_role", { person_id: teacher, role: "teacher", scope_id: DEMO.school });
      // Goes the way of an import followed by a sign-in and not of a direct entry, which is what
      // sets "list club" apart from "club". The two calls depend on their order, and the child's
      // id serves for both arguments of the second.
      if (step.startsWith("list")) {
        awaitGoogleStudents(service, class_id, [child]);
        joinAwaitingClasses(service, child, child);
      } else addStudents(service, class_id, [child]);
    }
  }
  // The shared clock comes back before the expectations, so one that fails doesn't leave the
  // test's clock to the next row.
  service.now = now;
  // Names each class once, in the order of its first step, and `homes` has to follow that order:
  // "choir, list club, club" is looked at as choir and club.
  expect([...new Set(steps.map(nameIn))].filter(isHome)).toEqual(homes);
  // Whoever gains something by the code reads that it worked.
  expect(worked).toEqual(gained);
});
