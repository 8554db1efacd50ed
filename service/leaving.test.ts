/*
 * Sends people through removals, departures, deletions and returns on one running test service,
 * and checks what they lose, what others keep and that they can come back. Tables of scenarios
 * hold functions that do the deeds and answer with named values; the test after a table fails with
 * the names whose values have the wrong truth. Deeds go through the endpoints and GraphQL
 * documents, while starting states are often written straight to the database. The tests share
 * that database, its demo school and one counter, so scenarios sign up people of their own and
 * undo changes to shared settings. Conversations follow a change of membership only once
 * followAllMembership has run, so it stands between a deed and a look at them.
 */
import { join } from "node:path";
import { expect, onTestFinished, test } from "vitest";
import * as documents from "../src/messaging/graphql/documents";
import { removePerson } from "./accounts/removal";
import { Database } from "./database/database";
import { post } from "./journal/test_posts";
import { sendDueMessages } from "./messaging/schedule";
import { ask, followAllMembership } from "./messaging/test_messages";
import { countUnread, countUnreadIn } from "./messaging/unread";
import { classCode } from "./people/class_codes";
import { DEMO } from "./people/demo";
import { newHomeCode } from "./people/home_codes";
import { isListed, listTeacher } from "./people/listed_teachers";
import { addStudents } from "./people/membership";
import { administersSchool, isFamilyOf, isTeacherOf, managesStudent } from "./people/rights";
import { takeTeacherOut } from "./schools/people/teacher_accounts";
import { schemas } from "./subsystems";
import { Caller, startTestService } from "./test_service";

/** People who leave: nothing of what they had goes on, they land on a home of their own, and they can come back. */

const kivora = await startTestService();
/**
 * The visitor calls without being signed in: accounts are created, passwords entered, and class or
 * home codes tried through it.
 */
const { service, visitor } = kivora;
const { db } = service;
/**
 * The cast tells the compiler that there are exactly three callers. Without it, map gives an array
 * of unknown length, whose elements may be undefined when taken out one by one.
 */
const [priya, admin, staff] = [DEMO.teacher, DEMO.schoolAdmin, DEMO.staff].map((id) => kivora.as(id)) as [
  Caller,
  Caller,
  Caller,
];
const SCHOOL = { org_id: DEMO.school };
const ROOM12 = { class_id: DEMO.room12 };
const PASSWORD = "long enough";
/**
 * Numbers the addresses, and with them whoever is signed up. It is never set back, so scenarios in
 * the same database don't meet each other's accounts.
 */
let count = 0;

/**
 * Taken from what signUp returns, so that the two can't drift apart.
 */
type Person = Awaited<ReturnType<typeof signUp>>;

/**
 * Creates an account for the role and answers with its id, address and a caller that acts as it.
 * The default address counts up before the body runs: the first call gives leaver1 and the last
 * name "Leaver 1". A call that brings its own address doesn't count, so its last name repeats the
 * latest number; tell people apart by personId or email, not by name.
 */
async function signUp(role: string, email = `leaver${++count}@willowbrook.test`) {
  const person = { email, password: PASSWORD, first_name: "Lee", last_name: `Leaver ${count}` };
  const { response } = await visitor.post(`/api/person/${role}/create`, person);
  const personId = response.person.person_id as string;
  // Written directly, so that the scenarios start with a confirmed address and needn't go through
  // a mail for it.
  db.change("person", { person_id: personId, email_verified: true });
  return { personId, email, caller: kivora.as(personId) };
}

/**
 * The keys are the roles as the sign-in names them in person.roles, the values the dashboards
 * below /api/person/. A role without an entry here would ask for a path that ends in "undefined".
 */
const HOMES: Record<string, string> = {
  teacher: "teacher/get_dashboard_info_v3",
  student: "student/get_dashboard_info_v3",
  parent: "parent/dashboard_v3",
  org_admin: "org_admin/get_dashboard_info",
};

/** The homes that open after the next sign-in. */
async function home(email: string): Promise<string[]> {
  // Signs in afresh, so that the roles are those of this moment and not those from sign-up. It
  // works for accounts that were made with PASSWORD.
  const { person } = (await visitor.post("/api/auth/login", { email, password: PASSWORD })).response;
  // That the sign-in names a role doesn't prove that its dashboard opens, so each one is fetched.
  // A role whose dashboard is refused stays in the list as an empty string: somebody with the
  // roles teacher and parent, of which the second is shut, gives ["teacher", ""] and so fails a
  // comparison with ["teacher"].
  const opened = (person.roles as string[]).map(async (role) => {
    const { outcome } = await kivora.as(person.person_id).get(`/api/person/${HOMES[role]}`);
    return outcome === "OK" ? role : "";
  });
  // Promise.all keeps the order of person.roles whichever dashboard answers first, so expectations
  // name roles in that order.
  return Promise.all(opened);
}

/**
 * A refusal comes back as a value of another type, such as NotAllowed, and not as an exception.
 * The type's name therefore tells whether the conversation can be read.
 */
const reads = async (who: Caller, conversationId: string) =>
  (await ask(who, documents.ConversationQuery, { conversationId })).__typename === "ConversationPayload";

/**
 * The name is the same each time, so classes differ by their id alone. Scenarios also use this to
 * let somebody teach elsewhere after they have left, as a new place must not bring back what the
 * old one gave.
 */
async function newClass(teacher: Caller): Promise<string> {
  const made = await teacher.post("/api/class/create_class_v2", { class_name: "Club" });
  return made.response.class.class_id;
}

/**
 * Fetches the class's sheet of codes as the given teacher. The codes belong to whoever had them
 * printed, so scenarios ask as the person who is going to leave.
 */
async function homeCodes(teacher: Caller, class_id: string): Promise<string[]> {
  const sheet = `/api/auth/home_student_login_codes/class?class_id=${class_id}&format=csv`;
  // Takes ten word characters that stand right before a carriage return, which is the end of a
  // row: "Kit,ABCDE12345\r" gives "ABCDE12345". Without any such row match returns null, and
  // whoever takes the first code from it throws, so the class needs a child beforehand.
  return (await (await teacher.fetch(sheet)).text()).match(/\w{10}(?=\r)/g)!;
}

/**
 * Answers with the token of the session that the code opens, or undefined when the code is
 * refused, in spite of the cast to string. Callers use it as a truth value or check for undefined.
 */
const enterAtHome = async (class_code: string) =>
  (await visitor.post("/api/auth/join_class/class_code", { class_code })).response?.user_token as string;

/**
 * Asks with the token of a session that is open already. That is another question than whether its
 * code still lets somebody in, and the two are checked apart.
 */
const isOpen = async (token: string) =>
  (await new Caller(kivora, token).get("/api/person/student/get_self_info")).outcome === "OK";

/** A device comes in with the class's poster, and a child who has photographed it another day. */
async function hangPoster(teacher: Caller, class_id: string) {
  // Fetching the printable is what gives the class its code; the file itself isn't needed, as the
  // code is read from the database next. The newest row comes first because several scenarios hang
  // posters in the same demo class, and an older one would belong to somebody else.
  await teacher.fetch(`/api/class/download_rozoruviv_printable?class_id=${class_id}`);
  const [qr_code] = db.column(
    "SELECT code FROM class_code WHERE class_id = @class_id AND kind = 'qr' ORDER BY rowid DESC",
    { class_id },
  );
  // Every call scans the poster anew, as another device would. The first scan gives the token that
  // the device below keeps.
  const scan = async () => (await visitor.post("/api/auth/join_class/qr_code", { qr_code })).response;
  const device = new Caller(kivora, (await scan()).class_token);
  // Asks with the token from the first scan, whereas opens scans again. One tells whether a device
  // that is in stays in, the other whether the poster still admits anybody.
  const isIn = async () => (await device.get("/api/class/info_v2", { class_id })).outcome === "OK";
  // Proves that the device was in to begin with; otherwise a later false would say nothing about
  // the leaving.
  expect(await isIn()).toBe(true);
  return { isIn, opens: async () => Boolean((await scan())?.class_token) };
}

/**
 * Invites one contact for one child and returns the invitation's id, which is the last part of the
 * link in the mail to that contact. Without a class_id the invitation is for the demo class.
 */
async function invite(teacher: Caller, student_id: string, contact: string, class_id: string = DEMO.room12) {
  const invites_json = { [student_id]: [contact] };
  await teacher.post("/api/invite/family/create", { class_id, invites_json });
  return service.outbox.to(contact)!.link!.split("/").at(-1)!;
}

/**
 * Accepts by signing in with the invitation's id, so the account has to exist with PASSWORD
 * before. The answer is passed on, since one test reads from it whether a teacher has to approve.
 */
const accept = (email: string, family_invite_id: string) =>
  visitor.post("/api/invite/family/login", { email, password: PASSWORD, family_invite_id });

