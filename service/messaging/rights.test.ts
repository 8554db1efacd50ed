/*
 * Checks who may read, write, start and change conversations by sending GraphQL documents as
 * various demo people and comparing short outcomes. One service and its database serve all the
 * tests, so what a test changes is still there for the next one. Several therefore put settings,
 * blocks and passwords back at their end, and a test that fails halfway can upset those after it.
 * Messages that are only needed as a starting point are written with addMessage, past the GraphQL
 * documents.
 */
import { createClient } from "graphql-ws";
import { expect, onTestFinished, test } from "vitest";
import { WebSocket } from "ws";
import * as documents from "../../src/messaging/graphql/documents";
import { DEMO } from "../people/demo";
import { newHomeCode } from "../people/home_codes";
import { Caller, startTestService } from "../test_service";
import { DEMO_CONVERSATIONS } from "./demo";
import { addMessage } from "./messages";
import { ask } from "./test_messages";

const kivora = await startTestService();
const { service } = kivora;
/**
 * The names follow the order of the ids: a teacher, her co-teacher, a parent, and a teacher who
 * belongs to two schools. Changing one list without the other would silently swap the callers.
 */
const [priya, jonas, rosa, aiko] = [DEMO.teacher, DEMO.coteacher, DEMO.family, DEMO.twoSchools].map((id) =>
  kivora.as(id),
) as [Caller, Caller, Caller, Caller];

/**
 * Boils an answer down to one word that a table can hold. An error code comes first, a type that
 * ends in Payload becomes "yes", and anything else shows its type name, so that an unexpected
 * answer can be read in the failure.
 */
async function outcome(caller: Caller, document: string, variables: object): Promise<string> {
  const { __typename, errorCode } = await ask(caller, document, { ...variables });
  return errorCode ?? (__typename.endsWith("Payload") ? "yes" : __typename);
}

/**
 * Counts from the moment of the call, and a negative number gives a time in the past: soon(60) is
 * an hour ahead, soon(-1) a minute ago.
 */
const soon = (minutes: number) => new Date(Date.now() + minutes * 60_000).toISOString();

