/*
 * Plays the end of a school year through on a running test service and checks who can still read
 * or write in the conversations begun before. startYear makes a fresh teacher, class, child and
 * parent, start opens conversations through GraphQL, routes and table changes move people about,
 * and may reads back what one person is left with. The tests share one service and database.
 * Changes of membership take effect on conversations through followAllMembership, so its place
 * among the steps matters.
 */
import { expect, test } from "vitest";
import * as documents from "../../src/messaging/graphql/documents";
import { DEMO } from "../people/demo";
import { listTeacher } from "../people/listed_teachers";
import { addStudents } from "../people/membership";
import { startTestService, type Caller } from "../test_service";
import { ask, followAllMembership } from "./test_messages";
import { topicOf } from "./topics";

/** What families keep of a year when its class is archived, and what goes on without them. */

const kivora = await startTestService();
const { service } = kivora;
const { db } = service;
const admin = kivora.as(DEMO.schoolAdmin);
const SCHOOL = { org_id: DEMO.school };
const NEXT = "org.next";
db.put("org", { org_id: NEXT, name: "Next", create_date: 0 });
/**
 * Numbers the people, because their ids must not meet in the shared database.
 */
let count = 0;

/**
 * The class is made through the route as the teacher, and its school is then set in the table, so
 * the same teacher can get a class in either school.
 */
async function newClass(teacher_id: string, org_id: string = DEMO.school): Promise<string> {
  const made = await kivora.as(teacher_id).post("/api/class/create_class_v2", { class_name: "Owls" });
  const { class_id } = made.response.class;
  db.change("class", { class_id, org_id });
  return class_id;
}

async function startYear() {
  // The first element is evaluated first, so both ids carry the same new number: person.teacher-1
  // goes with person.parent-1.
  const [teacher_id, parent_id] = [`person.teacher-${++count}`, `person.parent-${count}`];
  for (const person_id of [teacher_id, parent_id]) {
    db.put("person", { person_id, display_name: "Lou", create_date: 0 });
  }
  listTeacher(db, DEMO.school, teacher_id);
  const class_id = await newClass(teacher_id);
  const added = await admin.post("/api/class/add_student_v2", { class_id, student_name: `Kit ${count}` });
  const child_id = added.response.person_id as string;
  db.put("family", { parent_id, child_id, create_date: 0 });
  return { teacher_id, class_id, child_id, parent_id };
}
type Year = Awaited<ReturnType<typeof startYear>>;

async function start(who: Caller, recipients: object): Promise<string> {
  const words = { isClosedToGroup: false, initialMessageContent: "Hello!", ...recipients };
  return (await ask(who, documents.startConversation, words)).conversationId;
}
const toFamilies = (...classes: string[]) => ({
  classRecipients: classes.map((classId) => ({ classId, roles: ["FAMILY"] })),
});

/**
 * A conversation that comes back as null gives "-", one without the right to reply "read", and
 * else it is "write". The question is asked as this person, so two people can get different
 * answers for the same id.
 */
async function may(who: string, conversationId: string): Promise<string> {
  const { conversation } = await ask(kivora.as(who), documents.ConversationQuery, { conversationId });
  return !conversation ? "-" : conversation.permissions.canReply ? "write" : "read";
}

/**
 * Follows the membership at once; changes made after this need a call of their own.
 */
async function archive(class_id: string): Promise<void> {
  await admin.post("/api/class/archive", { class_id });
  followAllMembership(service);
}

/**
 * Only adds: the child also stays in the class it was in, archived or not.
 */
const goTo = async ({ child_id }: Year, class_id: string) => addStudents(service, class_id, [child_id]);
const takeOut = ({ child_id: student_id }: Year, class_id: string) =>
  admin.post("/api/class/remove_student", { class_id, student_id });

