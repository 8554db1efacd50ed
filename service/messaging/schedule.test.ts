/*
 * Runs scheduled messages through a started server: people schedule, cancel and read with GraphQL
 * documents, while the tests change the service's database and clock directly where they need to.
 * Time passes by replacing service.now, after which a test polls until the server has sent what
 * fell due. Server, data folder and clock are shared, so the order of the tests matters: hours
 * passed, members removed and messages sent in one are still there for the next.
 */
import { mkdtemp, rm } from "node:fs/promises";
import { tmpdir } from "node:os";
import { join } from "node:path";
import { afterAll, expect, test, vi } from "vitest";
import * as documents from "../../src/messaging/graphql/documents";
import { DEMO } from "../people/demo";
import { startServer, type RunningService } from "../server";
import { startSession } from "../sessions";
import { Caller } from "../test_service";
import { DEMO_CONVERSATIONS } from "./demo";
import { sendDueMessages } from "./schedule";
import { ask } from "./test_messages";

const dataFolder = await mkdtemp(join(tmpdir(), "kivora-schedule-"));
let running: RunningService;
/**
 * One session for each person and server. A caller is bound to the server it was made with, so
 * restart has to empty this map.
 */
const callers = new Map<string, Caller>();
/**
 * The old server stops before the next one opens the same folder, so what the new one knows of
 * earlier requests comes from there. On the first call there is nothing to stop yet.
 */
async function restart(): Promise<void> {
  await running?.stop();
  running = await startServer({ port: 0, dataFolder });
  callers.clear();
}
const as = (personId: string) => {
  const caller =
    callers.get(personId) ?? new Caller(running, startSession(running.service, { personId, method: "" }));
  callers.set(personId, caller);
  return caller;
};
await restart();
afterAll(async () => {
  await running.stop();
  await rm(dataFolder, { recursive: true, force: true });
});

const HOUR = 3600;
/**
 * Counts from the service's clock, not the machine's, so that a time stays in the future after
 * passHours. The service counts seconds and Date milliseconds.
 */
const at = (seconds: number) => new Date((running.service.now() + seconds) * 1000).toISOString();
/**
 * Wraps the clock in place at the moment, so calls add up: 3 hours and then 2 make 5. The old
 * function is taken out first, or the new one would call itself forever. Nothing is sent by this
 * alone, hence the polling afterwards.
 */
const passHours = (hours: number) => {
  const { now } = running.service;
  running.service.now = () => now() + hours * HOUR;
};
const open = async (personId: string, conversationId: string) =>
  (await ask(as(personId), documents.ConversationQuery, { conversationId })).conversation;
const textsIn = (conversation: any) =>
  conversation.messagesConnection.edges.map(({ message }: any) => message.content);

test("a scheduled conversation begins for the others with its first message, even after a restart", async () => {
  // The time is worked out once, since both requests must carry the same one to count as the same
  // message.
  const variables = {
    personRecipients: [DEMO.family],
    isClosedToGroup: false,
    content: "Good morning!",
    scheduledTime: at(2 * HOUR),
  };
  const { scheduledMessage } = await ask(as(DEMO.teacher), documents.scheduleMessage, variables);
  const { conversationId, id } = scheduledMessage;
  // A lost reply: the page sends it once more.
  const again = await ask(as(DEMO.teacher), documents.scheduleMessage, variables);
  expect(again.scheduledMessageId).toBe(id);
  // Until its first message goes out, the conversation exists for its author alone.
  expect(await open(DEMO.family, conversationId)).toBeUndefined();
  const { scheduledMessagesConnection } = await open(DEMO.teacher, conversationId);
  expect(scheduledMessagesConnection.edges).toHaveLength(1);

  await restart();
  // Only after the restart, because the changed clock belongs to the service that was running. The
  // message, due after 2 hours, is then an hour late.
  passHours(3);
  await expect.poll(async () => (await open(DEMO.family, conversationId)) !== undefined).toBe(true);
  expect(textsIn(await open(DEMO.family, conversationId))).toEqual(["Good morning!"]);
  expect((await open(DEMO.teacher, conversationId)).scheduledMessagesConnection.edges).toEqual([]);
  // Sending removes the scheduled row but stores its id as the message's temp_id. That is how a
  // late cancel is told from a repeated one, which would succeed.
  const { errorCode } = await ask(as(DEMO.teacher), documents.cancelScheduledMessage, {
    scheduledMessageId: id,
  });
  expect(errorCode).toBe("ScheduledMessageSendTimeTooClose");
});