test("who may do what in a group of the teacher's", async () => {
  // Whoever starts a conversation owns it. The co-teacher and the parent come in as plain members,
  // and the fourth caller stays outside, which gives the table its four columns.
  const { conversationId } = await ask(priya, documents.startConversation, {
    isClosedToGroup: false,
    personRecipients: [DEMO.coteacher, DEMO.family],
    initialMessageContent: "Who helps on Friday?",
  });
  // Writes a new message for each attempt. With a single one, the parent would try to remove what
  // the teacher has just removed, and the answer would no longer be about rights.
  const by = (authorId: string) =>
    addMessage(service, { conversationId, authorId, content: "I do!" }).message_id;
  // Gives fixed variables the same shape as those that must be made anew for each caller, so that
  // the loop can call either.
  const inIt = (more: object) => () => ({ conversationId, ...more });
  // Goes up with each attempt to write, so the four callers send under the tempIds "0" to "3".
  let turn = 0;
  // The order of these entries is part of the test, as each works on what the earlier ones left
  // behind. People are added before they are removed, the co-teacher is made an owner before that
  // is revoked, and the conversation is archived last and then opened again. An entry put in
  // between can change the answers of those below it.
  const deeds: Record<string, [document: string, variables: () => object]> = {
    read: [documents.ConversationQuery, inIt({})],
    write: [documents.sendMessage, () => ({ conversationId, content: "Hello", tempId: String(turn++) })],
    "mark as read": [
      documents.updateConvReadStatus,
      () => ({ conversationId, lastSeenMessageId: by(DEMO.teacher), seenMessageCount: 1 }),
    ],
    hide: [documents.updateConversationVisibility, inIt({ isHidden: true })],
    "edit the family's message": [
      documents.editMessage,
      () => ({ messageId: by(DEMO.family), content: "I don't." }),
    ],
    "remove the family's message": [documents.removeMessage, () => ({ messageId: by(DEMO.family) })],
    "read the family's message": [documents.MessageItemQuery, () => ({ messageId: by(DEMO.family) })],
    label: [documents.updateConversationLabel, inIt({ label: "Friday" })],
    "add people": [documents.addConversationRecipients, inIt({ personRecipients: [DEMO.family2] })],
    "remove people": [documents.removeConversationRecipients, inIt({ personRecipients: [DEMO.family2] })],
    "add an owner": [
      documents.updateConversationPersonOwner,
      inIt({ userId: DEMO.coteacher, ownershipRevoked: false }),
    ],
    "remove an owner": [
      documents.updateConversationPersonOwner,
      inIt({ userId: DEMO.coteacher, ownershipRevoked: true }),
    ],
    "change its type": [documents.updateConversationIsClosedToGroup, inIt({ isClosedToGroup: false })],
    schedule: [
      documents.scheduleMessage,
      () => ({ conversationId, content: "Now!", scheduledTime: soon(60) }),
    ],
    archive: [documents.updateConversationReplies, inIt({ repliesEnabled: false })],
    unarchive: [documents.updateConversationReplies, inIt({ repliesEnabled: true })],
  };
  const table: Record<string, string[]> = {};
  // Deed by deed, the callers take their turns in the order of the columns, so the owner's attempt
  // has already taken effect when the others make theirs.
  for (const [deed, [document, variables]] of Object.entries(deeds)) {
    table[deed] = [];
    for (const caller of [priya, jonas, rosa, aiko]) {
      const answer = await outcome(caller, document, variables());
      table[deed].push(answer === "NotAllowed" ? "no" : answer);
    }
  }
  // The co-teacher's "yes" under "add an owner" comes from that order: the teacher has made him an
  // owner one call earlier. Under "remove an owner" she goes first again and takes it from him, so
  // his own attempt is refused. In "label", which comes before both, he is still a plain member.
  expect(table).toEqual({
    // The owner, another teacher, a parent, and a teacher who isn't part of it.
    read: ["yes", "yes", "yes", "no"],
    write: ["yes", "yes", "yes", "no"],
    "mark as read": ["yes", "yes", "yes", "no"],
    hide: ["yes", "yes", "yes", "no"],
    "edit the family's message": ["no", "no", "yes", "no"],
    "remove the family's message": ["yes", "no", "yes", "no"],
    "read the family's message": ["yes", "yes", "yes", "no"],
    label: ["yes", "no", "no", "no"],
    "add people": ["yes", "no", "no", "no"],
    "remove people": ["yes", "no", "no", "no"],
    "add an owner": ["yes", "yes", "no", "no"],
    "remove an owner": ["yes", "no", "no", "no"],
    "change its type": ["yes", "no", "no", "no"],
    schedule: ["yes", "no", "no", "no"],
    archive: ["yes", "no", "no", "no"],
    unarchive: ["yes", "no", "no", "no"],
  });
});

test("families lead what they have begun, but silence no teacher there", async () => {
  const { conversationId } = await ask(rosa, documents.startConversation, {
    isClosedToGroup: false,
    personRecipients: [DEMO.teacher, DEMO.coteacher],
    initialMessageContent: "Felix won't wear his coat.",
  });
  // With this the teacher has written in the conversation, while the co-teacher hasn't. The first
  // can't be taken out below, the second can.
  const { message_id } = addMessage(service, { conversationId, authorId: DEMO.teacher, content: "Again?" });
  const { conversation } = await ask(rosa, documents.ConversationQuery, { conversationId });
  // Of the three people one may be removed. Being the owner doesn't give the parent that right
  // over everybody.
  expect(conversation.peopleConnection.edges.map(({ canBeRemoved }: any) => canBeRemoved)).toEqual([
    false,
    false,
    true,
  ]);
  const change = (document: string, more: object) => outcome(rosa, document, { conversationId, ...more });
  const setType = (isClosedToGroup: boolean) =>
    change(documents.updateConversationIsClosedToGroup, { isClosedToGroup });
  const people = (id: string) => ({ personRecipients: [id] });
  // In a conversation closed to the group only owners write, so this change would silence the
  // teachers. Removing a teacher or her message is refused in the same way.
  expect(await setType(true)).toBe("NotAllowed");
  expect(await change(documents.removeConversationRecipients, people(DEMO.teacher))).toBe("NotAllowed");
  expect(await outcome(rosa, documents.removeMessage, { messageId: message_id })).toBe("NotAllowed");

  // Naming somebody who already takes part is no error.
  expect(await change(documents.addConversationRecipients, people(DEMO.coteacher))).toBe("yes");
  // One from before.
  service.db.change("conversation", { conversation_id: conversationId, is_closed_to_group: 1 });
  // The row was closed directly in the database, as the parent couldn't have done it herself.
  // Opening it is allowed to her, since that gives the others their voice back.
  expect(await setType(false)).toBe("yes");
  expect(await change(documents.removeConversationRecipients, people(DEMO.coteacher))).toBe("yes");
});

