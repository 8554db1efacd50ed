/*
 * Tests conversations as the page uses them: `ask` and `askForAll` send its documents, `listen`
 * subscribes over a WebSocket, and the database or `addMessage` is used directly for what happens
 * elsewhere. The tests share one service with its demo data, and what one writes is there for the
 * next. Their order therefore matters: the first expects exact lists, and a later one needs a
 * person whom an earlier one made. In each test that listens, the subscription has to stand before
 * the change that it shall hear of.
 */
import { createClient } from "graphql-ws";
import { afterAll, expect, test } from "vitest";
import { WebSocket } from "ws";
import * as documents from "../../src/messaging/graphql/documents";
import { addStudent } from "../people/membership";
import { DEMO } from "../people/demo";
import { startTestService, type Caller } from "../test_service";
import { DEMO_CONVERSATIONS } from "./demo";
import { addMessage } from "./messages";
import { ask, askForAll } from "./test_messages";

const kivora = await startTestService();
const { service } = kivora;
/**
 * `map` gives an array of unknown length; the cast makes it three callers, so that none of them is
 * possibly undefined.
 */
const [priya, jonas, rosa] = [DEMO.teacher, DEMO.coteacher, DEMO.family].map((id) => kivora.as(id)) as [
  Caller,
  Caller,
  Caller,
];
/**
 * One socket for each caller, shared by all their subscriptions and closed after the last test.
 */
const sockets = new Map<Caller, ReturnType<typeof createClient>>();
afterAll(() => {
  for (const socket of sockets.values()) void socket.dispose();
});

/** Answers the next thing that a subscription of the page hears. */
async function listen(caller: Caller, document: string, variables: Record<string, unknown> = {}) {
  let socket = sockets.get(caller);
  if (!socket) {
    const url = `${kivora.url.replace("http", "ws")}/ws`;
    socket = createClient({ url, webSocketImpl: WebSocket, connectionParams: { authToken: caller.token } });
    sockets.set(caller, socket);
  }
  // Taken before subscribing, so that the wait below can see the service begin to listen.
  const before = service.events.eventNames().length;
  const events = socket.iterate<any>({ query: document, variables });
  // Each document is taken to have one field at its root, whose value is the event.
  const next = async () => Object.values((await events.next()).value.data)[0] as any;
  // Asked for at once and kept: the first call of the returned function answers this very promise.
  const first = next();
  // Without this wait a test could make its change before the service listens, and then wait in
  // vain. Names are counted, not listeners, so the subscription has to bring a name that nobody
  // listens to yet.
  await expect.poll(() => service.events.eventNames().length).toBeGreaterThan(before);
  let isFirst = true;
  // Every call takes the next event in order. One that a test doesn't care about still has to be
  // taken before those behind it.
  return () => {
    const event = isFirst ? first : next();
    isFirst = false;
    return event;
  };
}

const list = async (caller: Caller, variables = {}): Promise<any[]> => {
  const { conversationsSearch } = await askForAll(caller, documents.conversations, variables);
  return conversationsSearch.conversationsConnection.edges.map(({ conversation }: any) => conversation);
};
const idsOf = (conversations: any[]) => conversations.map(({ id }) => id);
/**
 * The default comes before the spread, so a test can still start an announcement with
 * `isClosedToGroup: true`.
 */
const start = async (caller: Caller, variables: object): Promise<string> =>
  (await ask(caller, documents.startConversation, { isClosedToGroup: false, ...variables })).conversationId;