/**
 * Takes both halves of becoming an administrator: the school's own administrator has a link made
 * for the person's address, and the person accepts with the token at its end. Scenarios call it a
 * second time for the return.
 */
async function makeAdmin({ email, caller }: Person) {
  const asked = { ...SCHOOL, admin_email: email };
  const invited = await admin.post("/api/org/generate_invite_coadmin_link", asked);
  const token = invited.response.invite_url.split("/").at(-1);
  const answer = { invite_to_org_id: DEMO.school, token, is_accepted: true };
  await caller.post("/api/org/process_coadmin_invitation", answer);
}

/** A teacher of the school, who is removed in one of the ways that there are. */
function teacherRemoved(remove: (personId: string) => Promise<unknown>) {
  // Returned as a function, so that nobody is signed up while the table of scenarios is being
  // built, but when the test runs.
  return async () => {
    const { personId, email, caller } = await signUp("teacher");
    // They have named the school as theirs.
    db.change("person", { person_id: personId, school_record_id: "school.1" });
    // Kept as a function because it is done twice: to enter the school at first, and to come back
    // at the end by the same way.
    const join = () =>
      admin.post("/api/org/bulk_transfer_teachers_into_org", { ...SCHOOL, teacher_ids: personId });
    await join();
    db.put("class_member", { ...ROOM12, person_id: personId, role: "teacher", join_date: 0 });
    // Two codes of different children are needed. The first is used right away to open a session;
    // the second is left untouched until after the removal. So the session and the unused code can
    // be judged separately.
    const codes = await homeCodes(caller, DEMO.room12);
    const session = await enterAtHome(codes[0]!);
    expect(await isOpen(session)).toBe(true);
    const poster = await hangPoster(caller, DEMO.room12);
    const parent = await signUp("parent");
    // Sent by the teacher while they are still there, but accepted after the removal. What counts
    // is whether an invitation outlives whoever gave it.
    const invitation = await invite(caller, "person.hana", parent.email);

    const { conversationId } = await ask(priya, documents.startConversation, {
      isClosedToGroup: false,
      personRecipients: [personId],
      initialMessageContent: "Among colleagues",
    });

    // Everything above was printed, sent or opened by the teacher while they belonged to the
    // school. From here on it must have lost its effect.
    await remove(personId);
    followAllMembership(service);
    // They teach elsewhere from now on.
    await newClass(caller);
    // Followed a second time, as the new class is another change of place. It must not reopen the
    // conversation with the former colleague.
    followAllMembership(service);
    await accept(parent.email, invitation);
    const pending = await admin.get("/api/org/get_associated_teachers", SCHOOL);
    const read = await ask(caller, documents.ConversationQuery, { conversationId });
    const sent = await ask(priya, documents.sendMessage, { conversationId, content: "Hello?", tempId: "1" });
    // Each key names something that would be wrong to keep, and each value must be falsy: false,
    // undefined or an empty answer. The message, for instance, counts as refused when it comes
    // back without a messageId.
    const kept = {
      "what colleagues write": read.__typename === "ConversationPayload",
      "a message that nobody reads": sent.messageId,
      "a code for home": await enterAtHome(codes[1]!),
      "a session that one has opened": await isOpen(session),
      "a poster of the class": await poster.opens(),
      "a device that came by it": await poster.isIn(),
      "an invitation": isFamilyOf(db, parent.personId, "person.hana"),
      "a place among the school's new teachers": JSON.stringify(pending.response).includes(personId),
    };
    // Looked up before the teacher joins again, as the return may itself open a home and would
    // hide that they had none.
    const lands = await home(email);
    await join();
    return { kept, lands, isBack: isListed(db, DEMO.school, personId) };
  };
}

/**
 * Gives a child a place at two schools, lets the callback archive them at the first, and checks
 * that the first school keeps access to what was made in its time and to nothing else. The
 * callback gets the child and the old class, of which it uses what its way of archiving needs.
 */
function childArchived(archive: (childId: string, classId: string) => Promise<unknown>) {
  return async () => {
    const made = await priya.post("/api/class/create_class_v2", { class_name: "Last year's", ...SCHOOL });
    const { class_id } = made.response.class;
    const email = `leaver${++count}@willowbrook.test`;
    const student = { student_name: "Mo Moved", student_email: email, student_password: PASSWORD };
    // The child gets an address and the shared password, without which home couldn't sign them in
    // later.
    const { response } = await priya.post("/api/class/add_student_v2", { class_id, ...student });
    const child = response.person_id as string;
    const next = `next-${count}`;
    db.put("org", { org_id: next, name: "Next", create_date: 0 });
    db.put("class", { class_id: next, org_id: next, class_name: "Next", create_date: 0 });
    addStudents(service, next, [child]);
    // Both posts are made in the old class, as the demo teacher doesn't teach in the next one. The
    // second is then moved over in the database, to stand for work from the next school.
    const posts = [1, 2].map(() => post(priya, class_id, { a: {} }, { tagged_person_id_list: [child] }));
    // Promise.all answers in the order of the array, so here is the first post and elsewhere the
    // second, whichever was finished earlier.
    const [here, elsewhere] = (await Promise.all(posts)).map(({ item_id }) => item_id);
    db.change("item", { item_id: elsewhere, class_id: next });
    await archive(child, class_id);
    const table = () =>
      admin.get("/api/org/student_list_v2", { ...SCHOOL, search_term: "Mo Moved", count: 9 });
    // An archived child must still be found in the school's list, as the requests that follow
    // start from there.
    expect(JSON.stringify((await table()).response)).toContain(child);
    // From there the school opens what they made in its time.
    const asked = { ...SCHOOL, person_id: child, student_id: child, limit: 8 };
    expect((await admin.get("/api/person/student/info_v2", asked)).outcome).toBe("OK");
    const work = JSON.stringify((await admin.get("/api/org/student_feed", asked)).response);
    // Checked on the same answer as the forbidden item below. An empty feed would lack the other
    // school's work, too, and prove nothing.
    expect(work).toContain(here);
    const kept = {
      "what they make elsewhere": work.includes(elsewhere!),
      "the school's rights": managesStudent(db, DEMO.schoolAdmin, child),
      "those of their teacher": managesStudent(db, DEMO.teacher, child),
    };
    const lands = await home(email);
    // Done after kept and lands have been gathered, as it gives the school back the rights that
    // were just checked to be gone.
    await admin.post("/api/org/activate_student", { ...SCHOOL, student_id: child });
    return { kept, lands, isBack: managesStudent(db, DEMO.schoolAdmin, child) };
  };
}

/**
 * What a scenario reports: kept must hold no truthy value, lands the homes that open between
 * leaving and coming back, and isBack whether the return worked.
 */
type Left = { kept: Record<string, unknown>; lands: string[]; isBack: boolean };

/**
 * The key becomes part of the test's title. The pair holds the one role whose home has to open
 * after leaving, and the scenario itself.
 */