test("only owners write in an announcement, and its readers don't see each other", async () => {
  const conversationId = DEMO_CONVERSATIONS.announcement;
  // Gathers what a caller is shown of the same announcement, with lists reduced to ids or lengths,
  // so that the owner's view and a reader's can be compared side by side.
  const view = async (caller: Caller) => {
    const { conversation } = await ask(caller, documents.ConversationQuery, { conversationId });
    return {
      canReply: conversation.permissions.canReply,
      people: conversation.peopleConnection.edges.map(({ personId }: { personId: string }) => personId),
      readers: conversation.readConnection.edges.length,
      families: conversation.classesConnection.edges[0].class.familyIds.length,
      members: conversation.membersCount,
    };
  };
  const message = addMessage(service, { conversationId, authorId: DEMO.teacher, content: "Read this." });
  // Two parents report that they have read the message. Without them the owner's list of readers
  // couldn't be told from the empty one that a parent gets.
  const read = { conversationId, lastSeenMessageId: message.message_id, seenMessageCount: 4 };
  for (const caller of [rosa, kivora.as(DEMO.family2)])
    await ask(caller, documents.updateConvReadStatus, read);
  expect(await view(priya)).toEqual({
    canReply: true,
    people: [DEMO.teacher],
    readers: 2,
    families: 2,
    members: 11,
  });
  // The parent still learns that there are eleven members, but not who they are. Even her own id
  // is missing from familyIds, whereas in the test about classes further down she does find
  // herself: a conversation that hides its readers hides all of them.
  expect(await view(rosa)).toEqual({
    canReply: false,
    people: [DEMO.teacher],
    readers: 0,
    families: 0,
    members: 11,
  });
  const answer = { conversationId, content: "Thanks!", tempId: "1" };
  expect(await outcome(rosa, documents.sendMessage, answer)).toBe("NotAllowed");
});

test("teachers who come with their class write in its announcement, others who are named only read it", async () => {
  // The class is invited for its families alone. Its teachers come along nevertheless, which is
  // what the co-teacher's right to write rests on.
  const classRecipients = [{ classId: DEMO.room12, roles: ["FAMILY"] }];
  const { conversationId } = await ask(priya, documents.startConversation, {
    isClosedToGroup: true,
    personRecipients: [DEMO.coteacher, DEMO.family],
    classRecipients,
    initialMessageContent: "The museum opens at nine.",
  });
  const write = (caller: Caller, id: string) =>
    outcome(caller, documents.sendMessage, { conversationId: id, content: "Bring a coat.", tempId: "1" });
  // Both are named as people too, so being named can't be what makes the difference. The parent
  // belongs to the class as well, but as family.
  expect([await write(jonas, conversationId), await write(rosa, conversationId)]).toEqual([
    "yes",
    "NotAllowed",
  ]);

  // The same co-teacher, this time without the class. He is refused at first, and once the class
  // has been added he may write, under the same tempId that was refused before.
  const { conversationId: later } = await ask(priya, documents.startConversation, {
    isClosedToGroup: true,
    personRecipients: [DEMO.coteacher],
    initialMessageContent: "For you first.",
  });
  expect(await write(jonas, later)).toBe("NotAllowed");
  const recipients = { conversationId: later, personRecipients: [DEMO.coteacher], classRecipients };
  await ask(priya, documents.addConversationRecipients, recipients);
  expect(await write(jonas, later)).toBe("yes");
});

