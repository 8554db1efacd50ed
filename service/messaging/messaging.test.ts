/*
 * Tests messaging from outside, against one running service that all tests in the file share.
 * Queries go through ask over HTTP, subscriptions through a graphql-ws client, and the last test
 * also speaks the socket protocol by hand. What one test stores stays for those after it, so the
 * exact counts in the first test depend on its running before a message is added.
 */
import { once } from "node:events";
import { createClient } from "graphql-ws";
import { expect, test } from "vitest";
import { WebSocket } from "ws";
import { DEMO } from "../people/demo";
import { startTestService } from "../test_service";
import { addMessage } from "./messages";

const kivora = await startTestService();
const { service, url } = kivora;
const CONVERSATION = "conv.bean-plants";

/** As the page does: no subprotocol is asked for. */
class PlainSocket extends WebSocket {
  constructor(address: string) {
    // graphql-ws hands the subprotocol to the constructor as a second argument; taking only the
    // address drops it.
    super(address);
  }
}

function socketOf(authToken?: string) {
  // Replacing the first "http" turns http into ws and https into wss. Without retries a refused
  // connection reaches the caller at once instead of being tried again.
  return createClient({
    url: `${url.replace("http", "ws")}/ws`,
    webSocketImpl: PlainSocket,
    connectionParams: { authToken },
    retryAttempts: 0,
  });
}

async function ask(caller: typeof kivora.visitor, query: string) {
  const reply = await caller.fetch("/kv2_gql", {
    method: "POST",
    headers: { "content-type": "application/json; charset=utf-8" },
    body: JSON.stringify({ query, variables: {} }),
  });
  // Gives the data of a successful reply, or else the bare status, such as 403. Errors beside the
  // data are not looked at, so a refusal has to show in the data itself.
  return reply.ok ? ((await reply.json()) as { data: any }).data : reply.status;
}

test("a person sees their own conversations and unread messages", async () => {
  const query = `{
    getCount(input: {field: "messaging"}) { ... on CountPayload { count } }
    person(input: {}) { ... on PersonPayload { person { conversationsConnection { edges {
      ... on ConversationRecipientEdge { conversation { id readStatus { unreadCount }
        messagesConnection { edges { message { content } } } } }
      ... on ConversationClassesEdge { classId roles } } } } } }
  }`;
  const { getCount, person } = await ask(kivora.as(DEMO.teacher), query);
  // The count covers all of the teacher's conversations, while unreadCount below belongs to the
  // first one alone.
  expect(getCount.count).toBe(4);
  const { conversation } = person.person.conversationsConnection.edges[0];
  expect(conversation.readStatus.unreadCount).toBe(1);
  expect(conversation.messagesConnection.edges[0].message.content).toContain("dinner");
  // A pending family is let in and gets an empty list; a visitor without a login gets no data at
  // all, only the status.
  const nobody = await ask(kivora.as(DEMO.pendingFamily), query);
  expect(nobody.person.person.conversationsConnection.edges).toEqual([]);
  expect(await ask(kivora.visitor, query)).toBe(403);
});

test("who may write to whom", async () => {
  const query = (id: string) =>
    `{ person(input: {personId: "${id}"}) { __typename ... on Error { errorCode }
       ... on PersonPayload { person { canMessageUserForType } } } }`;
  // An empty list means that the person may be looked up but not written to. A string is the error
  // code for somebody who may not be looked up or doesn't exist.
  const cases: [who: string, whom: string, answer: string[] | string][] = [
    [DEMO.teacher, "person.felix", ["CONVERSATION", "ANNOUNCEMENT"]],
    [DEMO.teacher, DEMO.family, ["CONVERSATION", "ANNOUNCEMENT"]],
    [DEMO.family, DEMO.teacher, ["CONVERSATION"]],
    [DEMO.family, "person.felix", []],
    [DEMO.family, "person.yusuf", "NotAllowed"],
    [DEMO.pendingFamily, DEMO.teacher, "NotAllowed"],
    [DEMO.teacher, "person.nobody", "NotFound"],
  ];
  for (const [who, whom, answer] of cases) {
    const { person } = await ask(kivora.as(who), query(whom));
    // Both names are part of the comparison, so a failure shows which case it was. An empty list
    // isn't nullish, so ?? keeps it and doesn't fall through to the error code.
    expect([who, whom, person.person?.canMessageUserForType ?? person.errorCode]).toEqual([
      who,
      whom,
      answer,
    ]);
  }
});