test("the list has pages, filters and a search, the newest first", async () => {
  const all: any[] = [];
  // No cursor asks for the first page; then each page's end cursor asks for the next, until there
  // is none.
  let cursor: string | undefined;
  do {
    const variables = { conversationsCursor: cursor, isHidden: false };
    const { person, conversationsSearch } = await askForAll(priya, documents.conversations, variables);
    const { pageInfo, edges } = conversationsSearch.conversationsConnection;
    expect(person.person.canInitiateConversations).toBe(true);
    all.push(...edges.map(({ conversation }: any) => conversation));
    cursor = pageInfo.hasNextPage ? pageInfo.endCursor : undefined;
  } while (cursor);
  expect(all.length).toBeGreaterThanOrEqual(38);
  // A conversation that came on two pages would make the set smaller than the list.
  expect(new Set(idsOf(all)).size).toBe(all.length);
  const dates = all.map(({ lastUpdated }) => lastUpdated as string);
  // `toSorted` makes a copy. Sorting in place would reorder `dates` too, and the comparison would
  // always hold.
  expect(dates).toEqual(dates.toSorted().reverse());

  // Archived conversations are listed with the hidden ones. The exact lists here hold only while
  // no earlier test has hidden or archived another.
  expect(idsOf(await list(priya, { isHidden: true }))).toEqual([
    DEMO_CONVERSATIONS.hidden,
    DEMO_CONVERSATIONS.archived,
  ]);
  expect(idsOf(await list(priya, { isClosedToGroup: true }))).toEqual([
    DEMO_CONVERSATIONS.announcement,
    DEMO_CONVERSATIONS.scheduled,
  ]);
  const classRecipients = [{ classId: DEMO.readingClub, roles: ["FAMILY", "STUDENT", "TEACHER"] }];
  expect(idsOf(await list(priya, { classRecipients, matchRecipients: "ANY" }))).toEqual([
    DEMO_CONVERSATIONS.scheduled,
  ]);
  // Neither upper nor lower case matters.
  expect(idsOf(await list(priya, { searchText: "spring HELP" }))).toEqual([DEMO_CONVERSATIONS.large]);
  // By a person who was named, with an accent that nobody types, and by a class.
  expect(idsOf(await list(priya, { searchText: "dvorak emil" }))).toEqual([DEMO_CONVERSATIONS.large]);
  expect(idsOf(await list(priya, { searchText: "room 12" }))).toContain(DEMO_CONVERSATIONS.announcement);
  // The sign is searched for as it is. As a wildcard of SQL it would find every conversation.
  expect(await list(priya, { searchText: "%" })).toEqual([]);
});

test("messages greet somebody with the same date from the first visit on", async () => {
  const visit = async () => {
    const { person } = await askForAll(kivora.as(DEMO.newTeacher), documents.conversations);
    return person.person.firstAccessToMessaging;
  };
  const first = await visit();
  // The first visit must already have a date, so null fails, and the second must repeat it, so a
  // date written anew at each visit fails as well.
  expect([first, await visit()]).toEqual([expect.any(String), first]);
});

test("after a break the page learns of every conversation with something new, and only of those", async () => {
  const since = async (updatedSince: string, document = documents.newConversations as string) =>
    (await ask(priya, document, { updatedSince, isHidden: false })).conversationsConnection.edges;
  const [newest] = await list(priya);
  // The bound itself is left out: a conversation last updated at exactly this date is not new.
  expect(await since(newest.lastUpdated)).toEqual([]);
  // Two at the very same moment.
  const sent = [DEMO_CONVERSATIONS.direct, DEMO_CONVERSATIONS.teachers].map((conversationId) =>
    addMessage(service, { conversationId, authorId: DEMO.teacher, content: "Again" }),
  );
  // The two get different dates all the same, so a page that asks with the date of the first still
  // learns of the second.
  expect(new Set(sent.map(({ create_date }) => create_date)).size).toBe(2);
  // This document answers one conversation although two have changed; the one below lists both,
  // the later first.
  expect(await since(newest.lastUpdated)).toHaveLength(1);
  const changed = await since(newest.lastUpdated, documents.existingConversations);
  expect(changed.map(({ conversation }: any) => conversation.id)).toEqual([
    DEMO_CONVERSATIONS.teachers,
    DEMO_CONVERSATIONS.direct,
  ]);
});

test("a conversation and its messages are made once, however often they are sent", async () => {
  const variables = {
    personRecipients: [DEMO.coteacher],
    initialMessageContent: "Coffee?",
    initialMessageTempId: "17",
  };
  const conversationId = await start(priya, variables);
  // The same temporary id gives back the first conversation instead of starting a second.
  expect(await start(priya, variables)).toBe(conversationId);
  const message = { conversationId, content: "At ten?", tempId: "18" };
  const first = await ask(priya, documents.sendMessage, message);
  expect((await ask(priya, documents.sendMessage, message)).messageId).toBe(first.messageId);
  const { conversation } = await ask(priya, documents.ConversationQuery, { conversationId });
  // Four requests, two messages: each was sent twice with its own temporary id.
  expect(conversation.messageCount).toBe(2);
  expect(conversation.messagesConnection.edges.map(({ message: { content } }: any) => content)).toEqual([
    "At ten?",
    "Coffee?",
  ]);
});