// Each row gives the words for the title, what the parent may do in three conversations, a step
// after archiving and sometimes one before it. The three results are for the teacher's
// conversation with the class, the teacher's with the parent and the office's with the parent, so
// "read read write" means that only the office can still be answered.
test.each<[string, expected: string, next: (year: Year) => unknown, before?: (year: Year) => unknown]>([
  ["it is summer", "read read read", () => {}],
  [
    "the child has the same teacher again",
    "read write write",
    async (year) => goTo(year, await newClass(year.teacher_id)),
  ],
  [
    "the child has another teacher there",
    "read read write",
    async (year) => goTo(year, await newClass(DEMO.teacher)),
  ],
  [
    "its teacher has left the school",
    "read read write",
    async (year) => {
      await admin.post("/api/org/remove_teacher_from_school_and_classes", { ...SCHOOL, ...year });
      await goTo(year, await newClass(DEMO.teacher));
    },
  ],
  [
    "the child changes schools, and classes there",
    "read read read",
    async (year) => {
      const classes = [await newClass(DEMO.teacher, NEXT), await newClass(DEMO.teacher, NEXT)];
      for (const id of classes) await goTo(year, id);
      // Lets the service take in both new classes first, so that leaving one of them is a step of
      // its own while the child is still in the other.
      followAllMembership(service);
      await takeOut(year, classes[0]!);
    },
  ],
  [
    "the school archives all who are in no class",
    "read read read",
    () => admin.post("/api/org/bulk_archive_students", { ...SCHOOL, count_only: false }),
  ],
  ["the class is restored", "write write write", (year) => admin.post("/api/class/unarchive", year)],
  ["the class is deleted", "- - -", (year) => admin.post("/api/class/safe_delete", year)],
  [
    "the parent is taken out of the family",
    "- - -",
    (year) => admin.post("/api/class/remove_parent", { ...year, student_id: year.child_id }),
  ],
  ["the child had left before", "- - -", () => {}, (year) => takeOut(year, year.class_id)],
])("once a class is archived, and %s, its families %s", async (_, expected, next, before) => {
  const year = await startYear();
  const teacher = kivora.as(year.teacher_id);
  const personRecipients = [year.parent_id];
  // The order has to match the three words of a row.
  const [toClass, ofTeacher, ofOffice] = [
    await start(teacher, toFamilies(year.class_id)),
    await start(teacher, { personRecipients }),
    await start(admin, { personRecipients }),
  ];
  const all = async () => {
    const each = [toClass, ofTeacher, ofOffice].map((talk) => may(year.parent_id, talk));
    return (await Promise.all(each)).join(" ");
  };
  // Without this, a conversation that never allowed writing could pass for one that was closed.
  expect(await all()).toBe("write write write");
  await before?.(year);
  await archive(year.class_id);
  await next(year);
  // What the step after archiving has changed is still to be taken in.
  followAllMembership(service);
  expect(await all()).toBe(expected);
  // Nobody writes to somebody who can't answer.
  const others = [await may(year.teacher_id, ofTeacher), await may(DEMO.schoolAdmin, ofOffice)];
  // The conversation with the whole class is left out by slice(1). For "read write write" both
  // sides are [true, true]; "read" and "-" both count as false, so this says nothing about whether
  // staff can still read.
  expect(others.map((can) => can === "write")).toEqual(
    expected
      .split(" ")
      .slice(1)
      .map((can) => can === "write"),
  );
});

test("a family keeps its conversations while the child's classes are closed to families", async () => {
  const year = await startYear();
  const talk = await start(kivora.as(year.teacher_id), { personRecipients: [year.parent_id] });
  const classes = [year.class_id, await newClass(DEMO.teacher)];
  const open = (parent_access: boolean) => {
    for (const class_id of classes) db.change("class", { class_id, settings: { parent_access } });
  };
  open(false);
  await goTo(year, classes[1]!);
  // Runs while both classes are closed, since that is when the family could lose the conversation.
  // Nothing is followed after they open, so the right to write has to be there without another
  // run.
  followAllMembership(service);
  open(true);
  expect(await may(year.parent_id, talk)).toBe("write");
});

test("a family with another child at the school hears when it can't write to a teacher any more, and when it can again", async () => {
  const { teacher_id, class_id, parent_id } = await startYear();
  // The second child's class stays in use throughout, which keeps the parent connected to the
  // school while the first child's class is archived.
  const other = await startYear();
  db.put("family", { parent_id, child_id: other.child_id, create_date: 0 });
  const talk = await start(kivora.as(teacher_id), { personRecipients: [parent_id] });
  // For a colleague nothing changes, however many there are.
  await start(kivora.as(teacher_id), { personRecipients: [parent_id, DEMO.coteacher] });
  followAllMembership(service);
  const told: string[] = [];
  const people = [parent_id, teacher_id];
  // The colleague is listened for as well, so that a needless update to them would show in the
  // comparison.
  for (const id of [...people, DEMO.coteacher])
    service.events.on(topicOf("conversationUpdates", id), () => told.push(id));
  for (const [change, expected] of [
    ["archive", "read"],
    ["unarchive", "write"],
  ]) {
    // Otherwise what was told in the first round could satisfy the second.
    told.length = 0;
    await admin.post(`/api/class/${change}`, { class_id });
    followAllMembership(service);
    expect(await Promise.all(people.map((id) => may(id, talk)))).toEqual([expected, expected]);
    // As sets, these compare who was told and not how often.
    expect(new Set(told)).toEqual(new Set(people));
  }
});