test("schools say who may start a conversation", async () => {
  const start = (caller: Caller, personId: string, isClosedToGroup = false) =>
    outcome(caller, documents.startConversation, {
      isClosedToGroup,
      personRecipients: [personId],
      initialMessageContent: "Hello",
    });
  // Replaces the school's settings as a whole. A key that a case leaves out is therefore back at
  // its default, and nothing of the case before lingers.
  const setSchool = (settings: object) =>
    service.db.run("UPDATE org SET settings = @settings WHERE org_id = @school", {
      settings: JSON.stringify(settings),
      school: DEMO.school,
    });
  // An empty object stands for the defaults. Under these a parent reaches the teacher of her child
  // but not another teacher of the school, and the teacher reaches no student outside her classes.
  // The pairs with the same people then show a single setting turning the answer round, such as
  // ALL_STUDENTS for the student who was out of reach.
  const cases: [settings: object, caller: Caller, personId: string, answer: string][] = [
    [{}, rosa, DEMO.teacher, "yes"],
    // She teaches at the school, but not Felix.
    [{}, rosa, DEMO.twoSchools, "NotAllowed"],
    [{ families_can_msg_enum: "ALL_TEACHERS_ADMINS" }, rosa, DEMO.twoSchools, "yes"],
    [{ families_can_msg_enum: "NONE" }, rosa, DEMO.teacher, "NotAllowed"],
    [{}, rosa, DEMO.family2, "NotAllowed"],
    [{}, priya, "person.obi", "NotAllowed"],
    [{ teachers_can_msg_students_enum: "ALL_STUDENTS" }, priya, "person.obi", "yes"],
    [{ teachers_can_msg_students_enum: "NONE" }, priya, "person.felix", "NotAllowed"],
    [{ admins_can_msg_enum: "ALL_TEACHERS_ADMINS" }, kivora.as(DEMO.schoolAdmin), DEMO.family, "NotAllowed"],
    [{}, kivora.as(DEMO.schoolAdmin), DEMO.family, "yes"],
    [{}, kivora.as(DEMO.newTeacher), DEMO.teacher, "NotAllowed"],
    [{}, priya, "person.nobody", "NotFound"],
  ];
  // What the class had chosen before it came to the school counts no more.
  const room12 = { class_id: DEMO.room12, settings: { families_can_msg_enum: "NONE" } };
  // The class forbids families to write while its school allows it. The first case expects "yes"
  // all the same, so it fails if the class's own choice is still heeded.
  service.db.change("class", room12);
  for (const [settings, caller, personId, answer] of cases) {
    setSchool(settings);
    // Settings and person stand on both sides only so that a failure tells which case it was.
    expect([settings, personId, await start(caller, personId)]).toEqual([settings, personId, answer]);
  }
  // Outside a school the class's own choice counts again, and NONE refuses the parent. The line
  // after the check puts the class back into its school and clears that choice, on which the rest
  // of the test depends.
  service.db.change("class", { ...room12, org_id: null });
  expect(await start(rosa, DEMO.teacher)).toBe("NotAllowed");
  service.db.change("class", { ...room12, org_id: DEMO.school, settings: { families_can_msg_enum: null } });
  // Asks without a person's id and gets the viewer, the only one for whom canInitiateConversations
  // can be true.
  const mayStartAny = async () => {
    const { person } = await ask(
      priya,
      "{ person(input: {}) { ... on PersonPayload { person { canInitiateConversations } } } }",
    );
    return person.canInitiateConversations;
  };
  // With students and families ruled out, colleagues are left. One kind of person within reach is
  // enough for canInitiateConversations to be true.
  setSchool({ teachers_can_msg_students_enum: "NONE", teachers_can_msg_families_enum: "NONE" });
  expect([await start(priya, "person.felix", true), await start(priya, DEMO.coteacher, true)]).toEqual([
    "NotAllowed",
    "yes",
  ]);
  expect(await mayStartAny()).toBe(true);
  setSchool({
    teachers_can_msg_students_enum: "NONE",
    teachers_can_msg_families_enum: "NONE",
    teachers_can_msg_teachers_admins_enum: "NONE",
  });
  // Whole classes are told all the same, with those who teach them.
  const toClass = {
    isClosedToGroup: true,
    personRecipients: [DEMO.coteacher],
    classRecipients: [{ classId: DEMO.room12, roles: ["STUDENT"] }],
    initialMessageContent: "Hello",
  };
  // All three settings say NONE now, yet the announcement to a class goes through, and the
  // co-teacher, who teaches it, may be named along with it. canInitiateConversations is false even
  // so, which means that it doesn't speak for announcements to whole classes.
  expect(await outcome(priya, documents.startConversation, toClass)).toBe("yes");
  expect(await mayStartAny()).toBe(false);
  // Later tests start conversations with students and parents again, so the defaults have to be
  // back.
  setSchool({});
});