const LEAVING: Record<string, [home: string, run: () => Promise<Left>]> = {
  "a teacher whom the school removes": [
    "teacher",
    teacherRemoved((teacher_id) =>
      admin.post("/api/org/remove_teacher_from_school_and_classes", { ...SCHOOL, teacher_id }),
    ),
  ],
  "a teacher whom Kivora's staff remove": [
    "teacher",
    teacherRemoved((person_id) =>
      staff.post("/api/admin/util/remove_teacher_from_org", { person_id, ...SCHOOL }),
    ),
  ],
  "a helper whom a teacher takes out of a class of their own": [
    "teacher",
    async () => {
      const [own, { personId, email, caller }] = [await signUp("teacher"), await signUp("teacher")];
      const class_id = await newClass(own.caller);
      // The sheet of home codes has a row for a child, so without this one there would be no code
      // to try.
      await own.caller.post("/api/class/add_student_v2", { class_id, student_name: "Kit" });
      // Goes the whole way of invitation and acceptance, and asks for a new link each time. The
      // second call at the end therefore shows that a removed helper can be invited again.
      const join = async () => {
        const invited = await own.caller.post("/api/class/generate_invite_coteacher_link", { class_id });
        const token = invited.response.invite_url.split("/").at(-1);
        const answer = { invite_to_class_id: class_id, token, is_accepted: true };
        await caller.post("/api/class/process_coteacher_invitation", answer);
      };
      await join();
      const [code] = await homeCodes(caller, class_id);
      const poster = await hangPoster(caller, class_id);
      const { conversationId } = await ask(caller, documents.startConversation, {
        isClosedToGroup: true,
        initialMessageContent: "To all families",
        classRecipients: [{ classId: class_id, roles: ["FAMILY"] }],
      });
      // The helper has a class of their own by the time they are taken out, so they remain a
      // teacher. That must neither save their access to the other class nor cost them their home.
      await newClass(caller);
      await own.caller.post("/api/class/remove_teacher", { class_id, teacher_id: personId });
      followAllMembership(service);
      // The helper started this conversation themselves, and even so must not read it once they
      // are out of the class.
      const read = await ask(caller, documents.ConversationQuery, { conversationId });
      const kept = {
        "what the class writes": read.__typename === "ConversationPayload",
        "a code for home": await enterAtHome(code!),
        "a poster of the class": await poster.opens(),
        "a device that came by it": await poster.isIn(),
      };
      const lands = await home(email);
      await join();
      return { kept, lands, isBack: isTeacherOf(db, personId, class_id) };
    },
  ],
  "a teacher whom their school takes out of one class": [
    "teacher",
    async () => {
      const { personId, email, caller } = await signUp("teacher");
      const place = { ...ROOM12, teacher_id: personId };
      const join = () => admin.post("/api/org/add_teacher_to_class", { ...SCHOOL, ...place });
      // Lists the teacher at the school, which they don't leave here: they lose one class and
      // nothing else.
      listTeacher(db, DEMO.school, personId);
      await join();
      // The recipients are spread last, so that a caller can override the defaults. The
      // announcement below does so with isClosedToGroup.
      const start = async (recipients: object) =>
        (
          await ask(caller, documents.startConversation, {
            isClosedToGroup: false,
            initialMessageContent: "Hello!",
            ...recipients,
          })
        ).conversationId as string;
      const toClass = await start({ classRecipients: [{ classId: DEMO.room12, roles: ["FAMILY"] }] });
      const toOne = await start({ personRecipients: [DEMO.family] });
      const news = await start({
        isClosedToGroup: true,
        classRecipients: [{ classId: DEMO.room12, roles: ["FAMILY"] }],
      });
      // The clock of the service counts seconds and Date takes milliseconds, hence the factor
      // 1000. The message is due in an hour, so it is still waiting when the teacher is taken out.
      await ask(caller, documents.scheduleMessage, {
        conversationId: toClass,
        content: "Bring boots",
        scheduledTime: new Date((service.now() + 3600) * 1000).toISOString(),
      });
      // The count before the removal is the base for the check below. The family's reply
      // afterwards adds one, so 4 becomes 5 and 5 - 4 - 1 is 0, which is falsy. Had two older
      // messages been handed over as unread as well, 7 - 4 - 1 would leave 2. A reply that didn't
      // arrive gives -1, which fails just as well.
      const unread = countUnread(db, DEMO.teacher);
      await admin.post("/api/class/remove_teacher", place);
      followAllMembership(service);
      const family = kivora.as(DEMO.family);
      await ask(family, documents.sendMessage, { conversationId: toClass, content: "Thanks!", tempId: "1" });
      // Read as the family, since it is their view of who has seen what that matters: the
      // colleague who takes over must not appear to have read anything yet.
      const seen = await ask(family, documents.ConversationQuery, { conversationId: toClass });
      const waiting = await ask(priya, documents.ConversationScheduledMessagesPageQuery, {
        conversationId: toClass,
      });
      // The colleague takes over the conversation with the class, so not reading it is what must
      // not happen, hence the negation. The message to one family and the announcement stay closed
      // to them, and the scheduled message must not show up as if it were still to be sent.
      const kept = {
        "what the class's families write": await reads(caller, toClass),
        "a conversation that no teacher hears": !(await reads(priya, toClass)),
        "a colleague's eyes on what went to one family": await reads(priya, toOne),
        "those on an announcement": await reads(priya, news),
        "old messages that a colleague has to read": countUnread(db, DEMO.teacher) - unread - 1,
        "a family's belief that the colleague has read them": seen.conversation.peopleConnection.edges.find(
          ({ personId: id }: { personId: string }) => id === DEMO.teacher,
        ).lastSeenMessageId,
        "a colleague's trust in a message that won't go out":
          waiting.conversation.scheduledMessagesConnection.edges.length,
      };
      const lands = await home(email);
      await join();
      return { kept, lands, isBack: isTeacherOf(db, personId, DEMO.room12) };
    },
  ],
  "an administrator who has replaced a teacher": [
    "org_admin",
    async () => {
      const person = await signUp("org_admin");
      const { personId, email, caller } = person;
      // A school has entered them: nothing but their place says what they are.
      db.remove("person_role", { person_id: personId });
      // Comes after the role was removed, so the place at the school is the only sign of an
      // administrator. Their home has to open even after that place is gone.
      await makeAdmin(person);
      const class_id = "class.orphans";
      const last = { person_id: DEMO.newTeacher, role: "teacher", join_date: 0 } as const;
      db.put("class", { class_id, ...SCHOOL, class_name: "Orphans", create_date: 0 });
      db.put("class_member", { class_id, ...last });
      // Taking out the last teacher puts whoever does it in their place, as the next expectation
      // shows. So the administrator now has a class that they must hand on when they are removed.
      await caller.post("/api/class/remove_teacher", { class_id, teacher_id: DEMO.newTeacher });
      expect(isTeacherOf(db, personId, class_id)).toBe(true);
      await admin.post("/api/org/remove_admin", { ...SCHOOL, admin_id: personId });
      // The third value is negated: the class must have passed to the remaining administrator, and
      // it would be wrong if they didn't teach it.
      const kept = {
        "the school": administersSchool(db, personId, DEMO.school),
        "the class": isTeacherOf(db, personId, class_id),
        "a class that nobody teaches": !isTeacherOf(db, DEMO.schoolAdmin, class_id),
      };
      const lands = await home(email);
      await makeAdmin(person);
      return { kept, lands, isBack: administersSchool(db, personId, DEMO.school) };
    },
  ],
  "a child whom their school archives after they have moved to the next one": [
    "student",
    childArchived((student_id) => admin.post("/api/org/archive_student", { ...SCHOOL, student_id })),
  ],
  "a child who has moved while last year's class went on, and is archived with the rest": [
    "student",
    childArchived(async (_, class_id) => {
      // The class goes first, so the child has no running class at this school when the bulk
      // request comes. That request names no child, so it has to find by itself one whose current
      // class is elsewhere.
      await priya.post("/api/class/archive", { class_id });
      await admin.post("/api/org/bulk_archive_students", { ...SCHOOL, count_only: false });
    }),
  ],
  "an administrator who goes on teaching at the school": [
    "teacher",
    async () => {
      const person = await signUp("teacher");
      const { personId, email, caller } = person;
      await makeAdmin(person);
      // Gives them a teacher's role at the school besides their place as administrator. It is what
      // they keep, and why the teacher's home is expected.
      db.put("person_role", { person_id: personId, role: "teacher", scope_id: DEMO.school });
      const { conversationId } = await ask(caller, documents.startConversation, {
        isClosedToGroup: true,
        initialMessageContent: "From the office",
        classRecipients: [{ classId: DEMO.room12, roles: ["FAMILY"] }],
      });
      const scheduledTime = new Date((service.now() + 3600) * 1000).toISOString();
      await ask(caller, documents.scheduleMessage, { conversationId, content: "Later!", scheduledTime });
      await admin.post("/api/org/remove_admin", { ...SCHOOL, admin_id: personId });
      const words = { conversationId, content: "Still here", tempId: "1" };
      const written = await ask(caller, documents.sendMessage, words);
      // Takes hold of the present clock before replacing it. The new function calls this one; if
      // it called service.now instead, it would call itself without end.
      const { now } = service;
      // Two hours ahead, so that the message due in 3600 seconds is overdue by as much again and
      // would go out if anything still let it. The clock is set back right after, since other
      // tests use the same service.
      service.now = () => now() + 7200;
      sendDueMessages(service);
      service.now = now;
      // The text "Later!" is used for no other message here, so looking for it in the whole table
      // is enough to see whether the scheduled one went out.
      const kept = {
        "a message to the families": written.messageId,
        "a scheduled one": db.has("SELECT 1 FROM message WHERE content = 'Later!'"),
      };
      const lands = await home(email);
      await makeAdmin(person);
      return { kept, lands, isBack: administersSchool(db, personId, DEMO.school) };
    },
  ],
  "a family member whom a school has entered, and whose last child was taken out": [
    "parent",
    async () => {
      const { personId, email } = await signUp("parent");
      // Without a stored role, the link to the child is all that marks them as a parent. Once that
      // is cut as well, the parent's home must still open.
      db.remove("person_role", { person_id: personId });
      const child = { ...ROOM12, student_id: "person.hana" };
      db.put("family", { parent_id: personId, child_id: child.student_id, create_date: 0 });
      await priya.post("/api/class/remove_parent", { ...child, parent_id: personId });
      const kept = { "the child": isFamilyOf(db, personId, child.student_id) };
      const lands = await home(email);
      await accept(email, await invite(priya, child.student_id, email));
      return { kept, lands, isBack: isFamilyOf(db, personId, child.student_id) };
    },
  ],
  "a teacher who has tried what families see": [
    "teacher",
    async () => {
      const [{ personId, email, caller }, child_id] = [await signUp("teacher"), "person.hana"];
      // The teacher accepts a family's invitation with their own account, and so becomes a parent
      // besides. Having given up the child, they must land on the teacher's home alone.
      const tryOut = async () => accept(email, await invite(priya, child_id, email));
      await tryOut();
      await caller.post("/api/person/parent/remove_child_from_parent", { child_id });
      const kept = { "the child": isFamilyOf(db, personId, child_id) };
      const lands = await home(email);
      await tryOut();
      return { kept, lands, isBack: isFamilyOf(db, personId, child_id) };
    },
  ],
};