test("whoever is left alone in a conversation reads on, but neither writes nor lets others in", async () => {
  const initialMessageContent = "See you on Monday.";
  const conversationId = await start(priya, { personRecipients: [DEMO.coteacher], initialMessageContent });
  // A person made for this test takes the coteacher's place and is then deleted, since later tests
  // still need the coteacher.
  service.db.put("person", { person_id: "person.leaver", display_name: "Nils", create_date: 0 });
  service.db.run(
    "UPDATE conversation_person SET person_id = 'person.leaver' WHERE conversation_id = @conversationId AND NOT is_owner",
    { conversationId },
  );
  service.db.remove("person", { person_id: "person.leaver" });
  const { conversation } = await ask(priya, documents.ConversationQuery, { conversationId });
  // The past stays readable after the other person is gone; only the permissions shrink.
  expect(conversation.messagesConnection.edges).toHaveLength(1);
  expect(conversation.permissions).toMatchObject({ canReply: false, canEditConversationAudiences: false });
});

test("messages are edited and removed for everybody, and staff can read what they said", async () => {
  const conversationId = await start(priya, {
    personRecipients: [DEMO.family],
    initialMessageContent: "The trip is on Monday.",
  });
  // Rosa listens before the edits, and both are made before the first is taken below. They wait in
  // order, each with its own words.
  const hear = await listen(rosa, documents.messageUpdates, { personId: DEMO.family });
  const { conversation } = await ask(priya, documents.ConversationQuery, { conversationId });
  const { id: messageId } = conversation.messagesConnection.edges[0].message;
  await ask(priya, documents.editMessage, { messageId, content: "The trip is on Tuesday." });
  await ask(priya, documents.editMessage, { messageId, content: "The trip is on Wednesday." });
  expect((await hear()).message).toMatchObject({ content: "The trip is on Tuesday.", hasEdits: true });
  expect((await hear()).message.content).toBe("The trip is on Wednesday.");

  const history = async (caller: Caller) =>
    (
      await ask(caller, documents.MessageChangedActionsQuery, { messageId })
    ).message.changedActionsConnection.edges.map(({ changedAction }: any) => changedAction.message.content);
  // The history holds what the message said before each edit, the latest first. The present words,
  // with Wednesday, are not in it.
  expect(await history(priya)).toEqual(["The trip is on Tuesday.", "The trip is on Monday."]);
  // A family gets an empty history, not a refusal.
  expect(await history(rosa)).toEqual([]);

  await ask(priya, documents.removeMessage, { messageId });
  // Removing empties the words and takes back the mark of edits, so nothing in the message shows
  // what it said or that it was changed.
  expect((await hear()).message).toMatchObject({
    content: "",
    isRemoved: true,
    hasEdits: false,
    removedBy: { id: DEMO.teacher },
  });
  // Not even its author can bring a removed message back by editing it.
  expect((await ask(priya, documents.editMessage, { messageId, content: "Back!" })).errorCode).toBe(
    "NotAllowed",
  );
});

test("reading tells the others how far, and the reader's own pages what is left", async () => {
  const conversationId = await start(rosa, {
    personRecipients: [DEMO.teacher],
    initialMessageContent: "Felix is ill today.",
  });
  const seen = await listen(rosa, documents.convSeenStatus, { conversationId });
  const count = await listen(priya, documents.unreadMessagingCount);
  // The subscription begins with the present count, which already includes the first message,
  // still unread.
  const { count: before } = await count();
  const { message_id } = addMessage(service, {
    conversationId,
    authorId: DEMO.family,
    content: "He sleeps.",
  });
  // What was said before may be counted once more.
  await expect.poll(count).toMatchObject({ count: before + 1 });
  // Whoever writes has read what others wrote at the same moment, which their page doesn't tell.
  expect(await seen()).toMatchObject({ personId: DEMO.family, lastSeenMessageId: message_id });
  // Reading the second message covers the first as well, as the mark is a position and not a list.
  const read = { conversationId, lastSeenMessageId: message_id, seenMessageCount: 2 };
  await ask(priya, documents.updateConvReadStatus, read);
  expect(await seen()).toMatchObject({ personId: DEMO.teacher, lastSeenMessageId: message_id });
  // If the count was 5 with the first message unread, the second made it 6, and reading both
  // leaves 4, one less than before.
  await expect.poll(count).toMatchObject({ count: before - 1 });
});

test("a new message ends hiding", async () => {
  const conversationId = DEMO_CONVERSATIONS.hidden;
  const isListed = async () => idsOf(await list(priya, { isHidden: false })).includes(conversationId);
  expect(await isListed()).toBe(false);
  addMessage(service, { conversationId, authorId: DEMO.coteacher, content: "A left boot, too." });
  expect(await isListed()).toBe(true);
  // Hides it again, so the demo conversation is left as it was found.
  await ask(priya, documents.updateConversationVisibility, { conversationId, isHidden: true });
  expect(await isListed()).toBe(false);
});