test("refusals tell what is wrong, and a corrected message comes with the same name", async () => {
  const conversationId = DEMO_CONVERSATIONS.direct;
  // All but one of these attempts carry the same tempId, and the last of them succeeds. A refusal
  // must not use the id up, or the corrected message would be lost as a repetition.
  const send = (content: string, more = {}) =>
    outcome(rosa, documents.sendMessage, { conversationId, content, tempId: "corrected", ...more });
  expect(await send("You stupid bean")).toBe("MessageContentContainsBadWords");
  expect(await send("See https://rude.test/joke")).toBe("MessageContentContainsBadWords");
  // Five characters times 1001 make 5,005. The long tempId two checks further on has 5,000 and is
  // refused for another reason, as an invalid argument.
  expect(await send("bean ".repeat(1001))).toBe("MessageContentTooLarge");
  expect(await send(" \n")).toBe("InvalidArgument");
  expect(await send("Hello", { tempId: "long ".repeat(1000) })).toBe("InvalidArgument");
  expect(await send("A picture", { itemId: "item.nobody" })).toBe("NotFound");
  // Takes an item that exists but isn't the parent's, to tell NotAllowed from the NotFound of an
  // item that doesn't exist.
  const { item_id } = service.db.get<{ item_id: string }>(
    "SELECT item_id FROM item WHERE is_listed LIMIT 1",
  )!;
  expect(await send("Somebody else's picture", { itemId: item_id })).toBe("NotAllowed");
  expect(await send("You lovely bean")).toBe("yes");

  // The ids are made up from numbers. That the answer is TooManyRecipients and not NotFound shows
  // that the crowd is counted before anybody in it is looked up.
  const crowd = Array.from({ length: 301 }, (_, index) => `person.${index}`);
  const start = { isClosedToGroup: false, initialMessageContent: "All of you!" };
  expect(await outcome(priya, documents.startConversation, { ...start, personRecipients: crowd })).toBe(
    "TooManyRecipients",
  );
  // Without recipients of either sort there is nobody to write to, which is an invalid argument
  // and not a question of rights.
  expect(await outcome(priya, documents.startConversation, start)).toBe("InvalidArgument");
  const toStranger = { ...start, personRecipients: [DEMO.newTeacher] };
  const { debugMessage } = await ask(rosa, documents.startConversation, toStranger);
  expect(debugMessage).toBe("You can't start this with one of these people.");
  const schedule = (minutes: number) =>
    outcome(priya, documents.scheduleMessage, {
      conversationId,
      content: "Later",
      scheduledTime: soon(minutes),
    });
  // A time that has passed and one that is too near have codes of their own. Four minutes are too
  // few and six are enough, so the shortest wait lies between them; the distance to both sides
  // leaves room for the time that the test itself takes.
  expect(await schedule(-1)).toBe("ScheduledMessageScheduledTimeInPast");
  expect(await schedule(4)).toBe("ScheduledMessageScheduledTimeTooClose");
  expect(await schedule(6)).toBe("yes");
});