test.each(Object.entries(LEAVING))("%s has left, and can come back", async (_, [role, run]) => {
  const { kept, lands, isBack } = await run();
  // Compares names instead of counting, so a failure says what the person has kept.
  expect(Object.keys(kept).filter((what) => kept[what])).toEqual([]);
  // The list must hold exactly this role. A second home, or a role whose home is shut, fails as
  // well as none.
  expect([lands, isBack]).toEqual([[role], true]);
});

/**
 * What a scenario may need to change the circumstances of a conversation between a parent and a
 * teacher, before that teacher leaves the child's class.
 */
interface Talk {
  conversation_id: string;
  teacher: Person;
  parent_id: string;
  child: string;
}

// Each row changes something while the teacher still has the class, and says whether the parent
// and the teacher may go on writing afterwards. Another tie between the two keeps the conversation
// open: a club, a brother or sister, an office, or the school's own rule.
test.each<[string, canWrite: boolean, change: (talk: Talk) => unknown]>([
  ["who has left the child's class", false, () => {}],
  [
    "who has left it after the other parent",
    false,
    ({ conversation_id }) =>
      db.put("conversation_person", { conversation_id, person_id: DEMO.family2, can_view: false }),
  ],
  [
    "who teaches the child in a club",
    true,
    async ({ teacher, child }) => addStudents(service, await newClass(teacher.caller), [child]),
  ],
  [
    "who teaches the child's brother",
    true,
    async ({ teacher, parent_id }) => {
      // Links a second child to the same parent and puts that child into a class of the teacher's.
      // The tie then runs through the parent, not through the child they used to talk about.
      db.put("family", { parent_id, child_id: "person.isaac", create_date: 0 });
      addStudents(service, await newClass(teacher.caller), ["person.isaac"]);
    },
  ],
  ["who works in the office now", true, ({ teacher }) => makeAdmin(teacher)],
  [
    "of a school where families write to all teachers",
    true,
    () => {
      const choose = (families_can_msg_enum: string | null) =>
        db.change("org", { ...SCHOOL, settings: { families_can_msg_enum } });
      choose("ALL_TEACHERS_ADMINS");
      // The setting belongs to the demo school that the other tests use, too, so it is taken back
      // even when this test fails.
      onTestFinished(() => choose(null));
    },
  ],
])("a family and a former teacher %s can both write: %s", async (_, canWrite, change) => {
  const [teacher, parent, next] = [await signUp("teacher"), await signUp("parent"), await signUp("teacher")];
  const class_id = await newClass(next.caller);
  // The class was made outside the school; moved there, it falls under the school's rules on who
  // may write to whom.
  db.change("class", { class_id, org_id: DEMO.school });
  const place = { role: "teacher", join_date: 0 } as const;
  for (const { personId: person_id } of [teacher, next]) {
    listTeacher(db, DEMO.school, person_id);
    db.put("class_member", { ...place, class_id, person_id });
  }
  const added = await next.caller.post("/api/class/add_student_v2", { class_id, student_name: "Kit" });
  const child = added.response.person_id as string;
  db.put("family", { parent_id: parent.personId, child_id: child, create_date: 0 });
  const start = async (personId: string) =>
    (
      await ask(teacher.caller, documents.startConversation, {
        isClosedToGroup: false,
        initialMessageContent: "Hello!",
        personRecipients: [personId],
      })
    ).conversationId as string;
  // The second conversation is the counterpart: it is with a colleague, has nothing to do with a
  // child, and must stay open in every row.
  const [conversation_id, withColleague] = [await start(parent.personId), await start(next.personId)];
  // Comes before the removal, so that the new tie exists when the service decides what becomes of
  // the conversation.
  await change({ conversation_id, teacher, parent_id: parent.personId, child });
  await next.caller.post("/api/class/remove_teacher", { class_id, teacher_id: teacher.personId });
  followAllMembership(service);
  const writes = async ({ caller }: Person, conversationId: string) =>
    (await ask(caller, documents.ConversationQuery, { conversationId })).conversation.permissions.canReply;
  // Both ends are asked, as a conversation in which just one of them could still write would be
  // wrong either way.
  expect([await writes(parent, conversation_id), await writes(teacher, conversation_id)]).toEqual([
    canWrite,
    canWrite,
  ]);
  expect(await writes(next, withColleague)).toBe(true);
});

/**
 * Leaves the following of the change to the test. Its type is also the form that the other changes
 * in the table below have to fit.
 */
const leave = async ({ personId: teacher_id }: Person, class_id: string) => {
  await priya.post("/api/class/remove_teacher", { class_id, teacher_id });
};

// The ids after the change are further recipients of the conversation. They decide whether anybody
// at the school still hears the parents once the teacher has gone.
test.each<[string, isHeard: boolean, change: typeof leave, ...others: string[]]>([
  ["has left their child's class", false, leave],
  ["has deleted their account", false, async ({ personId }) => removePerson(service, personId)],
  ["has left it, unlike a colleague who reads along,", true, leave, DEMO.teacher],
  ["has left it, unlike an administrator,", true, leave, DEMO.schoolAdmin],
  [
    "has left it, but teaches another child of whom writes,",
    true,
    async (teacher, class_id) => {
      await leave(teacher, class_id);
      const families = "SELECT parent_id FROM family JOIN class_student ON person_id = child_id";
      // A change isn't told who the parents are, so they are looked up by the class. The order by
      // rowid gives the one entered first, who is also the one who writes in the test; with the
      // other parent, the tie to the teacher would belong to somebody else.
      const [parent_id] = db.column(`${families} WHERE class_id = @class_id ORDER BY family.rowid`, {
        class_id,
      });
      db.put("family", { parent_id, child_id: "person.isaac", create_date: 0 });
      addStudents(service, await newClass(teacher.caller), ["person.isaac"]);
    },
  ],
  [
    "is back",
    true,
    async (teacher, class_id) => {
      await leave(teacher, class_id);
      // Clears the date of leaving in the same row, so that the teacher is a member again without
      // a new invitation.
      db.change("class_member", { class_id, person_id: teacher.personId, leave_date: null });
    },
  ],
])(
  "what both parents write to a teacher who %s reaches the school: %s",
  async (_, isHeard, change, ...others) => {
    const [teacher, ...parents] = [await signUp("teacher"), await signUp("parent"), await signUp("parent")];
    const class_id = await newClass(priya);
    db.change("class", { class_id, org_id: DEMO.school });
    listTeacher(db, DEMO.school, teacher.personId);
    db.put("class_member", { class_id, person_id: teacher.personId, role: "teacher", join_date: 0 });
    const added = await priya.post("/api/class/add_student_v2", { class_id, student_name: "Kit" });
    const child_id = added.response.person_id as string;
    for (const { personId: parent_id } of parents) db.put("family", { parent_id, child_id, create_date: 0 });
    // One conversation with both parents and, in some rows, with somebody else from the school.
    const { conversationId } = await ask(teacher.caller, documents.startConversation, {
      isClosedToGroup: false,
      initialMessageContent: "Hello, both!",
      personRecipients: [...parents.map(({ personId }) => personId), ...others],
    });
    await change(teacher, class_id);
    followAllMembership(service);
    const words = { conversationId, content: "Kit is ill today", tempId: "1" };
    const { message } = await ask(parents[0]!.caller, documents.sendMessage, words);
    // The parent may write in any case. What is checked is whether they are told that somebody at
    // the school gets it.
    expect(message.conversationEdge.conversation.reachesStaff).toBe(isHeard);
  },
);

// Without a person in the second place, a new teacher is signed up and put into the demo class.
// The last function works in both directions: true cuts the tie to the school, false restores it.
test.each<[string, who: string | undefined, colleague: string, leave: (isGone: boolean) => void]>([
  [
    "a district that it has left",
    DEMO.districtAdmin,
    DEMO.coteacher,
    (isGone) => db.change("org", { ...SCHOOL, district_id: isGone ? null : DEMO.district }),
  ],
  [
    "a class that has left it",
    undefined,
    DEMO.twoSchools,
    (isGone) => db.change("class", { ...ROOM12, org_id: isGone ? null : DEMO.school }),
  ],
])(
  "whoever belonged to a school by %s reads what its staff write once it is back",
  async (_, who, colleague, leave) => {
    const helper = who ?? (await signUp("teacher")).personId;
    if (!who) db.put("class_member", { ...ROOM12, person_id: helper, role: "teacher", join_date: 0 });
    const { conversationId } = await ask(kivora.as(colleague), documents.startConversation, {
      isClosedToGroup: false,
      personRecipients: [helper],
      initialMessageContent: "Among colleagues",
    });
    const reads: boolean[] = [];
    // The first round leaves things as they are and shows that the helper can read at all, the
    // second cuts the tie, and the third restores it. Ending on false also leaves the demo school
    // and class as other tests expect them.
    for (const isGone of [false, true, false]) {
      leave(isGone);
      followAllMembership(service);
      const reply = await ask(kivora.as(helper), documents.ConversationQuery, { conversationId });
      reads.push(reply.__typename === "ConversationPayload");
    }
    expect(reads).toEqual([true, false, true]);
  },
);