test("scheduled messages come in pages, the earliest first, and can be taken back until the last minute", async () => {
  const conversationId = DEMO_CONVERSATIONS.scheduled;
  const cancel = async (scheduledMessageId: string) =>
    ask(as(DEMO.teacher), documents.cancelScheduledMessage, { scheduledMessageId });
  const { scheduledMessagesConnection: first } = await open(DEMO.teacher, conversationId);
  // The sixth character is the number that tells these messages apart. A page holds five, so the
  // sixth message needs the cursor.
  expect(first.edges.map(({ scheduledMessage }: any) => scheduledMessage.content[5])).toEqual([
    "1",
    "2",
    "3",
    "4",
    "5",
  ]);
  expect(first.pageInfo.hasNextPage).toBe(true);
  const { conversation } = await ask(as(DEMO.teacher), documents.ConversationScheduledMessagesPageQuery, {
    conversationId,
    cursor: first.pageInfo.endCursor,
  });
  expect(conversation.scheduledMessagesConnection.edges).toHaveLength(1);
  expect((await open(DEMO.student, conversationId)).scheduledMessagesConnection.edges).toEqual([]);

  expect((await cancel("smsg.week-2")).isCanceled).toBe(true);
  const { scheduled_time } = running.service.db.get<{ scheduled_time: number }>(
    "SELECT scheduled_time FROM scheduled_message WHERE scheduled_message_id = 'smsg.week-1'",
  )!;
  // Thirty seconds ahead lies within the last 60, in which a message can't be taken back. From
  // here the clock stands still except where passHours moves it on.
  running.service.now = () => scheduled_time - 30;
  expect((await cancel("smsg.week-1")).errorCode).toBe("ScheduledMessageSendTimeTooClose");
});

test("what came since a message was scheduled is still new to its author", async () => {
  const conversationId = DEMO_CONVERSATIONS.direct;
  const say = (who: string, content: string) =>
    ask(as(who), documents.sendMessage, { conversationId, content, tempId: content });
  const unread = async () => (await open(DEMO.teacher, conversationId)).readStatus.unreadCount;
  await say(DEMO.teacher, "Hello!");
  const scheduledTime = at(HOUR);
  await ask(as(DEMO.teacher), documents.scheduleMessage, {
    conversationId,
    content: "Later!",
    scheduledTime,
  });
  await say(DEMO.family, "One more thing");
  // The newest message comes first, so index 0 shows when the scheduled one has arrived.
  passHours(2);
  // Others may be due, too, and a busy machine sends one at a time.
  await expect.poll(async () => textsIn(await open(DEMO.teacher, conversationId))[0]).toBe("Later!");
  expect(await unread()).toBe(1);
  // Unlike the scheduled message, one sent by hand marks what came before it as read.
  await say(DEMO.teacher, "Yes?");
  expect(await unread()).toBe(0);
});

test("a conversation whose only message is taken back is gone", async () => {
  const { scheduledMessage } = await ask(as(DEMO.teacher), documents.scheduleMessage, {
    personRecipients: [DEMO.coteacher],
    content: "Never mind",
    scheduledTime: at(HOUR),
  });
  // Two tabs may show it.
  for (let tab = 0; tab < 2; tab++) {
    const variables = { scheduledMessageId: scheduledMessage.id };
    const { isCanceled } = await ask(as(DEMO.teacher), documents.cancelScheduledMessage, variables);
    // The second round finds neither a scheduled row nor a sent message with this id, and that
    // counts as canceled too.
    expect(isCanceled).toBe(true);
  }
  const { conversationId } = scheduledMessage;
  expect((await ask(as(DEMO.teacher), documents.ConversationQuery, { conversationId })).errorCode).toBe(
    "NotFound",
  );
});