test("somebody who is blocked reads on, but can't answer", async () => {
  const conversationId = DEMO_CONVERSATIONS.direct;
  const block = (isBlocked: boolean) =>
    ask(priya, documents.updateUserBlockStatus, { userId: DEMO.family, isBlocked });
  // The tempId is random because the same text is sent twice, once while blocked and once
  // afterwards, and the two are to count as separate messages.
  const answer = () =>
    outcome(rosa, documents.sendMessage, {
      conversationId,
      content: "Hello?",
      tempId: String(Math.random()),
    });
  await block(true);
  expect((await ask(priya, documents.blockedUsers)).person.blockUsersConnection.edges).toContainEqual({
    blockedPersonId: DEMO.family,
  });
  // The block takes away the right to write in what the two share, but not the right to read it.
  expect(await outcome(rosa, documents.ConversationQuery, { conversationId })).toBe("yes");
  expect(await answer()).toBe("NotAllowed");
  // Nor begin anew what nobody would read. Staff can, and a colleague may be among the readers.
  const begin = (caller: Caller, ...personRecipients: string[]) =>
    outcome(caller, documents.startConversation, {
      isClosedToGroup: false,
      personRecipients,
      initialMessageContent: "Hello?",
    });
  // The teacher would be the only reader, and she has blocked the parent. With the co-teacher as a
  // second reader the same start is allowed, though the block still holds.
  expect(await begin(rosa, DEMO.teacher)).toBe("NotReadByAnybody");
  expect(await begin(rosa, DEMO.teacher, DEMO.coteacher)).toBe("yes");
  await ask(priya, documents.updateUserBlockStatus, { userId: DEMO.coteacher, isBlocked: true });
  // A blocked colleague may begin even where the one who blocked him is the only recipient, unlike
  // the parent above.
  expect(await begin(jonas, DEMO.teacher)).toBe("yes");
  await ask(priya, documents.updateUserBlockStatus, { userId: DEMO.coteacher, isBlocked: false });
  await block(false);
  // The answer goes through once the block is lifted, so the refusal came from the block and left
  // nothing behind in the conversation.
  expect(await answer()).toBe("yes");
  // Students can't block their teachers, and nobody somebody of whom they know nothing but the id.
  for (const [caller, userId] of [
    [kivora.as("person.felix"), DEMO.teacher],
    [kivora.as(DEMO.newTeacher), DEMO.family],
    [rosa, DEMO.student],
  ] as const) {
    expect(await outcome(caller, documents.updateUserBlockStatus, { userId, isBlocked: true })).toBe(
      "NotAllowed",
    );
  }
});

test("of a class everybody finds those whom they may know of", async () => {
  const members = "className studentIds familyIds teacherIds";
  // Reaches the class by way of the teacher's profile, so that each caller looks at the same class
  // and only their own standing in it changes the lengths. The class is picked by its name from
  // those that come back.
  const membersFor = async (caller: Caller) => {
    const query = `query ($personId: PersonID!) { person(input: { personId: $personId }) {
      ... on PersonPayload { person { teaches { ${members} } } } } }`;
    const { person } = await ask(caller, query, { personId: DEMO.teacher });
    const found = person.teaches.find(({ className }: { className: string }) => className === "Room 12");
    return [found.studentIds.length, found.familyIds.length, found.teacherIds.length];
  };
  // The co-teacher sees the whole class: eight students, two parents and two teachers. The student
  // gets the same apart from the parents, of whom none is shown.
  expect(await membersFor(jonas)).toEqual([8, 2, 2]);
  expect(await membersFor(kivora.as("person.felix"))).toEqual([8, 0, 2]);
  // Felix and herself.
  expect(await membersFor(rosa)).toEqual([1, 1, 2]);
});

test("nobody else is let into what two people have written to each other", async () => {
  const conversationId = DEMO_CONVERSATIONS.direct;
  const add = { conversationId, personRecipients: [DEMO.coteacher] };
  // The teacher is refused although she may add people to a group of her own, as the first test
  // shows. What differs is that this conversation is between two people.
  expect(await outcome(priya, documents.addConversationRecipients, add)).toBe("NotAllowed");
});