test("of two people invited for a child, the second waits for a teacher once the first was removed", async () => {
  const child = "person.isaac";
  const first = await signUp("parent");
  const email = "second@family.test";
  // Both are invited while neither belongs to the child. The second invitation is thus older than
  // the removal that makes it wait.
  const [one, other] = [await invite(priya, child, first.email), await invite(priya, child, email)];
  await accept(first.email, one);
  const removed = { ...ROOM12, student_id: child, parent_id: first.personId };
  await priya.post("/api/class/remove_parent", removed);
  const second = await signUp("parent", email);
  // The invitation isn't void, but no longer enough: accepting it leaves a request, and the family
  // link appears after the teacher's approval.
  expect((await accept(email, other)).response.need_approval).toBe(true);
  expect(isFamilyOf(db, second.personId, child)).toBe(false);
  // With approval_param at 1 the request is granted, as the last expectation shows.
  const answer = { ...ROOM12, student_id: child, parent_id: second.personId, approval_param: 1 };
  await priya.post("/api/class/approve_parent", answer);
  expect(isFamilyOf(db, second.personId, child)).toBe(true);
});

test.each<[string, (class_id: string, teacher_id: string) => unknown]>([
  ["take out", (class_id, teacher_id) => staff.post("/api/class/remove_teacher", { class_id, teacher_id })],
  ["delete", (_, teacher_id) => removePerson(service, teacher_id)],
])("a class whose last teacher Kivora's staff %s goes on at its school", async (_, leave) => {
  const { personId } = await signUp("teacher");
  // Built from the new teacher's id, so that the two rows of the table don't share a class.
  const class_id = `class.of-${personId}`;
  db.put("class", { class_id, ...SCHOOL, class_name: "Helped", create_date: 0 });
  db.put("class_member", { class_id, person_id: personId, role: "teacher", join_date: 0 });
  await leave(class_id, personId);
  const teachers = db.column(
    "SELECT person_id FROM class_teacher JOIN class USING (class_id) WHERE class_id = @class_id AND archive_date IS NULL",
    { class_id },
  );
  // The school's administrator takes the place of the last teacher. An archived class would give
  // an empty list, as the query leaves those out, so this also shows that the class is still
  // running.
  expect(teachers).toEqual([DEMO.schoolAdmin]);
});

/** By somebody whom no school lists. */
function classHandedOver(leave: (person: Person, classId: string) => unknown, org_id?: string) {
  // Lets a teacher prepare things for a class, brings in a second teacher and lets the first one
  // go by the given way. Other than for a removed teacher, all they have handed out has to keep
  // working for the children and families.
  return async () => {
    const [first, next, parent] = [await signUp("teacher"), await signUp("teacher"), await signUp("parent")];
    const class_id = await newClass(first.caller);
    db.change("class", { class_id, org_id });
    const added = await first.caller.post("/api/class/add_student_v2", { class_id, student_name: "Kit" });
    const child = added.response.person_id as string;
    const [code] = await homeCodes(first.caller, class_id);
    const poster = await hangPoster(first.caller, class_id);
    const invitation = await invite(first.caller, child, parent.email, class_id);
    // The second teacher is there before the first one leaves, so the class is never without one.
    db.put("class_member", { class_id, person_id: next.personId, role: "teacher", join_date: 0 });
    await leave(first, class_id);
    // Makes sure that the way of leaving did take effect. Otherwise the values below would be
    // truthy simply because nothing had happened.
    expect(isTeacherOf(db, first.personId, class_id)).toBe(false);
    await accept(parent.email, invitation);
    // The opposite of kept: these values must all be truthy, as they belong to people who stay.
    return {
      "the child's code": await enterAtHome(code!),
      "the class's poster": await poster.opens(),
      "the class's devices": await poster.isIn(),
      "their family": isFamilyOf(db, parent.personId, child),
    };
  };
}