test("what isn't sent after all waits for its author, who reads why", async () => {
  const scheduleFor = async (variables: object) => {
    const words = { content: "See you on Monday", scheduledTime: at(HOUR) };
    const reply = await ask(as(DEMO.teacher), documents.scheduleMessage, { ...words, ...variables });
    return reply.scheduledMessage;
  };
  const archived = await scheduleFor({ conversationId: DEMO_CONVERSATIONS.announcement });
  const lost = await scheduleFor({ conversationId: DEMO_CONVERSATIONS.direct });
  await ask(as(DEMO.teacher), documents.updateConversationReplies, {
    conversationId: archived.conversationId,
    repliesEnabled: false,
  });
  // Taken out only after scheduling, which is itself refused to those without the right. The
  // teacher stays out of this conversation for the tests below.
  running.service.db.remove("conversation_person", {
    conversation_id: lost.conversationId,
    person_id: DEMO.teacher,
  });
  const deleted = await scheduleFor({ conversationId: DEMO_CONVERSATIONS.scheduled });
  // As an owner the colleague may cancel a message of somebody else, but the row is then kept with
  // the refusal DELETED instead of being removed.
  const colleague = { conversation_id: deleted.conversationId, person_id: DEMO.coteacher, is_owner: 1 };
  running.service.db.put("conversation_person", colleague);
  await ask(as(DEMO.coteacher), documents.cancelScheduledMessage, { scheduledMessageId: deleted.id });
  passHours(2);
  const unsent = async (personId: string) => (await ask(as(personId), documents.unsentMessages)).messages;
  await expect.poll(async () => (await unsent(DEMO.teacher)).length).toBe(3);
  expect(await unsent(DEMO.teacher)).toMatchObject([
    { scheduledMessage: { id: archived.id, content: "See you on Monday" }, refusal: "ARCHIVED" },
    { scheduledMessage: { id: lost.id, content: "See you on Monday" }, refusal: "NOT_ALLOWED" },
    { scheduledMessage: { id: deleted.id, content: "See you on Monday" }, refusal: "DELETED" },
  ]);
  expect(await unsent(DEMO.coteacher)).toEqual([]);
  // The time of these messages is long past, but the last-minute limit holds only for those
  // without a refusal. Canceled by their author, the rows go for good.
  for (const { id } of [archived, lost, deleted]) {
    await ask(as(DEMO.teacher), documents.cancelScheduledMessage, { scheduledMessageId: id });
  }
  expect(await unsent(DEMO.teacher)).toEqual([]);
});

test("a new conversation begins without whoever its author couldn't write to any more", async () => {
  const { db } = running.service;
  const schedule = async (...personRecipients: string[]) => {
    const words = { content: "Felix has a new address", scheduledTime: at(HOUR) };
    const reply = await ask(as(DEMO.teacher), documents.scheduleMessage, { ...words, personRecipients });
    return reply.scheduledMessage;
  };
  // Words and time are equal, yet the recipients are part of what identifies a new conversation,
  // so these become two. When due, the first loses one of two people and goes out; the second
  // would lose its only one and is refused.
  const [toBoth, toHim] = [await schedule(DEMO.family, DEMO.family2), await schedule(DEMO.family2)];
  // He still has a child in another class of the school.
  db.remove("family", { parent_id: DEMO.family2, child_id: "person.amara" });
  passHours(2);
  await expect.poll(async () => (await open(DEMO.family, toBoth.conversationId)) !== undefined).toBe(true);
  expect(await open(DEMO.family2, toBoth.conversationId)).toBeUndefined();
  const { messages } = await ask(as(DEMO.teacher), documents.unsentMessages);
  expect(messages).toMatchObject([
    { scheduledMessage: { id: toHim.id }, recipients: ["Kwame Okonkwo"], refusal: "NOT_ALLOWED" },
  ]);
});

test("what many have written for the same hour goes out in turns, in which others are answered", () => {
  const { service } = running;
  let time = 0;
  // Each reading of the clock is 40 ms later, so a round starting at 40 reads 80 after its first
  // message. That exceeds its 30 ms, and it ends there.
  const clock = vi.spyOn(performance, "now").mockImplementation(() => (time += 40));
  // Second 1 is long past, so these come before anything else that is due. They go straight into
  // the table because scheduling refuses a past time.
  const message = { conversation_id: DEMO_CONVERSATIONS.direct, author_id: DEMO.teacher, scheduled_time: 1 };
  for (const content of ["1", "2", "3"]) {
    service.db.put("scheduled_message", { scheduled_message_id: `smsg.${content}`, content, ...message });
  }
  // The count falls when a message is sent and also when it is kept with a refusal, so this
  // measures the pace of the rounds, not delivery. Nothing is awaited in between, so no other
  // round can slip in.
  const left = [1, 2, 3].map(() => {
    sendDueMessages(service);
    return service.db.count(
      "SELECT count(*) FROM scheduled_message WHERE scheduled_time = 1 AND refusal IS NULL",
    );
  });
  clock.mockRestore();
  expect(left).toEqual([2, 1, 0]);
});