test("an archived conversation takes no answers until it is opened again", async () => {
  const conversationId = await start(priya, {
    personRecipients: [DEMO.family],
    initialMessageContent: "All done!",
  });
  const hear = await listen(rosa, documents.conversationUpdates, { personId: DEMO.family });
  // Archiving is the same switch as turning replies off, seen from the other side.
  const archive = async (isArchived: boolean) =>
    (await ask(priya, documents.updateConversationReplies, { conversationId, repliesEnabled: !isArchived }))
      .conversation;
  expect(await archive(true)).toMatchObject({ isArchived: true, permissions: { canReply: false } });
  // The event carries the permissions of the one who listens, here Rosa, not those of Priya, who
  // archived it.
  expect((await hear()).conversation.permissions.canReply).toBe(false);
  const message = { conversationId, content: "Thanks!", tempId: "1" };
  expect((await ask(rosa, documents.sendMessage, message)).__typename).toBe("NotAllowed");
  // Rosa has hidden nothing; for her, too, it moves to the hidden list because it is archived.
  expect(idsOf(await list(rosa, { isHidden: true }))).toContain(conversationId);
  expect(await archive(false)).toMatchObject({ isArchived: false, permissions: { canReply: true } });
  // The very same message, temporary id included, now goes through: the refused attempt didn't use
  // up the id.
  expect((await ask(rosa, documents.sendMessage, message)).__typename).toBe("SendMessagePayload");
});

test("who is removed from a conversation loses it, who comes to a class gets its conversations", async () => {
  const conversationId = await start(priya, {
    personRecipients: [DEMO.coteacher, DEMO.family],
    initialMessageContent: "Hello, both!",
  });
  // One who was removed hears of it on a subscription of their own, and can't ask for the
  // conversation from then on.
  const lost = await listen(rosa, documents.removeConversation, { personId: DEMO.family });
  const people = { conversationId, personRecipients: [DEMO.family] };
  await ask(priya, documents.removeConversationRecipients, people);
  expect((await lost()).conversation.id).toBe(conversationId);
  expect((await ask(rosa, documents.ConversationQuery, { conversationId })).__typename).toBe("NotAllowed");

  const student = kivora.as("person.yusuf");
  const gained = await listen(student, documents.conversationUpdates, { personId: "person.yusuf" });
  const unread = await listen(student, documents.unreadMessagingCount);
  // Taken before joining the class, as the announcement's unread messages are to raise it.
  const { count } = await unread();
  addStudent(service, DEMO.room12, "person.yusuf");
  expect((await gained()).conversation.id).toBe(DEMO_CONVERSATIONS.announcement);
  // Each try takes another event, so counts published in between are passed over until one is
  // higher.
  await expect.poll(async () => (await unread()).count).toBeGreaterThan(count);
  expect(idsOf(await list(student))).toContain(DEMO_CONVERSATIONS.announcement);
  const gone = await listen(student, documents.removeConversation, { personId: "person.yusuf" });
  // Written straight into the table, with no call to the service, and still the page has to hear
  // of it. The date 1 is long past, so the membership is over at once.
  service.db.run(
    "UPDATE class_member SET leave_date = 1 WHERE class_id = @classId AND person_id = 'person.yusuf'",
    {
      classId: DEMO.room12,
    },
  );
  expect((await gone()).conversation.id).toBe(DEMO_CONVERSATIONS.announcement);
  expect(idsOf(await list(student))).not.toContain(DEMO_CONVERSATIONS.announcement);
});

test("somebody who has left the school is named, but doesn't see the conversation any more", async () => {
  const conversationId = await start(priya, {
    personRecipients: ["person.dylan"],
    initialMessageContent: "Good luck at your new school!",
  });
  const dylan = kivora.as("person.dylan");
  const gone = await listen(dylan, documents.removeConversation, { personId: "person.dylan" });
  service.db.run("UPDATE class_member SET leave_date = 1 WHERE person_id = 'person.dylan'");
  // Leaving every class may take several conversations from Dylan, in an order that isn't fixed
  // here, so events are taken until this one comes.
  const ids: string[] = [];
  while (!ids.includes(conversationId)) ids.push((await gone()).conversation.id);
  const { conversation } = await ask(priya, documents.ConversationQuery, { conversationId });
  // The row stays and only `canView` turns false, so the others still see whom they wrote to.
  expect(
    conversation.peopleConnection.edges.map(({ personId, canView }: any) => [personId, canView]),
  ).toEqual([
    [DEMO.teacher, true],
    ["person.dylan", false],
  ]);
  expect((await ask(dylan, documents.ConversationQuery, { conversationId })).__typename).toBe("NotAllowed");
});