/** What goes on, as those who live by it have done nothing. */
const STAYING: Record<string, () => Promise<Record<string, unknown>>> = {
  "an administrator who has printed for a school, and taught there": async () => {
    const person = await signUp("org_admin");
    const { personId, caller } = person;
    await makeAdmin(person);
    // The administrator makes a teacher's link for the demo class and accepts it themselves. They
    // then hold two places, one at the school and one in the class.
    const invited = await caller.post("/api/class/generate_invite_coteacher_link", ROOM12);
    const token = invited.response.invite_url.split("/").at(-1);
    const answer = { invite_to_class_id: DEMO.room12, token, is_accepted: true };
    await caller.post("/api/class/process_coteacher_invitation", answer);
    const [code] = await homeCodes(caller, DEMO.room12);
    await admin.post("/api/org/remove_admin", { ...SCHOOL, admin_id: personId });
    // Read between the two removals: losing the office must not cost them the class. The codes are
    // tried after the second one, when both places are gone.
    const taught = isTeacherOf(db, personId, DEMO.room12);
    await admin.post("/api/class/remove_teacher", { ...ROOM12, teacher_id: personId });
    return { "their own class": taught, "the children's codes": await enterAtHome(code!) };
  },
  "a teacher who hands over a class of their own": classHandedOver(({ personId, caller }, class_id) =>
    caller.post("/api/class/remove_teacher", { class_id, teacher_id: personId }),
  ),
  "a substitute who leaves a school's class when its teacher is back": classHandedOver(
    ({ personId, caller }, class_id) =>
      caller.post("/api/class/remove_teacher", { class_id, teacher_id: personId }),
    DEMO.school,
  ),
  "a teacher whom the school takes out of a class, and removes weeks later": classHandedOver(
    async ({ personId: teacher_id }, class_id) => {
      // Listed first, so that the later removal from the school has something to remove. By then
      // the class has long passed to the colleague, and the removal must not close what was handed
      // over with it.
      listTeacher(db, DEMO.school, teacher_id);
      await admin.post("/api/class/remove_teacher", { class_id, teacher_id });
      await admin.post("/api/org/remove_teacher_from_school_and_classes", { ...SCHOOL, teacher_id });
    },
    DEMO.school,
  ),
  "a teacher of last year's class whom the school removes": async () => {
    const { personId: teacher_id, caller } = await signUp("teacher");
    listTeacher(db, DEMO.school, teacher_id);
    const class_id = await newClass(caller);
    db.change("class", { class_id, org_id: DEMO.school });
    const added = await caller.post("/api/class/add_student_v2", { class_id, student_name: "Kit" });
    const [code] = await homeCodes(caller, class_id);
    await caller.post("/api/class/archive", { class_id });
    // The child moves on to the demo class with a code that was printed for the archived one.
    // Removing the teacher of the old class must not shut out a child who is now taught by others.
    addStudents(service, DEMO.room12, [added.response.person_id]);
    await admin.post("/api/org/remove_teacher_from_school_and_classes", { ...SCHOOL, teacher_id });
    return { "a code of this year's child": await enterAtHome(code!) };
  },
  "a teacher who deletes last year's class": async () => {
    const class_id = await newClass(priya);
    db.change("class", { class_id, org_id: DEMO.school });
    const added = await priya.post("/api/class/add_student_v2", { class_id, student_name: "Kit" });
    const [code] = await homeCodes(priya, class_id);
    addStudents(service, DEMO.room12, [added.response.person_id]);
    const session = await enterAtHome(code!);
    // Archived and then deleted, after the child has a place in another class. Neither the unused
    // code nor the session opened by it may end with the old class.
    for (const deed of ["archive", "safe_delete"]) await priya.post(`/api/class/${deed}`, { class_id });
    return { "a child's code": await enterAtHome(code!), "who came by it": await isOpen(session) };
  },
  "a teacher whom the school's roster names no more": classHandedOver(({ personId: teacherId }) => {
    listTeacher(db, DEMO.school, teacherId);
    takeTeacherOut(service, { orgId: DEMO.school, teacherId });
  }, DEMO.school),
  "a teacher who deletes their account, and had a colleague": classHandedOver(({ personId }) =>
    removePerson(service, personId),
  ),
  "an administrator who has let a colleague write to a class with them": async () => {
    const person = await signUp("org_admin");
    await makeAdmin(person);
    const { conversationId } = await ask(person.caller, documents.startConversation, {
      isClosedToGroup: true,
      initialMessageContent: "From the office",
      classRecipients: [{ classId: DEMO.room12, roles: ["FAMILY"] }],
      personRecipients: [DEMO.twoSchools],
    });
    // Makes the colleague an owner of the announcement directly in the database. In a group closed
    // to others, that is the right to write which must outlast the administrator who started it.
    const owner = { conversation_id: conversationId, person_id: DEMO.twoSchools, is_owner: true };
    db.change("conversation_person", owner);
    await admin.post("/api/org/remove_admin", { ...SCHOOL, admin_id: person.personId });
    followAllMembership(service);
    const words = { conversationId, content: "Still here", tempId: "1" };
    const written = await ask(kivora.as(DEMO.twoSchools), documents.sendMessage, words);
    return { "the colleague's right": written.messageId };
  },
  "an administrator who has stood in, and goes on leading what the office writes": async () => {
    const class_id = await newClass(priya);
    db.change("class", { class_id, org_id: DEMO.school });
    const place = { class_id, person_id: DEMO.schoolAdmin, role: "teacher" } as const;
    // The administrator is entered as a guest, standing in for a while, and writes to this class
    // and to the demo class in one conversation.
    db.put("class_member", { ...place, join_date: 0, is_guest: true });
    const { conversationId } = await ask(admin, documents.startConversation, {
      isClosedToGroup: false,
      initialMessageContent: "To several classes",
      classRecipients: [class_id, DEMO.room12].map((classId) => ({ classId, roles: ["FAMILY"] })),
    });
    await priya.post("/api/class/remove_teacher", { class_id, teacher_id: DEMO.schoolAdmin });
    followAllMembership(service);
    // The demo teacher teaches the class that the administrator has left, but must not inherit the
    // conversation: it still belongs to somebody who leads it.
    return {
      "their conversation": await reads(admin, conversationId),
      "its privacy": !(await reads(priya, conversationId)),
    };
  },
  "a teacher who has written to all their classes, and whoever follows them": async () => {
    // Signing up at the same time is possible because each call counts up before it first waits,
    // so the four addresses differ. Promise.all returns them in order.
    const people = await Promise.all([1, 2, 3, 4].map(() => signUp("teacher")));
    const [teacher, first, second, next] = people as [Person, Person, Person, Person];
    const classes = [await newClass(first.caller), await newClass(second.caller)];
    const join = (class_id: string, { personId: person_id }: Person) =>
      db.put("class_member", { class_id, person_id, role: "teacher", join_date: 0 });
    for (const id of classes) join(id, teacher);
    const { conversationId } = await ask(teacher.caller, documents.startConversation, {
      isClosedToGroup: false,
      initialMessageContent: "To several classes",
      classRecipients: classes.map((classId) => ({ classId, roles: ["FAMILY"] })),
    });
    for (const class_id of classes) {
      await teacher.caller.post("/api/class/remove_teacher", { class_id, teacher_id: teacher.personId });
    }
    followAllMembership(service);
    // The conversation went to two classes, so the remaining teacher of each has to read it, not
    // just one of them.
    const heard = (await reads(first.caller, conversationId)) && (await reads(second.caller, conversationId));
    // Joins the first class before everybody else who has read the conversation is deleted. The
    // newcomer is then the one left to hear its families.
    join(classes[0]!, next);
    for (const { personId } of [teacher, first, second]) removePerson(service, personId);
    followAllMembership(service);
    return { "ears in each class": heard, "those of the next": await reads(next.caller, conversationId) };
  },
  "a class's only teacher, who is replaced days later": async () => {
    const [first, next] = [await signUp("teacher"), await signUp("teacher")];
    const class_id = await newClass(first.caller);
    db.change("class", { class_id, org_id: DEMO.school });
    for (const { personId } of [first, next]) listTeacher(db, DEMO.school, personId);
    const write = async (who: Caller) =>
      (
        await ask(who, documents.startConversation, {
          isClosedToGroup: false,
          initialMessageContent: "Welcome",
          classRecipients: [{ classId: class_id, roles: ["FAMILY"] }],
        })
      ).conversationId as string;
    // Two conversations with the same families, begun by different people: the teacher's belongs
    // to the class and is handed on, while the office's stays with the office.
    const [theirs, ofOffice] = [await write(first.caller), await write(admin)];
    await admin.post("/api/class/remove_teacher", { class_id, teacher_id: first.personId });
    followAllMembership(service);
    const isHeard = await reads(admin, theirs);
    // Written while the administrator teaches the class in place of the one who was taken out. It
    // therefore counts as the class's, and the next teacher must read it.
    const ofStandIn = await write(admin);
    await admin.post("/api/org/add_teacher_to_class", { ...SCHOOL, class_id, teacher_id: next.personId });
    followAllMembership(service);
    const isHeardByNext = (await reads(next.caller, theirs)) && (await reads(next.caller, ofStandIn));
    await admin.post("/api/class/remove_teacher", { class_id, teacher_id: DEMO.schoolAdmin });
    // Written after the administrator has given up the class again, so it is the office's own and
    // must stay closed to the next teacher.
    const ofOfficeAgain = await write(admin);
    // Archiving and restoring touches the places of everybody in the class. It must not hand the
    // office's conversations to the teacher on the way.
    for (const deed of ["archive", "unarchive"]) await next.caller.post(`/api/class/${deed}`, { class_id });
    followAllMembership(service);
    return {
      "the office's ears": isHeard,
      "their end once it no longer teaches there": !(await reads(admin, theirs)),
      "those of the next": isHeardByNext,
      "the privacy of what the office had written": !(await reads(next.caller, ofOffice)),
      "that of what it writes later": !(await reads(next.caller, ofOfficeAgain)),
    };
  },
  "a teacher who has taken over a class and deletes it": async () => {
    const [first, next] = [await signUp("teacher"), await signUp("teacher")];
    // They teach elsewhere, too.
    await newClass(next.caller);
    const class_id = await newClass(next.caller);
    db.put("class_member", { class_id, person_id: first.personId, role: "teacher", join_date: 0 });
    const { conversationId } = await ask(first.caller, documents.startConversation, {
      isClosedToGroup: false,
      initialMessageContent: "Welcome",
      classRecipients: [{ classId: class_id, roles: ["FAMILY"] }],
    });
    // The class's maker takes over the first teacher's conversation here, before the class is
    // deleted. What they have taken over must survive the class.
    await next.caller.post("/api/class/remove_teacher", { class_id, teacher_id: first.personId });
    followAllMembership(service);
    for (const deed of ["archive", "safe_delete"]) await next.caller.post(`/api/class/${deed}`, { class_id });
    followAllMembership(service);
    return { "what its families had written to them": await reads(next.caller, conversationId) };
  },
  "a teacher who leaves a class that a colleague deletes later": async () => {
    const [first, next, last] = [await signUp("teacher"), await signUp("teacher"), await signUp("teacher")];
    // They are colleagues elsewhere, too.
    const shared = await newClass(next.caller);
    const class_id = await newClass(last.caller);
    const join = (id: string, { personId: person_id }: Person) =>
      db.put("class_member", { class_id: id, person_id, role: "teacher", join_date: 0 });
    join(shared, last);
    for (const person of [first, next]) join(class_id, person);
    const { conversationId } = await ask(first.caller, documents.startConversation, {
      isClosedToGroup: false,
      initialMessageContent: "Welcome",
      classRecipients: [{ classId: class_id, roles: ["FAMILY"] }],
    });
    // Followed after each departure, so that the conversation is settled among those who remain
    // before the next one goes. The second teacher must lose it again when they leave in turn.
    for (const { caller, personId: teacher_id } of [first, next]) {
      await caller.post("/api/class/remove_teacher", { class_id, teacher_id });
      followAllMembership(service);
    }
    const isHidden = !(await reads(next.caller, conversationId));
    for (const deed of ["archive", "safe_delete"]) await last.caller.post(`/api/class/${deed}`, { class_id });
    // A new class of their own, and being a colleague of the last teacher elsewhere, must not give
    // the second teacher a way back into it.
    await newClass(next.caller);
    followAllMembership(service);
    return {
      "the privacy of what its families wrote later": isHidden && !(await reads(next.caller, conversationId)),
    };
  },
  "a teacher who had taken over a class, and whom a colleague lets back into its conversation": async () => {
    const [first, next, last] = [await signUp("teacher"), await signUp("teacher"), await signUp("teacher")];
    const class_id = await newClass(last.caller);
    db.change("class", { class_id, org_id: DEMO.school });
    for (const { personId: person_id } of [first, next]) {
      listTeacher(db, DEMO.school, person_id);
      db.put("class_member", { class_id, person_id, role: "teacher", join_date: 0 });
    }
    const { conversationId } = await ask(first.caller, documents.startConversation, {
      isClosedToGroup: false,
      initialMessageContent: "Welcome",
      classRecipients: [{ classId: class_id, roles: ["FAMILY"] }],
    });
    const leave = async ({ caller, personId: teacher_id }: Person) => {
      await caller.post("/api/class/remove_teacher", { class_id, teacher_id });
      followAllMembership(service);
    };
    const add = ({ personId }: Person) =>
      ask(last.caller, documents.addConversationRecipients, { conversationId, personRecipients: [personId] });
    await leave(first);
    // Counted after the second teacher has taken over. Being added by a colleague while already
    // in, and again after having left, must give the same number both times, so nothing old comes
    // up as new.
    const unread = countUnread(db, next.personId);
    await add(next);
    const isSettled = countUnread(db, next.personId) === unread;
    await leave(next);
    await add(next);
    const isSettledAgain = countUnread(db, next.personId) === unread;
    await newClass(next.caller);
    followAllMembership(service);
    return {
      "what was settled when they took over": isSettled && isSettledAgain,
      "what they read once they are back": await reads(next.caller, conversationId),
    };
  },
  "a teacher who hasn't read what a family wrote": async () => {
    const [{ personId, caller }, newcomer] = [await signUp("teacher"), await signUp("teacher")];
    const place = { ...ROOM12, role: "teacher", join_date: 0 } as const;
    db.put("class_member", { ...place, person_id: personId });
    const write = async (...roles: string[]) =>
      (
        await ask(caller, documents.startConversation, {
          isClosedToGroup: false,
          initialMessageContent: "Welcome",
          classRecipients: [{ classId: DEMO.room12, roles }],
        })
      ).conversationId as string;
    // The first conversation is closed to other teachers; the second names teachers as recipients,
    // so the demo teacher has an unread message in it from the start.
    const [conversationId, toAll] = [await write("FAMILY"), await write("FAMILY", "TEACHER")];
    const words = { conversationId, content: "She is ill this week", tempId: "1" };
    await ask(kivora.as(DEMO.family), documents.sendMessage, words);
    db.put("class_member", { ...place, person_id: newcomer.personId });
    followAllMembership(service);
    // Joining the class isn't enough to read a colleague's conversation with families, as long as
    // that colleague is there.
    const isTheirs = !(await reads(newcomer.caller, conversationId));
    const unread = countUnread(db, DEMO.teacher);
    await admin.post("/api/class/remove_teacher", { ...ROOM12, teacher_id: personId });
    followAllMembership(service);
    const isNew = (id: string) => countUnreadIn(db, DEMO.teacher, id) === 1;
    // After the removal the colleague has one new message in the conversation taken over, the
    // family's, although the welcome is in there, too. The total rises by exactly one: the message
    // to all was counted before, so 3 must become 4 and not 5.
    return {
      "its privacy while they teach there": isTheirs,
      "their colleague's eyes on it": isNew(conversationId) && countUnread(db, DEMO.teacher) === unread + 1,
      "what was new to the colleague anyway": isNew(toAll),
    };
  },
  "a class that comes back": async () => {
    const [{ personId, caller }, class_id] = [await signUp("teacher"), await newClass(priya)];
    db.change("class", { class_id, org_id: DEMO.school });
    listTeacher(db, DEMO.school, personId);
    db.put("class_member", { class_id, person_id: personId, role: "teacher", join_date: 0 });
    await priya.post("/api/class/remove_teacher", { class_id, teacher_id: personId });
    // Written after the teacher has left, and to them by name. Their reading rests on that, not on
    // the class, so archiving and restoring the class must not take it away.
    const { conversationId } = await ask(priya, documents.startConversation, {
      isClosedToGroup: false,
      initialMessageContent: "Your former teacher reads this, too",
      personRecipients: [personId],
      classRecipients: [{ classId: class_id, roles: ["FAMILY"] }],
    });
    for (const deed of ["archive", "unarchive"]) await priya.post(`/api/class/${deed}`, { class_id });
    followAllMembership(service);
    return { "what a colleague was sent after they had left it": await reads(caller, conversationId) };
  },
  "a class that was archived by mistake": async () => {
    const [parent, class_id] = [await signUp("parent"), await newClass(priya)];
    const added = await priya.post("/api/class/add_student_v2", { class_id, student_name: "Kit" });
    const child_id = added.response.person_id as string;
    db.put("family", { parent_id: parent.personId, child_id, create_date: 0 });
    await ask(parent.caller, documents.startConversation, {
      isClosedToGroup: false,
      initialMessageContent: "She is ill today",
      classRecipients: [{ classId: class_id, roles: ["TEACHER"] }],
    });
    followAllMembership(service);
    const unread = countUnread(db, DEMO.teacher);
    // Followed after each deed, so that the archived state really takes effect before it is
    // undone. The family's unread message has to be counted again in the end as it was at first.
    for (const deed of ["archive", "unarchive"]) {
      await priya.post(`/api/class/${deed}`, { class_id });
      followAllMembership(service);
    }
    return { "what a family has written to its teacher": countUnread(db, DEMO.teacher) === unread };
  },
  "a class that ends for the summer": async () => {
    const [{ personId, caller }, class_id] = [await signUp("teacher"), await newClass(priya)];
    db.change("class", { class_id, org_id: DEMO.school });
    db.put("class_member", { class_id, person_id: personId, role: "teacher", join_date: 0 });
    const { conversationId } = await ask(priya, documents.startConversation, {
      isClosedToGroup: false,
      personRecipients: [personId],
      initialMessageContent: "See you in autumn",
    });
    await priya.post("/api/class/archive", { class_id });
    followAllMembership(service);
    // Archiving is a pause and the helper goes on reading; deleting ends it. The answer is
    // therefore fetched between the two deeds and kept.
    const isRead = await reads(caller, conversationId);
    // They teach elsewhere, too.
    await newClass(caller);
    await priya.post("/api/class/safe_delete", { class_id });
    followAllMembership(service);
    return {
      "what its helper reads": isRead,
      "its end, once the class is deleted": !(await reads(caller, conversationId)),
    };
  },
  "a child whom somebody takes out by mistake, and adds again": async () => {
    const child = { ...ROOM12, student_id: "person.hana" };
    const owner = { person_id: child.student_id, giver_id: DEMO.teacher };
    // Stands for a handout that the family got before the child was taken out. The same code is
    // tried twice below: refused with 404 while the child is out, and good again once they are
    // back.
    const { code: qr_code } = classCode(service, "family", DEMO.room12, owner);
    const parent = await signUp("parent");
    const connect = () =>
      parent.caller.post("/api/class/add_parent", { ...ROOM12, child_id: child.student_id, qr_code });
    await priya.post("/api/class/remove_student", child);
    expect((await connect()).outcome).toBe(404);
    await priya.post("/api/class/add_student_v2", child);
    await connect();
    const { groups } = (await priya.get("/api/class/student_groups", ROOM12)).response;
    // The child must also be back in the group they were in, not merely in the class.
    return {
      "the family's handout": isFamilyOf(db, parent.personId, child.student_id),
      "a place in their group": JSON.stringify(groups).includes(child.student_id),
    };
  },
  "a co-teacher on leave, who comes back": async () => {
    const { personId, caller } = await signUp("teacher");
    const place = { ...ROOM12, person_id: personId, role: "teacher", join_date: 0 } as const;
    db.put("class_member", place);
    const [code] = await homeCodes(caller, DEMO.room12);
    await priya.post("/api/class/remove_teacher", { ...ROOM12, teacher_id: personId });
    // The code has to be shut during the absence; otherwise its working at the end wouldn't show
    // that the return has revived it.
    expect(await enterAtHome(code!)).toBeUndefined();
    db.put("class_member", { ...place, leave_date: null });
    return { "the children's codes": await enterAtHome(code!) };
  },
};