test("a class's device opens the messages of that class, and nothing that a password guards", async () => {
  const felix = "person.felix";
  // Puts the student into a second class, with another teacher. Only so can the test tell the
  // messages of the device's class from his others.
  service.db.put("class_member", { class_id: DEMO.harbour, person_id: felix, role: "student", join_date: 1 });
  const start = async (teacher: Caller, recipients: object) =>
    (
      await ask(teacher, documents.startConversation, {
        isClosedToGroup: false,
        initialMessageContent: "Hello!",
        ...recipients,
      })
    ).conversationId as string;
  const wholeClass = (classId: string) => ({ classRecipients: [{ classId, roles: ["STUDENT"] }] });
  // Two pairs: to a whole class and to the student alone, once from a teacher of the device's
  // class and once from a teacher of the other one.
  const conversations = {
    "to the class": await start(priya, wholeClass(DEMO.room12)),
    "to him": await start(priya, { personRecipients: [felix] }),
    "to his other class": await start(aiko, wholeClass(DEMO.harbour)),
    "to him, by a teacher there": await start(aiko, { personRecipients: [felix] }),
  };
  // Returns the names of the conversations that the caller can read, and checks along the way that
  // reading, writing and being listed agree. If one of the three were granted without the others,
  // the test would fail here, before the lists below are compared.
  const readable = async (caller: Caller) => {
    // Asking for changes since 1970 leaves no conversation out because of its age.
    const { conversationsConnection } = await ask(caller, documents.existingConversations, {
      updatedSince: new Date(0).toISOString(),
    });
    const listed = conversationsConnection.edges.map(
      (edge: { conversation: { id: string } }) => edge.conversation.id,
    );
    const found = [];
    for (const [name, conversationId] of Object.entries(conversations)) {
      const read = await outcome(caller, documents.ConversationQuery, { conversationId });
      const answer = { conversationId, content: "Hi!", tempId: name };
      const written = await outcome(caller, documents.sendMessage, answer);
      // The answer for writing is compared with the one for reading, so both have to be "yes" or
      // fail with the same code. The name is there to tell the conversations apart in a failure.
      expect([name, read, written]).toEqual([name, read, read]);
      expect(listed.includes(conversationId)).toBe(read === "yes");
      if (read === "yes") found.push(name);
    }
    return found;
  };
  const device = kivora.asClass(DEMO.room12, felix);
  // Signed in as himself the student reads all four, so what the device lacks next is due to the
  // device and not to the conversations.
  expect(await readable(kivora.as(felix))).toEqual(Object.keys(conversations));
  expect(await readable(device)).toEqual(["to the class", "to him"]);
  // The limit holds outside messaging as well: the other class answers 403, and the account lists
  // only the class of the device.
  const other = await device.get("/api/class/info_v2", { class_id: DEMO.harbour });
  const { response } = await device.get("/api/auth/auth_or_class_user_info");
  expect([other.outcome, response.auth_user.attends_ids]).toEqual([403, [DEMO.room12]]);
  // The device was opened before the password was set, and the same session loses what was written
  // to the student alone. The message to the whole class stays. Afterwards the password is taken
  // away again for the tests that follow.
  service.db.change("person", { person_id: felix, password_hash: "salt:key" });
  expect(await readable(device)).toEqual(["to the class"]);
  service.db.change("person", { person_id: felix, password_hash: undefined });
});

const NOAH = "person.noah";