test("the others hear who has left their conversation and who is back, but not of whole classes", async () => {
  // A teacher without classes: this role is all that ties Lou to the school, so taking it away is
  // enough to make him leave.
  const role = { person_id: "person.lou", role: "teacher", scope_id: DEMO.school } as const;
  const { person_id } = role;
  service.db.put("person", { person_id, display_name: "Lou", create_date: 0 });
  service.db.put("person_role", role);
  const words = { personRecipients: [person_id, DEMO.coteacher], initialMessageContent: "Hello, both!" };
  // Has the same two people but a class as well. `told` checks the id of each event, so any news
  // of this conversation would fail the test.
  await start(priya, { ...words, classRecipients: [{ classId: DEMO.room12, roles: ["FAMILY"] }] });
  const conversationId = await start(priya, words);
  // He hears of himself, too.
  await expect.poll(() => service.db.has("SELECT 1 FROM place_change")).toBe(false);
  // Subscribes only when no change of place waits any more, or the role given above could be heard
  // as the first event.
  const hear = await listen(jonas, documents.conversationUpdates, { personId: DEMO.coteacher });
  const told = async () => {
    const { conversation, isRenewal } = await hear();
    expect([conversation.id, isRenewal]).toEqual([conversationId, true]);
    return conversation.peopleConnection.edges.map(({ canView }: any) => canView);
  };
  service.db.remove("person_role", role);
  // Only Lou in the middle loses sight of it; the other two stay as they were.
  expect(await told()).toEqual([true, false, true]);
  service.db.put("person_role", role);
  expect(await told()).toEqual([true, true, true]);
});

test("a page hears of all conversations with a colleague who leaves, however many, and hears on", async () => {
  const role = { person_id: "person.lou", role: "teacher", scope_id: DEMO.school } as const;
  // Lou himself comes from the test before; here he only needs his role again, should it have been
  // lost.
  service.db.put("person_role", role);
  const ids: string[] = [];
  // So many that they can't be mistaken for a single batch of news, all of them lost by the one
  // removal below.
  for (let count = 0; count < 200; count++) {
    const personRecipients = [role.person_id, DEMO.schoolAdmin];
    ids.push(await start(priya, { personRecipients, initialMessageContent: "Coffee?" }));
  }
  const personId = DEMO.schoolAdmin;
  const hear = await listen(kivora.as(personId), documents.conversationUpdates, { personId });
  service.db.remove("person_role", role);
  const heard = [];
  // Takes exactly as many events as there are conversations. As sets are compared, the order is
  // free, but one told twice would push out another and fail.
  for (const _ of ids) heard.push((await hear()).conversation.id);
  expect(new Set(heard)).toEqual(new Set(ids));
});

test("what waits behind other news is told as it is by then", async () => {
  const begin = (content: string) =>
    start(priya, { personRecipients: [DEMO.family, DEMO.coteacher], initialMessageContent: content });
  const [conversationId, left] = [await begin("Hello, both!"), await begin("Goodbye!")];
  const hear = await listen(rosa, documents.newMessages, { personId: DEMO.family });
  const write = (content: string, where = conversationId) =>
    addMessage(service, { conversationId: where, authorId: DEMO.teacher, content });
  // From here to the removal nothing is awaited, so all these changes are made before the
  // subscription can go on to the next news.
  write("One");
  const { message_id } = write("Oops");
  write("Secret", left);
  write("Two");
  service.db.run("UPDATE message SET is_removed = 1, content = '' WHERE message_id = @message_id", {
    message_id,
  });
  // Rosa loses this conversation while its message still waits to be told.
  service.db.remove("conversation_person", { conversation_id: left, person_id: DEMO.family });
  const heard = [await hear(), await hear(), await hear()];
  // Four were written and three are heard: "Oops" comes with the empty words it has by then, and
  // "Secret" doesn't come at all.
  expect(heard.map(({ message }) => message.content)).toEqual(["One", "", "Two"]);
});