test.each(Object.entries(STAYING))("%s takes nothing from others", async (_, run) => {
  const left = await run();
  // The mirror image of the test for those who leave: here the names of falsy values are listed,
  // and there must be none.
  expect(Object.keys(left).filter((what) => !left[what])).toEqual([]);
});

/** Where colleagues invite each other. */
const SHARED = {
  "a class": async () => {
    // An entry starts with a new first member and returns the same four deeds for its kind of
    // place. So one test can go through classes and schools without knowing which it has.
    const first = await signUp("teacher");
    const class_id = await newClass(first.caller);
    const mail = ({ caller }: Person, to_address: string) =>
      caller.post("/api/class/send_invite_coteacher_email", { class_id, to_address });
    return {
      first,
      mail,
      copy: async ({ caller }: Person) =>
        (await caller.post("/api/class/generate_invite_coteacher_link", { class_id })).response.invite_url,
      // Answers whether the person is in afterwards, whatever the endpoint replied. Refused tokens
      // therefore give false instead of an exception.
      accept: async ({ caller, personId }: Person, link: string) => {
        const answer = { invite_to_class_id: class_id, token: link.split("/").at(-1), is_accepted: true };
        await caller.post("/api/class/process_coteacher_invitation", answer);
        return isTeacherOf(db, personId, class_id);
      },
      takeOut: ({ caller }: Person, { personId: teacher_id }: Person) =>
        caller.post("/api/class/remove_teacher", { class_id, teacher_id }),
    };
  },
  "a school": async () => {
    const first = await signUp("org_admin");
    await makeAdmin(first);
    const mail = ({ caller }: Person, to_address: string) =>
      caller.post("/api/org/send_invite_coadmin_email", { ...SCHOOL, to_address });
    return {
      first,
      mail,
      // A school's link is made for an address, a class's link isn't. The test passes the address
      // in both cases, and the class's function ignores it.
      copy: async ({ caller }: Person, admin_email: string) =>
        (await caller.post("/api/org/generate_invite_coadmin_link", { ...SCHOOL, admin_email })).response
          .invite_url,
      accept: async ({ caller, personId }: Person, link: string) => {
        const answer = { invite_to_org_id: DEMO.school, token: link.split("/").at(-1), is_accepted: true };
        await caller.post("/api/org/process_coadmin_invitation", answer);
        return administersSchool(db, personId, DEMO.school);
      },
      takeOut: ({ caller }: Person, { personId: admin_id }: Person) =>
        caller.post("/api/org/remove_admin", { ...SCHOOL, admin_id }),
    };
  },
};