test("what goes on with others after a class is archived goes on without its families", async () => {
  const { teacher_id, class_id, parent_id } = await startYear();
  const [teacher, next] = [kivora.as(teacher_id), await newClass(teacher_id)];
  // Gets no further message, and so shows what the other two would have kept without one.
  const silent = await start(teacher, toFamilies(class_id, next));
  const talks = [
    await start(teacher, toFamilies(class_id, next)),
    await start(teacher, { personRecipients: [parent_id, DEMO.coteacher] }),
  ];
  const all = () => Promise.all([silent, ...talks].map((talk) => may(parent_id, talk)));
  await archive(class_id);
  expect(await all()).toEqual(["read", "read", "read"]);
  let gone = 0;
  service.events.on(topicOf("removeConversation", parent_id), () => gone++);
  // Until here the parent can read these two; the next message is what takes them away.
  for (const conversationId of talks) {
    const sent = await ask(teacher, documents.sendMessage, { conversationId, content: "Next", tempId: "1" });
    expect(sent.messageId).toBeTruthy();
  }
  expect(await all()).toEqual(["read", "-", "-"]);
  expect(gone).toBe(2);
  // Archives the second class, and the first once more; neither may bring back a conversation that
  // is gone.
  for (const id of [next, class_id]) await archive(id);
  expect(await all()).toEqual(["read", "-", "-"]);
});

test("what somebody has left as a teacher doesn't come back when their own child's class is archived", async () => {
  const [{ teacher_id, class_id }, own] = [await startYear(), await startYear()];
  // Makes the teacher a parent too, so that archiving this child's class concerns the same person
  // in another role.
  db.put("family", { parent_id: teacher_id, child_id: own.child_id, create_date: 0 });
  const talk = await start(kivora.as(teacher_id), toFamilies(class_id));
  await admin.post("/api/class/remove_teacher", { class_id, teacher_id });
  await archive(own.class_id);
  expect(await may(teacher_id, talk)).toBe("-");
});

test("among last year's teachers a family reads on, and writes where somebody is whom it could ask today", async () => {
  const year = await startYear();
  const { teacher_id, class_id, parent_id } = year;
  db.put("class_member", { class_id, person_id: DEMO.coteacher, role: "teacher", join_date: 0 });
  const startWith = (...more: string[]) =>
    start(kivora.as(teacher_id), { personRecipients: [parent_id, DEMO.coteacher, ...more] });
  const talks = [await startWith(), await startWith(DEMO.schoolAdmin)];
  await archive(class_id);
  await goTo(year, await newClass(DEMO.teacher));
  followAllMembership(service);
  const all = (who: string) => Promise.all(talks.map((talk) => may(who, talk)));
  // The child now has another teacher, so in these conversations only the school admin, who is in
  // the second, is still somebody to ask. reachesStaff below draws the same line.
  expect(await all(parent_id)).toEqual(["read", "write"]);
  expect(await all(teacher_id)).toEqual(["write", "write"]);
  const tell = (conversationId: string) =>
    ask(kivora.as(parent_id), documents.ConversationQuery, { conversationId });
  const told = await Promise.all(talks.map(tell));
  expect(told.map(({ conversation }) => conversation.reachesStaff)).toEqual([false, true]);
});

test("teachers whose own child was in their archived class write on to families whom they know from another", async () => {
  const [year, own] = [await startYear(), await startYear()];
  const { teacher_id, class_id, parent_id } = year;
  const last = await newClass(teacher_id);
  db.put("family", { parent_id: teacher_id, child_id: own.child_id, create_date: 0 });
  await goTo(own, last);
  const talk = await start(kivora.as(teacher_id), { personRecipients: [parent_id] });
  await archive(last);
  await goTo(year, await newClass(DEMO.teacher));
  // The child leaves a class that was not archived, so it is not an archived class of the child's
  // that keeps this conversation open.
  await takeOut(year, class_id);
  followAllMembership(service);
  expect([await may(teacher_id, talk), await may(parent_id, talk)]).toEqual(["write", "write"]);
});