// Each row gives a way to sign in and an event that ends it while a page is listening. The first
// closes the membership by a leave date, the second gives the student the role of a teacher.
test.each<[who: string, listener: () => Caller | Promise<Caller>, end: () => void]>([
  [
    "a child's place on the device of a class",
    () => kivora.asClass(DEMO.room12, NOAH),
    () => service.db.change("class_member", { class_id: DEMO.room12, person_id: NOAH, leave_date: 2 }),
  ],
  [
    "a sign-in at home",
    async () => {
      // Goes the way of a real sign-in, from a new code to the token in the response, since it is
      // that session which has to end.
      const class_code = newHomeCode(service, NOAH, DEMO.room12);
      const { response } = await kivora.visitor.post("/api/auth/join_class/class_code", { class_code });
      return new Caller(kivora, response.user_token);
    },
    () => service.db.put("person_role", { person_id: NOAH, role: "teacher" }),
  ],
])("%s ends for pages that listen, too", async (_who, listener, end) => {
  // Both rows use the same person, so he is set up anew each time. The null in leave_date matters,
  // as the first row has ended the membership with a date.
  service.db.remove("person", { person_id: NOAH });
  service.db.put("person", { person_id: NOAH, display_name: "Noah", create_date: 1 });
  service.db.put("class_member", {
    class_id: DEMO.room12,
    person_id: NOAH,
    role: "student",
    join_date: 1,
    leave_date: null,
  });
  const { conversationId } = await ask(priya, documents.startConversation, {
    isClosedToGroup: false,
    personRecipients: [NOAH],
    initialMessageContent: "Hello!",
  });
  // Replacing "http" turns https into wss as well. Without retries the client gives the closed
  // connection straight to the iterator instead of trying to connect again, and the last check
  // depends on seeing it.
  const socket = createClient({
    url: `${kivora.url.replace("http", "ws")}/ws`,
    webSocketImpl: WebSocket,
    retryAttempts: 0,
    connectionParams: { authToken: (await listener()).token, classCodeStudentId: NOAH },
  });
  onTestFinished(() => void socket.dispose());
  const messages = socket.iterate({
    query: `subscription { newMessages(input: { personId: "${NOAH}" }) { ... on NewMessage { message { content } } } }`,
  });
  const heard = messages.next();
  const say = (content: string) => addMessage(service, { conversationId, authorId: DEMO.teacher, content });
  // A subscription takes a moment to reach the server. If "First" were published before anybody
  // listened there, it would be lost and the test would wait in vain.
  await expect.poll(() => service.events.listenerCount(`newMessages ${NOAH}`)).toBe(1);
  say("First");
  expect(await heard).toMatchObject({ value: { data: { newMessages: { message: { content: "First" } } } } });
  end();
  say("Second");
  // The first message has shown that the stream works, so this failure is due to end(). Instead of
  // "Second" the iterator must throw with the close code 4403.
  await expect(messages.next()).rejects.toMatchObject({ code: 4403 });
});

test("a device that a whole class shares opens nobody's messages", async () => {
  const start = { isClosedToGroup: false, initialMessageContent: "Well done!" };
  await ask(priya, documents.startConversation, { ...start, personRecipients: ["person.felix"] });
  await ask(jonas, documents.startConversation, { ...start, personRecipients: ["person.obi"] });
  const unread = async (caller: Caller) => (await ask(caller, documents.messagingCounts)).count;
  // On the device of the first class the student finds his message, on that of the third room the
  // other student finds none. The check in between, with him signed in as himself, proves that
  // there is something to find and that 0 isn't just an empty mailbox.
  expect(await unread(kivora.asClass(DEMO.room12, "person.felix"))).toBeGreaterThan(0);
  expect(await unread(kivora.as("person.obi"))).toBeGreaterThan(0);
  expect(await unread(kivora.asClass(DEMO.room3, "person.obi"))).toBe(0);
  // Nor does any device of a class open those of an adult who learns there.
  const person_id = DEMO.newTeacher;
  // The adult gets a message first and then joins the class as a student. Signed in, the message
  // counts as unread, but the device of the class shows 0, although the same device opens messages
  // for the student above.
  await ask(priya, documents.startConversation, { ...start, personRecipients: [person_id] });
  service.db.put("class_member", { class_id: DEMO.room12, person_id, role: "student", join_date: 1 });
  expect(await unread(kivora.as(person_id))).toBeGreaterThan(0);
  expect(await unread(kivora.asClass(DEMO.room12, person_id))).toBe(0);
});