test.each(Object.entries(SHARED))(
  "who is invited to %s by mail comes in after others have left, and nobody else does",
  async (_, begin) => {
    const { first, mail, copy, accept, takeOut } = await begin();
    const mailed = async (by: Person, { email }: { email: string }) => {
      await mail(by, email);
      return service.outbox.to(email)!.link!;
    };
    const newcomer = () => signUp("teacher");
    const [colleague, removed, stranger] = [await newcomer(), await newcomer(), await newcomer()];
    await accept(colleague, await mailed(first, colleague));
    const otherAddress = `other-${removed.email}`;
    // Mailed before the person is a member, and to an address that isn't theirs in the service
    // yet. It is a way back that they could have laid by before their removal.
    const older = await mailed(first, { email: otherAddress });
    await accept(removed, await mailed(first, removed));
    const [next, last, friend] = [await newcomer(), await newcomer(), await newcomer()];
    // One invitation from the first member and one from a colleague. Both are accepted much later,
    // when the one who sent it has gone.
    const [toNext, toLast] = [await mailed(first, next), await mailed(colleague, last)];
    const [toFriend, copied] = [await mailed(removed, friend), await copy(first, stranger.email)];

    await takeOut(colleague, removed);
    const renewed = await signUp("teacher", otherAddress);
    // The next one's address is taken away first and then given to the removed person, so that no
    // two accounts have it at once. It is handed back in the same manner below.
    db.change("person", { person_id: next.personId, email: null });
    db.change("person", { person_id: removed.personId, email: next.email });
    // The attempts run in the order written. The mail to the next one is tried here by two others,
    // and works for its true recipient afterwards, so a refused attempt must not use it up.
    const gains = {
      "who was removed, by an older mail to their other address": await accept(renewed, older),
      "the same, as they have taken on the next one's address": await accept(removed, toNext),
      "whom they have invited": await accept(friend, toFriend),
      "who has a copied link": await accept(stranger, copied),
      "who has somebody else's mail": await accept(stranger, toNext),
    };
    expect(Object.entries(gains).filter(([, isIn]) => isIn)).toEqual([]);
    db.change("person", { person_id: removed.personId, email: removed.email });
    db.change("person", { person_id: next.personId, email: next.email });

    const copiedLater = await copy(first, stranger.email);
    await takeOut(first, first);
    // Once the first member has gone, the link they copied is worth nothing, while the mail they
    // sent still lets its recipient in.
    expect([await accept(stranger, copiedLater), await accept(next, toNext)]).toEqual([false, true]);
    removePerson(service, colleague.personId);
    expect(await accept(last, toLast)).toBe(true);
  },
);

/**
 * Opens the same database file a second time with all schemas and closes it at once, which does
 * the work of a start without stopping the running service. Setting user_version, a number that
 * SQLite keeps for the application, to 0 makes the file pass for one of an older version.
 */
function startAnew({ isOlder }: { isOlder: boolean }) {
  if (isOlder) db.run("PRAGMA user_version = 0");
  new Database(join(service.settings.dataFolder, "kivora.sqlite"), schemas).close();
}

test("whom an older database has forgotten gets in again with the next start", async () => {
  const [parent, chief] = [await signUp("parent"), await signUp("org_admin")];
  for (const { personId } of [parent, chief]) db.remove("person_role", { person_id: personId });
  // An account with neither a role nor a place is taken for a student, which is the wrong home for
  // both of them.
  expect(await home(parent.email)).toEqual(["student"]);
  startAnew({ isOlder: true });
  // Nothing in the data tells the parent from the administrator any more, so both get both homes.
  // The order matters, as it is that of the roles at sign-in.
  expect([await home(parent.email), await home(chief.email)]).toEqual([
    ["parent", "org_admin"],
    ["parent", "org_admin"],
  ]);
});

test.each([true, false])(
  "a child whose class was deleted stays a student (older database: %s)",
  async (isOlder) => {
    const { caller } = await signUp("teacher");
    const class_id = await newClass(caller);
    const student_email = `leaver${++count}@willowbrook.test`;
    const student = { student_name: "Kit", student_email, student_password: PASSWORD };
    await caller.post("/api/class/add_student_v2", { class_id, ...student });
    // Removed straight from the database, so that no endpoint can take care of the child on the
    // way.
    db.remove("class", { class_id });
    startAnew({ isOlder });
    expect(await home(student_email)).toEqual(["student"]);
  },
);

test("codes of an older database open as long as they would today", async () => {
  const [chief, former, removed, colleague] = [
    await signUp("org_admin"),
    await signUp("teacher"),
    await signUp("teacher"),
    await signUp("teacher"),
  ];
  await makeAdmin(chief);
  listTeacher(db, DEMO.school, colleague.personId);
  const club = await newClass(former.caller);
  const added = await former.caller.post("/api/class/add_student_v2", {
    class_id: club,
    student_name: "Kit",
  });
  const place = { role: "teacher", join_date: 0 } as const;
  // The class has another teacher, and the row after this gives its maker a date of leaving. So it
  // was handed over and not abandoned.
  db.put("class_member", { ...place, class_id: club, person_id: DEMO.newTeacher });
  db.put("class_member", { ...place, class_id: club, person_id: former.personId, leave_date: 1 });
  // They have taken over from the last teacher there, and printed before that.
  db.put("class_member", { ...place, ...ROOM12, person_id: chief.personId, is_guest: true });
  for (const { personId: person_id } of [removed, colleague]) {
    db.put("class_member", { ...place, ...ROOM12, person_id, leave_date: 1 });
  }
  // The names are those of whoever gave the code. The third and fourth have left the same class on
  // the same day and differ in one thing: the school still lists the colleague.
  const codes = {
    administrator: newHomeCode(service, "person.hana", DEMO.room12, chief.personId),
    "who handed a class over": newHomeCode(service, added.response.person_id, club, former.personId),
    "whom a school has removed": newHomeCode(service, "person.hana", DEMO.room12, removed.personId),
    "who teaches another class there": newHomeCode(service, "person.hana", DEMO.room12, colleague.personId),
  };
  startAnew({ isOlder: true });
  await admin.post("/api/org/remove_admin", { ...SCHOOL, admin_id: chief.personId });
  expect(isTeacherOf(db, chief.personId, DEMO.room12)).toBe(false);
  // A code that is refused leaves an empty string in its place, so the third position below stands
  // for the removed teacher.
  const opened = Object.entries(codes).map(async ([giver, code]) => ((await enterAtHome(code)) ? giver : ""));
  expect(await Promise.all(opened)).toEqual([
    "administrator",
    "who handed a class over",
    "",
    "who teaches another class there",
  ]);
});

test("who had left a school by then reads on in it no more", async () => {
  const { personId, caller } = await signUp("teacher");
  const place = { ...ROOM12, person_id: personId, role: "teacher", join_date: 0 } as const;
  db.put("class_member", place);
  const { conversationId } = await ask(priya, documents.startConversation, {
    isClosedToGroup: false,
    personRecipients: [personId],
    initialMessageContent: "Among colleagues",
  });
  // The teacher leaves by a bare change of the row, and the recorded change is deleted next. The
  // running service thus has nothing to follow, just as with a departure from long ago, and they
  // can still read.
  db.change("class_member", { ...place, leave_date: 1 });
  db.run("DELETE FROM place_change");
  const read = async () => (await ask(caller, documents.ConversationQuery, { conversationId })).__typename;
  expect(await read()).toBe("ConversationPayload");
  // The start has to notice the old departure by itself; following then closes the conversation.
  startAnew({ isOlder: true });
  followAllMembership(service);
  expect(await read()).toBe("NotAllowed");
});
