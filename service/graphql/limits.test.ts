/*
 * Sends oversized queries to a running test service and expects refusals. A long but allowed query
 * must still be answered whole, and one socket may hold only so many subscriptions. The tests
 * share the service, so messages added in one stay for the next.
 */
import { createClient } from "graphql-ws";
import { expect, onTestFinished, test } from "vitest";
import { WebSocket } from "ws";
import { addMessage } from "../messaging/messages";
import { ask, askForAll } from "../messaging/test_messages";
import { DEMO } from "../people/demo";
import { startTestService } from "../test_service";

const { service, as, url } = await startTestService();
const CONVERSATION = "conv.bean-plants";

/**
 * Each field gets its own alias, as the limit of 50 equal fields counts aliases before names.
 */
const repeat = (count: number, field: string) =>
  `{ ${Array.from({ length: count }, (_, index) => `a${index}: ${field}`).join(" ")} }
   fragment answer on ConversationsSearchPayload { __typename }`;
const withMessages = (ofEach: string) =>
  `messagesConnection(page: { first: 1000 }) { edges { message { id ${ofEach} } } }`;

// Each case meets another limit: 2,700 fields of 13 tokens make 35,100, over 10,000; 600 of 10
// tokens stay below that but repeat one name more than 50 times; the last is short and passes
// 30,000 fields only while it is answered.
test.each([
  ["as long as a book", repeat(2700, "conversationsSearch(input: {}) { ...answer }")],
  [
    "that names one field again and again",
    `{ ${"conversationsSearch(input: {}) { __typename } ".repeat(600)} }`,
  ],
  [
    "for all messages of the conversation of each message",
    `{ conversation(input: { conversationId: "${CONVERSATION}" }) { ... on ConversationPayload { conversation {
       ${withMessages(`conversationEdge { conversation { ${withMessages("")} } }`)} } } } }`,
  ],
])("a query %s is refused, so that others are answered", async (_what, query) => {
  // Only the last case needs these: 400 messages that each lead to 400 are 160,000.
  service.db.transaction(() => {
    for (let count = 0; count < 400; count++) {
      addMessage(service, { conversationId: CONVERSATION, authorId: DEMO.family, content: "Hello!" });
    }
  });
  await expect(ask(as(DEMO.teacher), query)).rejects.toThrow(/tokens|too many parts|too much/);
});

test("what takes several turns is answered whole", async () => {
  const query = repeat(200, "conversationsSearch(input: {}) { ...answer }");
  expect(Object.keys(await askForAll(as(DEMO.teacher), query))).toHaveLength(200);
});

test("a page that listens to the same again and again is refused", async () => {
  const socket = createClient({
    url: `${url.replace("http", "ws")}/ws`,
    webSocketImpl: WebSocket,
    connectionParams: { authToken: as(DEMO.family).token },
  });
  onTestFinished(() => void socket.dispose());
  const query = "subscription { unreadMessagingCount { __typename } }";
  // Takes the first answer and leaves the subscription open, so the 31st comes while 30 still run.
  const listen = () => socket.iterate({ query }).next();
  await Promise.all(Array.from({ length: 30 }, listen));
  await expect(listen()).rejects.toMatchObject([{ message: "This page listens to too much at once." }]);
});
