/*
 * Checks whose conversations an administrator may read in the audit views, for which days, and
 * what they may change there. Requests go through `ask` as one of the demo people, while some
 * states are written straight to the database. The tests share one service and run in order, so
 * what one leaves behind, such as a removed message or a new member, is still there for the next.
 * The test that ends a class membership therefore puts it back.
 */
import { expect, test } from "vitest";
import { AUDIT_DOCUMENTS } from "../../src/messaging/audit/audit_documents";
import * as documents from "../../src/messaging/graphql/documents";
import { DEMO } from "../people/demo";
import { startTestService, type Caller } from "../test_service";
import { DEMO_CONVERSATIONS } from "./demo";
import { addMessage } from "./messages";
import { ask, followAllMembership } from "./test_messages";

const kivora = await startTestService();
const admin = kivora.as(DEMO.schoolAdmin);

/** As the page writes dates: in local time, with its offset. */
const day = (daysAgo: number) =>
  new Date(Date.now() - (daysAgo * 24 + 5) * 3_600_000).toISOString().replace(/\..*/, "-05:00");
/**
 * It ends a day ahead, so that messages written during the tests fall within it. `range(29)` thus
 * spans 30 days and is accepted, while `range(32)` spans 33 and exceeds the limit of 31 days and
 * an hour.
 */
const range = (days: number) => ({ startTime: day(days), endTime: day(-1) });
const room12 = { classId: DEMO.room12, ...range(29) };
const rosa = { personId: DEMO.family, orgId: DEMO.school, ...range(29) };

test("administrators read what people of their school write, and nobody else does", async () => {
  // The subject is checked before the days, so the case with too long a span needs a class that
  // the administrator may read: otherwise it would end in NotAllowed. NotFound is for a person who
  // isn't at the school, asked for by somebody who does administer it.
  const cases: [caller: Caller, kind: "class" | "person", variables: object, answer: string][] = [
    [admin, "class", room12, "Class Audit View for Room 12"],
    [admin, "person", rosa, "Audit View for Rosa Marchetti"],
    [kivora.as(DEMO.districtAdmin), "class", room12, "Class Audit View for Room 12"],
    [kivora.as(DEMO.teacher), "class", room12, "NotAllowed"],
    [admin, "class", { ...room12, classId: DEMO.harbour }, "NotAllowed"],
    [admin, "person", { ...rosa, orgId: DEMO.school2 }, "NotAllowed"],
    [admin, "person", { ...rosa, personId: DEMO.newTeacher }, "NotFound"],
    [admin, "class", { ...room12, ...range(32) }, "InvalidArgument"],
  ];
  for (const [caller, kind, variables, answer] of cases) {
    const { description, errorCode } = await ask(caller, AUDIT_DOCUMENTS[kind].list, { ...variables });
    // The variables stand on both sides so that a failure shows which case it was.
    expect([variables, description ?? errorCode]).toEqual([variables, answer]);
  }
});