test("a class's device learns nothing of other children's families", async () => {
  const query = `{ person(input: {personId: "person.amara"}) { ... on PersonPayload {
    person { displayName parents { children { displayName } } } } } }`;
  const { person } = (await ask(kivora.asClass(DEMO.room12, "person.felix"), query)).person;
  expect(person).toEqual({ displayName: "Amara Okonkwo-Featherstone", parents: [] });
  // The same query from a teacher does find a parent with two children, so the empty list above
  // comes from who asks, not from absent data.
  const siblings = (await ask(kivora.as(DEMO.coteacher), query)).person.person.parents[0].children;
  expect(siblings).toHaveLength(2);
});

test("a new message reaches the person's socket once, and nobody else's", async () => {
  const subscription = (personId: string) => ({
    query: `subscription ($personId: PersonID!) { newMessages(input: {personId: $personId}) {
      __typename ... on NewMessage { tempId message { content conversationEdge { conversation { id } } } } } }`,
    variables: { personId },
  });
  const socket = socketOf(kivora.as(DEMO.family).token);
  const mine = socket.iterate<any>(subscription(DEMO.family));
  const others = socket.iterate<any>(subscription(DEMO.teacher));
  // The family's own token asks for the teacher's messages. The refusal arrives as a first result,
  // not as a broken connection.
  expect((await others.next()).value.data.newMessages.__typename).toBe("NotAllowed");
  const first = mine.next();
  // An event sent before the service listens for this person would be lost, and the test would
  // wait in vain.
  await expect.poll(() => service.events.listenerCount(`newMessages ${DEMO.family}`)).toBe(1);
  const message = { conversationId: CONVERSATION, authorId: DEMO.teacher, content: "Day 12!", tempId: "a" };
  // Both calls carry the temporary id "a", so the second finds the first one's row and returns the
  // same id.
  expect(addMessage(service, message).message_id).toBe(addMessage(service, message).message_id);
  expect((await first).value.data.newMessages).toEqual({
    __typename: "NewMessage",
    tempId: "a",
    message: { content: "Day 12!", conversationEdge: { conversation: { id: CONVERSATION } } },
  });
  await mine.return!();
  // Ending the subscription must also take its listener off the service's events, or they would
  // pile up.
  await expect.poll(() => service.events.listenerCount(`newMessages ${DEMO.family}`)).toBe(0);
  await socket.dispose();
});

test("a socket needs a valid token and closes with it", async () => {
  // The promise settles only through the error callback, which receives the close event with its
  // code.
  const refused = await new Promise((done) => {
    socketOf("wrong").subscribe({ query: "subscription { x }" }, { next() {}, complete() {}, error: done });
  });
  expect(refused).toMatchObject({ code: 4403 });

  const caller = kivora.as(DEMO.family);
  const socket = new PlainSocket(`${url.replace("http", "ws")}/ws`);
  await once(socket, "open");
  socket.send(JSON.stringify({ type: "connection_init", payload: { authToken: caller.token } }));
  // The first message is the answer to connection_init; the ping has to wait for it.
  await once(socket, "message");
  socket.send(JSON.stringify({ type: "ping" }));
  expect(String((await once(socket, "message"))[0])).toContain("pong");
  // Listening starts before the logout, so that the close can't slip by unnoticed.
  const closed = once(socket, "close");
  await caller.post("/api/auth/logout");
  // The close event passes the code first and the reason second. Logging out gives the same code
  // as a wrong token.
  expect((await closed)[0]).toBe(4403);
});