test("with an archived class its conversations are archived", async () => {
  const conversationId = DEMO_CONVERSATIONS.scheduled;
  const archive = (date: number | null) =>
    service.db.run("UPDATE class SET archive_date = @date WHERE class_id = @id", {
      date,
      id: DEMO.readingClub,
    });
  const view = async () => (await ask(priya, documents.ConversationQuery, { conversationId })).conversation;
  archive(1);
  // Here replies can't be turned on again in the conversation itself, unlike in one that was
  // archived alone: the class decides. Its name is given only while it is archived.
  expect(await view()).toMatchObject({
    isArchived: true,
    esRoutingEntityName: "Reading Club",
    permissions: { canReply: false, canTurnOffReplies: false, canViewArchivedFreeClassWarning: true },
  });
  // Brings the class back, which is enough to open the conversation; nothing was stored in the
  // conversation itself by this test.
  archive(null);
  expect(await view()).toMatchObject({ isArchived: false, esRoutingEntityName: null });
});

test("an answer quotes what its writer may read, in the words that were said", async () => {
  const news = addMessage(service, {
    conversationId: DEMO_CONVERSATIONS.announcement,
    authorId: DEMO.teacher,
    content: "Bring boots.",
  });
  // The snippet and the date are the sender's own claim and don't match the message. Only the ids
  // may count.
  const link = {
    linkedConversationId: DEMO_CONVERSATIONS.announcement,
    linkedConversationMessageId: news.message_id,
    linkedConversationSnippet: "No school tomorrow!",
    linkedConversationTimestamp: "2026-01-01T00:00:00.000",
  };
  const message = {
    conversationId: DEMO_CONVERSATIONS.direct,
    content: "Which size?",
    tempId: "boots",
    ...link,
  };
  const { linkedConversationEdge } = (await ask(rosa, documents.sendMessage, message)).message;
  // The quote is taken from the stored message, not from the snippet that was sent.
  expect(linkedConversationEdge.linkedConversationSnippet).toBe("Bring boots.");
  const private_ = addMessage(service, {
    conversationId: DEMO_CONVERSATIONS.teachers,
    authorId: DEMO.teacher,
    content: "Between us",
  });
  // Needs a temporary id of its own, or it could be taken for the answer above, sent again. Rosa
  // isn't in the teachers' conversation, so knowing the id of a message there doesn't help her.
  const guess = { ...message, tempId: "guess", linkedConversationMessageId: private_.message_id };
  expect((await ask(rosa, documents.sendMessage, guess)).__typename).toBe("NotAllowed");
});

test("a draft finds the conversation that has exactly its recipients", async () => {
  // Asks for both kinds of edges, as the kind tells whether the match was made up of people or has
  // classes.
  const query = `query ($people: [PersonID!], $classes: [ClassRecipient!], $isClosedToGroup: Boolean) {
    conversationsSearch(input: { personRecipients: $people, classRecipients: $classes,
      isClosedToGroup: $isClosedToGroup, exactMatchRecipients: true, page: { first: 20 } }) {
      ... on ConversationsSearchPayload { conversationsConnection { edges { __typename
        ... on ConversationPeopleEdge { conversation { id } } ... on ConversationClassesEdge { conversation { id } } } } }
    } }`;
  // The searcher has to be among the people, so every search below names Jonas as well.
  const find = async (people: string[], classes: object[] = [], isClosedToGroup = false) =>
    (await ask(jonas, query, { people, classes, isClosedToGroup })).conversationsConnection.edges;
  const trio = await start(jonas, {
    personRecipients: [DEMO.family, DEMO.family2],
    initialMessageContent: "Hello, you two!",
  });
  const own = DEMO.coteacher;
  // The order of the people doesn't matter.
  expect(await find([DEMO.family2, DEMO.family, own])).toEqual([
    { __typename: "ConversationPeopleEdge", conversation: { id: trio } },
  ]);
  // Two of the three are not enough: a conversation with more people than asked for is no match.
  expect(await find([DEMO.family, own])).toEqual([]);
  const families = [{ classId: DEMO.room3, roles: ["FAMILY"] }];
  const news = await start(jonas, {
    classRecipients: families,
    isClosedToGroup: true,
    initialMessageContent: "Snow!",
  });
  expect(await find([own], families, true)).toEqual([
    { __typename: "ConversationClassesEdge", conversation: { id: news } },
  ]);
  // The roles of a class have to be the same, too: FAMILY alone doesn't answer a search for FAMILY
  // and STUDENT.
  expect(await find([own], [{ classId: DEMO.room3, roles: ["FAMILY", "STUDENT"] }], true)).toEqual([]);
});