test("an audit shows the class's own conversations of these days, and leaves no trace in them", async () => {
  const idsOf = (view: any) => view.conversationsConnection.conversations.map(({ id }: any) => id);
  const ofRoom12 = idsOf(await ask(admin, AUDIT_DOCUMENTS.class.list, room12));
  // The newest conversation comes first, so the order counts here as well.
  expect(ofRoom12.slice(0, 2)).toEqual([DEMO_CONVERSATIONS.direct, DEMO_CONVERSATIONS.announcement]);
  expect(ofRoom12).not.toContain(DEMO_CONVERSATIONS.large);
  const ofRosa = idsOf(await ask(admin, AUDIT_DOCUMENTS.person.list, rosa));
  expect(ofRosa).toContain(DEMO_CONVERSATIONS.direct);
  expect(ofRosa).not.toContain(DEMO_CONVERSATIONS.teachers);

  const conversationId = DEMO_CONVERSATIONS.direct;
  const { message_id: messageId } = addMessage(kivora.service, {
    conversationId,
    authorId: DEMO.family,
    content: "Forget it.",
  });
  await ask(kivora.as(DEMO.family), documents.removeMessage, { messageId });
  // With a `conversationId` the view picks the conversation by its id instead of by its days, but
  // the class must still be one that the administrator may read.
  const view = await ask(admin, AUDIT_DOCUMENTS.class.conversation, { ...room12, conversationId });
  const [conversation] = view.conversationsConnection.conversations;
  // An auditor looks in without taking part: they can't reply or mark anything as read, yet they
  // can turn off replies.
  expect(conversation.permissions).toMatchObject({
    canReply: false,
    canUpdateReadStatus: false,
    canTurnOffReplies: true,
  });
  // The first edge is the message that was just removed. It comes back empty, and its words are
  // found in the action that changed it.
  const [{ message }] = conversation.messagesConnection.edges;
  expect(message).toMatchObject({ content: "", isRemoved: true, permissions: { canRemove: false } });
  expect(message.changedActionsConnection.edges[0].changedAction.message.content).toBe("Forget it.");
  // These days replace those of `room12`. The first case keeps its end, tomorrow, and holds just
  // the removed message. The second covers ten days long ago: the conversation is still returned,
  // with no messages in it.
  const daysWithMessages = [
    [{ startTime: day(0.5) }, 1],
    [{ startTime: day(300), endTime: day(290) }, 0],
  ] as const;
  for (const [days, count] of daysWithMessages) {
    const variables = { ...room12, ...days, conversationId };
    const { conversationsConnection } = await ask(admin, AUDIT_DOCUMENTS.class.conversation, variables);
    expect(conversationsConnection.conversations[0].messagesConnection.edges).toHaveLength(count);
  }
  // Outside the audit view the same conversation stays closed to an administrator who isn't a
  // member.
  expect((await ask(admin, documents.ConversationQuery, { conversationId })).errorCode).toBe("NotAllowed");

  const archive = { conversationId, repliesEnabled: false };
  expect((await ask(admin, documents.updateConversationReplies, archive)).conversation.isArchived).toBe(true);
  // Also as a member who owns nothing there.
  kivora.service.db.put("conversation_person", {
    conversation_id: conversationId,
    person_id: DEMO.schoolAdmin,
  });
  // The administrator is a member from here on, and owns nothing there. The right to reopen must
  // still come from administering the school.
  const reopen = { conversationId, repliesEnabled: true };
  expect((await ask(admin, documents.updateConversationReplies, reopen)).conversation.isArchived).toBe(false);
  const stranger = await ask(kivora.as(DEMO.twoSchools), documents.updateConversationReplies, archive);
  expect(stranger.__typename).toBe("NotAllowed");
});

test("whom the school lists is audited without a class, too, with what they wrote while they had one", async () => {
  const { service } = kivora;
  // Only this membership is ended, and nothing is changed in Rosa's own rows. She must still be
  // found at the school, or the view would answer NotFound.
  const place = { class_id: DEMO.room12, person_id: "person.felix", role: "student" } as const;
  service.db.change("class_member", { ...place, leave_date: service.now() });
  followAllMembership(service);
  const view = await ask(admin, AUDIT_DOCUMENTS.person.list, rosa);
  // Put back before the expectation, so that a failure there doesn't leave the class changed for
  // the tests that follow.
  service.db.change("class_member", { ...place, leave_date: null });
  followAllMembership(service);
  expect(view.conversationsConnection.conversations.map(({ id }: any) => id)).toContain(
    DEMO_CONVERSATIONS.direct,
  );
});

test("what somebody writes at another school is read there", async () => {
  const { service } = kivora;
  const conversation_id = "conv.elsewhere";
  service.db.put("conversation", {
    conversation_id,
    author_id: DEMO.twoSchools,
    create_date: 1,
    last_updated: 1,
  });
  // One of the two belongs to the administrator's school, but that alone doesn't make the
  // conversation the school's. The other is the person whom the first test didn't find there, and
  // no class is attached that could tie it to the school.
  for (const person_id of [DEMO.twoSchools, DEMO.newTeacher]) {
    service.db.put("conversation_person", { conversation_id, person_id });
  }
  const { message_id: messageId } = addMessage(service, {
    conversationId: conversation_id,
    authorId: DEMO.twoSchools,
    content: "Between us.",
  });
  const archive = { conversationId: conversation_id, repliesEnabled: false };
  expect((await ask(admin, documents.updateConversationReplies, archive)).__typename).toBe("NotAllowed");
  // The message is also asked for by its own id, since refusing the conversation would mean little
  // if its messages could be read one by one.
  const query = "query($input: MessageInput!) { message(input: $input) { __typename } }";
  expect((await ask(admin, query, { input: { messageId } })).__typename).toBe("NotAllowed");
});
