/*
 * Runs the messaging stores against a test service with demo data, signed in as the demo teacher.
 * The tests share one account, one service and one store and run in order, so what one leaves
 * behind the next one finds; several therefore put back the filter, the draft or the permissions
 * they changed. Some changes are made through the page's own functions, others at the service, and
 * the latter are awaited with `when` until the page has heard of them. Failures come from a
 * replaced `fetch`, which is put back after each test.
 */
import { when } from "mobx";
import { afterEach, beforeAll, expect, test, vi } from "vitest";
import { DEMO_CONVERSATIONS } from "../../../service/messaging/demo";
import { addMessage } from "../../../service/messaging/messages";
import { ask } from "../../../service/messaging/test_messages";
import { DEMO } from "../../../service/people/demo";
import { startTestConsole } from "../../console/test_console";
import type { Item } from "../graphql/records";
import { ConversationFilter } from "./conversation_filter";

/**
 * The modules below are imported dynamically because static imports would be evaluated before this
 * line, and so before the test console has started.
 */
const { kivora, alerts } = await startTestConsole();
const { openAccount, reloadAccount } = await import("../../core/account/open_account");
const { accountStore } = await import("../../core/account/account_store");
const { flagStore } = await import("../../core/flags/flag_store");
const { draftOf } = await import("../drafts/draft");
const documents = await import("../graphql/documents");
const { blockedPeople, isUserBlocked, loadBlockedUsers, updateUserBlockStatus } = await import("./blocking");
const { loadConversation, loadMoreConversation } = await import("./conversation_loading");
const { findLostConversations } = await import("./lost_conversations");
const { removeConversation, updateConversation } = await import("./conversation_changes");
const settings = await import("./conversation_settings");
const { conversations } = await import("./conversations");
const { loadMoreConversations, refreshConversations } = await import("./list_loading");
const { loadConversations, openConversation } = await import("./on_show");
const { beginEdit, discardEdit, editMessage, loadMessageChangedActions, removeMessage } =
  await import("./messages");
const { messageItemOf } = await import("./message_items");
const { retrieveEstablishedDirectConversation, startConversation, creationRequest } =
  await import("./new_conversation");
const { updateConvReadStatus } = await import("./read_status");
const { cancelScheduledMessage, scheduleMessage } = await import("./scheduling");
const { quoteOf } = await import("./reply_link");
const { findOutbox } = await import("./outbox");
const { discardPendingMessage, sendMessage, sendOutbox, takeBack, takeEditBack } = await import("./sending");
const { unreadMessages } = await import("./unread_count");
const { insertWelcomeMessage, updateWelcomeMessageReadStatus } = await import("./welcome");

const { service } = kivora;
const { direct: DIRECT, teachers: TEACHERS, announcement: NEWS } = DEMO_CONVERSATIONS;
/**
 * Looked up at each use instead of once, because some tests call `clearUserData` in between, and
 * what the store holds afterwards is what counts.
 */
const direct = () => conversations.of(DIRECT);
/**
 * Newest first: index 0 is the last message.
 */
const contents = (id: string) => conversations.of(id).messages.map(({ message }) => message.content);

beforeAll(async () => {
  // The account comes first, then the flags, then the first page of the list, on which the first
  // test already counts.
  await openAccount({ personId: DEMO.teacher, authToken: kivora.as(DEMO.teacher).token });
  await flagStore.refresh();
  await loadConversations();
});

/**
 * Taken after the console has started, so what is put back later is the `fetch` that was in place
 * by then, and `lose` passes on to the same one.
 */
const { fetch } = globalThis;
afterEach(() => void vi.stubGlobal("fetch", fetch));

/** What is asked with this word in it gets lost, or only the answer to it. */
function lose(word: string, { onlyReply = false } = {}): void {
  // Stays in force until `fetch` is stubbed again or the test ends. With `onlyReply` the request
  // is carried out first and fails afterwards: the service has acted, but the page sees the same
  // error as if nothing had arrived.
  vi.stubGlobal("fetch", async (address: string, init?: RequestInit) => {
    const isLost = String(init?.body as string).includes(word);
    if (isLost && !onlyReply) throw new TypeError("Lost");
    const reply = await fetch(address, init);
    if (isLost) throw new TypeError("Lost");
    return reply;
  });
}

test("the list loads page by page, a conversation with its messages", async () => {
  expect(conversations.list).toHaveLength(15);
  expect(conversations.person?.canInitiateConversations).toBe(true);
  await loadMoreConversations();
  expect(conversations.list).toHaveLength(30);
  const dates = conversations.list.map(({ lastUpdated }) => lastUpdated ?? "");
  // `toSorted` makes a copy. Sorting and reversing `dates` in place would compare the array with
  // itself, and the check could not fail.
  expect(dates).toEqual(dates.toSorted().reverse());

  const teachers = conversations.of(TEACHERS);
  // Being in the list doesn't make a conversation loaded; that takes a request of its own. Its
  // messages come 20 at a time, so the second page makes 40.
  expect(teachers.isLoaded).toBe(false);
  await loadConversation(TEACHERS);
  expect(teachers.isLoaded).toBe(true);
  expect(teachers.messages).toHaveLength(20);
  await loadMoreConversation(TEACHERS);
  expect(teachers.messages).toHaveLength(40);
});

test("everybody in a large conversation is there while it is open", async () => {
  const close = openConversation(DEMO_CONVERSATIONS.large);
  const conversation = conversations.of(DEMO_CONVERSATIONS.large);
  // Nobody asks for further pages here: opening the conversation has to fetch them until
  // `hasNextPage` is false. Checking `isLoaded` alone would end the wait with the first page.
  await when(() => conversation.isLoaded && conversation.peopleConnection?.pageInfo?.hasNextPage === false);
  expect(conversation.peopleConnection?.edges).toHaveLength(150);
  close();
});

test("a new message is shown at once, and what was unread is read with one's own", async () => {
  const close = openConversation(DIRECT);
  // The message below reaches the page through the connection, so that has to stand first, and the
  // load has to be over before the read status is noted.
  await when(() => conversations.connection !== undefined && !direct().requests.of("load").isLoading);
  await updateConvReadStatus(DIRECT);
  // Noted before the new message comes, as reading it moves `lastSeenMessageId` on. The old value
  // must then be found in `previousLastSeenMessageId`.
  const { lastSeenMessageId } = direct().readStatus!;
  addMessage(service, { conversationId: DIRECT, authorId: DEMO.family, content: "Is he awake?" });
  await when(() => contents(DIRECT)[0] === "Is he awake?");
  expect(direct().readStatus?.unreadCount).toBe(1);
  await updateConvReadStatus(DIRECT);
  expect(direct().previousLastSeenMessageId).toBe(lastSeenMessageId);

  // Not awaited yet: both have to stand among the pending messages at once, in the order in which
  // they were sent, before the service has answered.
  const sent = [sendMessage(DIRECT, "Yes!"), sendMessage(DIRECT, "And counting beans.")];
  expect(direct().pendingMessages.map(({ message }) => message.content)).toEqual([
    "Yes!",
    "And counting beans.",
  ]);
  await Promise.all(sent);
  // Pending messages stand oldest first, these newest first, so the two change places once they
  // have arrived.
  expect(contents(DIRECT).slice(0, 3)).toEqual(["And counting beans.", "Yes!", "Is he awake?"]);
  expect(direct().pendingMessages).toEqual([]);
  expect(conversations.list[0]).toBe(direct());
  close();
});

test("a refused message waits to be changed, and holds up no other", async () => {
  // Sent together, so the refusal of the first falls while the second is waiting. The second still
  // arrives, and the first stays pending with its error.
  await Promise.all([sendMessage(DIRECT, "You are stupid"), sendMessage(DIRECT, "Good morning")]);
  expect(contents(DIRECT)[0]).toBe("Good morning");
  const [refused] = direct().pendingMessages;
  expect(refused?.requestState.error?.errorCode).toBe("MessageContentContainsBadWords");
  // With the `tempId` of the refused message the new words take its place. Without it there would
  // be a second message, and the refused one would remain pending.
  await sendMessage(DIRECT, "You are funny", refused!.tempId);
  expect(contents(DIRECT)[0]).toBe("You are funny");
  expect(direct().pendingMessages).toEqual([]);
});

test("what is sent without a connection goes out later, in order", async () => {
  lose("mutation sendMessage");
  // Each of the three fails, but stays among the pending messages with "retry" as the suggested
  // action, unlike refused words, which would have to be changed.
  await Promise.all(["One", "Two", "Never mind"].map((content) => sendMessage(DIRECT, content)));
  const [, , unwanted] = direct().pendingMessages;
  expect(unwanted?.requestState.error?.suggestedAction).toBe("retry");
  discardPendingMessage(DIRECT, unwanted!.tempId);
  vi.stubGlobal("fetch", fetch);
  // Nothing here asks for "One" and "Two" again. They have to be there when "Three" has been sent,
  // and before it: newest first that reads "Three", "Two", "One". The discarded one must not turn
  // up.
  await sendMessage(DIRECT, "Three");
  expect(contents(DIRECT).slice(0, 3)).toEqual(["Three", "Two", "One"]);
});

// `sentTo` and `storedFor` are positions among the messages of the announcement: what the sent
// message quotes, and what the stored words quote. Left out they are -1, and `news[-1]` is
// undefined, so there is no quote. With 0 and 0 words and quote agree and the draft goes; with 0
// and 1 the words are the same, but they answer another message and stay.
test.each<[string, stored: string, offered: string, sentTo?: number, storedFor?: number]>([
  ["that had just been sent when the browser died don't stand in the composer again", "At ten", ""],
  ["that go on from the last message stay in the composer", "At ten, or", "At ten, or"],
  ["of a private answer that had just been sent don't, either", "At ten", "", 0, 0],
  ["that answer something else this time stay", "At ten", "At ten", 0, 1],
])("words %s", async (_, stored, offered, sentTo = -1, storedFor = -1) => {
  await loadConversation(NEWS);
  const news = conversations.of(NEWS).messages.map(({ message }) => message.id);
  const sent = { content: "At ten", linkedMessageId: news[sentTo] };
  // Added at the service instead of through `sendMessage`, which would itself take the words out
  // of the composer.
  addMessage(service, { conversationId: TEACHERS, authorId: DEMO.teacher, ...sent });
  const draft = draftOf(TEACHERS);
  draft.write({
    text: stored,
    replyTo: news[storedFor] ? { id: NEWS, messageId: news[storedFor] } : undefined,
  });
  // `forgetSent` looks at a conversation object only once, and this conversation was opened in an
  // earlier test. Were the store to keep that object, the draft would be left alone and the first
  // case would fail.
  conversations.clearUserData();
  await loadConversation(TEACHERS);
  expect(draft.text).toBe(offered);
  draft.clear();
});

test("a private answer keeps its quote where its author has removed their last message", async () => {
  // The removed message leaves empty content, and the draft below has no words either. Compared by
  // content alone the two would be equal and the quote would be thrown away; the check for an
  // empty draft in `isLastMessage` comes first to prevent that.
  addMessage(service, { conversationId: TEACHERS, authorId: DEMO.teacher, content: "Oops" });
  await loadConversation(TEACHERS);
  await removeMessage(conversations.of(TEACHERS).messages[0]!.message.id);
  conversations.clearUserData();
  const draft = draftOf(TEACHERS);
  draft.write({ replyTo: { id: DIRECT } });
  await loadConversation(TEACHERS);
  expect(draft.replyTo).toEqual({ id: DIRECT });
  draft.clear();
});

test("only the words that were sent leave the composer, and a private answer takes its quote along", async () => {
  const draft = draftOf(DIRECT);
  draft.write({ text: "Half a thou", replyTo: undefined });
  // These words differ from those in the composer, so the draft has to survive.
  await sendMessage(DIRECT, "From elsewhere");
  expect(draft.text).toBe("Half a thou");

  await loadConversation(NEWS);
  const { message } = conversations.of(NEWS).messages[0]!;
  draft.write({ text: "About that", replyTo: { id: NEWS, messageId: message.id, snippet: message.content } });
  // Only the words are passed. The quote is taken from the draft of this conversation, and the
  // draft is emptied because its words are the ones sent.
  await sendMessage(DIRECT, "About that");
  expect(draft.text).toBe("");
  const [answer] = direct().messages;
  const quote = answer!.message.linkedConversationEdge!;
  expect(quote.linkedConversationMessageId).toBe(message.id);

  // What has been taken back is quoted nowhere.
  expect(quoteOf(quote).linkedConversationSnippet).toBe(message.content);
  // The quote was read from the answer before this. `quoteOf` has to follow the quoted message, so
  // the same edge gives an empty snippet afterwards.
  await removeMessage(message.id);
  expect(quoteOf(quote).linkedConversationSnippet).toBe("");
});

test("an edit shows at once; a refused one can be taken back", async () => {
  await sendMessage(DIRECT, "Teh plant");
  const { id } = direct().messages[0]!.message;
  // Nothing differs from what stands there, so the edit resolves to false. The next one is checked
  // before it is awaited, as it has to show without an answer.
  expect(await editMessage(DIRECT, id, { content: "Teh plant" })).toBe(false);
  const isSaved = editMessage(DIRECT, id, { content: "The plant" });
  expect(contents(DIRECT)[0]).toBe("The plant");
  expect(await isSaved).toBe(true);
  expect(direct().messages[0]!.message.hasEdits).toBe(true);

  // The second change doesn't wait for the first.
  const edits = ["A plant", "A green plant"].map((content) => editMessage(DIRECT, id, { content }));
  // Both edits are under way, and the later words show, whichever reply comes first.
  expect(contents(DIRECT)[0]).toBe("A green plant");
  expect(await Promise.all(edits)).toEqual([true, true]);
  await loadConversation(DIRECT);
  expect(contents(DIRECT)[0]).toBe("A green plant");
  await editMessage(DIRECT, id, { content: "The plant" });

  // A refused edit resolves to false but is kept in `updatingMessages`, together with its error.
  // It lies over what the service sends, so even after loading the conversation again the refused
  // words are shown.
  expect(await editMessage(DIRECT, id, { content: "The stupid plant" })).toBe(false);
  expect(direct().updatingMessages.get(id)?.requestState.error?.suggestedAction).toBe("edit");
  await loadConversation(DIRECT);
  expect(contents(DIRECT)[0]).toBe("The stupid plant");
  // Should the page end now, they stand in the composer of the message when it opens again.
  expect(findOutbox(DEMO.teacher)).toMatchObject([{ message: { id, content: "The stupid plant" } }]);
  // Drops the refused words everywhere: from the outbox, from `updatingMessages` and from the
  // message, which shows the last accepted content again.
  discardEdit(DIRECT, id);
  expect(findOutbox(DEMO.teacher)).toEqual([]);
  expect(contents(DIRECT)[0]).toBe("The plant");
  expect(direct().updatingMessages.size).toBe(0);

  await loadMessageChangedActions(direct(), id);
  const history = direct().messages[0]!.message.changedActionsConnection!;
  // The history holds what each accepted edit replaced, newest first. Four edits went through,
  // from "Teh plant" over "The plant", "A plant" and "A green plant" back to "The plant", so there
  // are four entries. The present words are not among them, nor are the refused ones.
  expect(history.edges.map(({ changedAction }) => changedAction.message.content)).toEqual([
    "A green plant",
    "A plant",
    "The plant",
    "Teh plant",
  ]);

  // A removed message keeps its place in the list, without its content.
  await removeMessage(id);
  expect(direct().messages[0]!.message).toMatchObject({ isRemoved: true, content: "" });
});

test("a filter shows what belongs there, and what changes there follows", async () => {
  const { setConversationFilter } = conversations;
  setConversationFilter({ filter: ConversationFilter.Announcements });
  // A filter that hasn't been loaded starts empty instead of showing what the previous one had.
  expect(conversations.list).toEqual([]);
  await loadConversations();
  expect(conversations.list.every(({ isClosedToGroup }) => isClosedToGroup)).toBe(true);
  expect(conversations.list.map(({ id }) => id)).toContain(NEWS);
  // No list is loaded again here: the conversation drops out because it no longer fits the filter.
  // It is closed again below, since later tests use it as an announcement.
  await settings.updateConversationIsClosedToGroup(NEWS, false);
  expect(conversations.list.map(({ id }) => id)).not.toContain(NEWS);
  await settings.updateConversationIsClosedToGroup(NEWS, true);

  setConversationFilter({ filter: ConversationFilter.TextSearch, searchText: "choir" });
  await loadConversations();
  expect(conversations.list.map(({ label }) => label)).toEqual(["Choir"]);
  // The message contains the word searched for, and sending moves its conversation up elsewhere.
  // The results of a search must not grow by that.
  await sendMessage(DIRECT, "Not about the choir");
  expect(conversations.list).toHaveLength(1);

  lose("conversationsSearch");
  setConversationFilter({ filter: ConversationFilter.Hidden });
  await loadConversations();
  expect(conversations.list).toEqual([]);
  vi.stubGlobal("fetch", fetch);
  // `listRequest` has kept the failed request, so it can be repeated as soon as `fetch` works
  // again, without choosing the filter anew.
  await conversations.listRequest.retry();
  expect(new Set(conversations.list.map(({ label }) => label))).toEqual(
    new Set(["Lost and found", "Museum trip"]),
  );
  // Later tests expect the unfiltered list.
  setConversationFilter({ filter: ConversationFilter.AllMessages });
  await loadConversations();
});

test("the newest filter wins, whenever the replies come", async () => {
  // Not awaited, so the filter changes while this request is under way. It then resolves to false,
  // as its reply must not fill the list of another filter.
  const first = loadConversations();
  conversations.setConversationFilter({ filter: ConversationFilter.Announcements });
  const second = loadConversations();
  expect(await Promise.all([first, second])).toEqual([false, true]);
  expect(conversations.list.every(({ isClosedToGroup }) => isClosedToGroup)).toBe(true);
  conversations.setConversationFilter({ filter: ConversationFilter.AllMessages });
  await loadConversations();
});

test("a hidden conversation leaves the list, comes back when that fails, and with the next message", async () => {
  const isListed = () => conversations.list.includes(direct());
  lose("updateConversationVisibility");
  // `setHidden` changes `isHidden` before it asks, so the conversation is gone from the list while
  // the request still runs. When that fails, the earlier value is put back and the error is passed
  // on, which brings the alert and the result false.
  const hiding = settings.setHidden(DIRECT, true);
  expect(isListed()).toBe(false);
  expect(await hiding).toBe(false);
  expect(alerts.at(-1)).toContain("Could not connect");
  expect(isListed()).toBe(true);
  // Set only once the service has agreed; a failed attempt must leave nothing there.
  expect(conversations.lastHiddenConversation).toBeUndefined();
  vi.stubGlobal("fetch", fetch);
  await settings.setHidden(DIRECT, true);
  expect(isListed()).toBe(false);
  expect(conversations.lastHiddenConversation).toBe(direct());
  await sendMessage(DIRECT, "Back again");
  expect(isListed()).toBe(true);
});

test("an archived conversation stays until the service has agreed", async () => {
  const id = "conv.group-1";
  await loadConversation(id);
  lose("updateConversationReplies");
  // Unlike `setHidden`, `setArchived` changes nothing before the reply, so after a failure there
  // is nothing to put back and the conversation has stayed in the list.
  expect(await settings.setArchived(id, true)).toBe(false);
  expect(conversations.list.map((one) => one.id)).toContain(id);
  vi.stubGlobal("fetch", fetch);
  await settings.setArchived(id, true);
  expect(conversations.list.map((one) => one.id)).not.toContain(id);
  expect(conversations.of(id).permissions?.canReply).toBe(false);
  await settings.setArchived(id, false);
  expect(conversations.of(id).permissions?.canReply).toBe(true);
});

test("owners, label and audiences follow what the service says", async () => {
  const id = "conv.group-4";
  const conversation = conversations.of(id);
  await loadConversation(id);
  await settings.updateConversationLabel(id, "Sports week");
  await settings.addConversationAudience(id, { personRecipients: [DEMO.schoolAdmin] });
  // Whoever makes two of them owners doesn't wait between them.
  const staff = [DEMO.coteacher, DEMO.schoolAdmin];
  // Each request is named after its person, `own` and the id, so the two are separate requests and
  // neither has to wait for the other or replaces it.
  await Promise.all(staff.map((one) => settings.updateOwnership(one, id, false)));
  expect(conversation.label).toBe("Sports week");
  // Compared as sets, as the order of the owners doesn't matter.
  expect(new Set(conversation.ownerIds)).toEqual(new Set([DEMO.teacher, ...staff]));
  await settings.removeConversationAudience(id, DEMO.schoolAdmin);
  await settings.removeConversationAudience(id, DEMO.family2);
  expect(conversation.peopleConnection?.edges.map(({ personId }) => personId)).not.toContain(DEMO.family2);
  await settings.addConversationAudience(id, { personRecipients: [DEMO.family2] });
  // One person was added and removed, another removed and added again, which leads back to four.
  // The next test counts on that when it waits for three.
  expect(conversation.membersCount).toBe(4);
});

test("what another owner changes follows here, and what one reads on another device", async () => {
  const id = "conv.group-4";
  const conversation = conversations.of(id);
  await when(() => conversations.connection !== undefined);
  // Two further sign-ins, a colleague and the teacher's own second device. What they ask goes to
  // the service without passing the functions of this page, so the page can learn of it only from
  // there.
  const [colleague, phone] = [kivora.as(DEMO.coteacher), kivora.as(DEMO.teacher)];
  await ask(colleague, documents.removeConversationRecipients, {
    conversationId: id,
    personRecipients: [DEMO.family2],
  });
  await when(() => conversation.membersCount === 3);
  await ask(colleague, documents.updateConversationReplies, { conversationId: id, repliesEnabled: false });
  await when(() => conversation.isArchived === true);
  await ask(colleague, documents.updateConversationReplies, { conversationId: id, repliesEnabled: true });
  await when(() => conversation.isArchived === false);

  const { message_id } = addMessage(service, {
    conversationId: id,
    authorId: DEMO.coteacher,
    content: "Ready?",
  });
  // The unread message has to arrive first. Otherwise the count could still be 0, and the wait for
  // 0 below would be over before anything was read.
  await when(() => (conversation.readStatus?.unreadCount ?? 0) > 0);
  const seen = { conversationId: id, lastSeenMessageId: message_id, seenMessageCount: 1 };
  await ask(phone, documents.updateConvReadStatus, seen);
  await when(() => conversation.readStatus?.unreadCount === 0);
  expect(conversation.readStatus?.lastSeenMessageId).toBe(message_id);
});

test("when others leave, a page loads nothing for that, and takes the field from nobody who writes", async () => {
  const leave = (id: string) =>
    updateConversation({
      conversation: { id, membersCount: 1, permissions: { canReply: false } },
      isRenewal: true,
    });
  // The page hasn't loaded this conversation, and hearing that somebody left must not make it do
  // so.
  leave("conv.elsewhere");
  expect(conversations.of("conv.elsewhere").requests.of("load").isLoading).toBe(false);

  await loadConversation(DIRECT);
  draftOf(DIRECT).write({ text: "Dear Ro" });
  leave(DIRECT);
  // The number of members is taken over, but `canReply` stays true as long as there are words in
  // the composer. Once the draft is cleared, the same news takes effect.
  expect([direct().membersCount, direct().permissions?.canReply]).toEqual([1, true]);
  draftOf(DIRECT).clear();
  leave(DIRECT);
  expect(direct().permissions?.canReply).toBe(false);
  // Only the page was told that nobody can reply, not the service, so loading again restores what
  // later tests need.
  await loadConversation(DIRECT);
});

test("who was taken out of a conversation and let in again finds it in the list", async () => {
  const isListed = () => conversations.list.some(({ id }) => id === TEACHERS);
  // Tells only the page; for the service the teacher is still a member. The next load has to bring
  // the conversation back, so a removal must not be remembered against it.
  removeConversation({ conversation: { id: TEACHERS } });
  expect(isListed()).toBe(false);
  await loadConversations();
  expect(isListed()).toBe(true);
});

test("words for a conversation that was lost meanwhile are found again", async () => {
  // Three saved drafts, of which "conv.gone" is the one to be reported: DIRECT still exists, and
  // "conv.draft" doesn't count as lost either.
  const drafts = ["conv.draft", "conv.gone", DIRECT].map((id) => draftOf(id));
  for (const draft of drafts) {
    draft.write({ text: "Half a" });
    draft.save();
  }
  await findLostConversations();
  expect(conversations.lastRemovedConversation?.id).toBe("conv.gone");
  for (const draft of drafts) draft.clear();
});

test("new words for a message are found again when its conversation is lost, behind what else was begun there", async () => {
  // An edit has a draft of its own, under the conversation and the message. The draft of the
  // conversation only points to it with `editingMessageId`.
  const [draft, edit] = [draftOf("conv.left"), draftOf("conv.left", "msg.1")];
  draft.write({ editingMessageId: "msg.1" });
  edit.write({ text: "At three" });
  await findLostConversations();
  expect(conversations.lastRemovedConversation?.id).toBe("conv.left");
  draft.write({ text: "Dear Jonas," });
  takeEditBack("conv.left");
  // The words begun in the conversation come first, those of the edit follow after a line break.
  // The pointer and the draft of the edit are then empty, so nothing is offered twice.
  expect([draft.text, draft.editingMessageId, edit.text]).toEqual(["Dear Jonas,\nAt three", undefined, ""]);
  draft.clear();
});

// `change` is written over the draft that `beginEdit` has prepared, and `stands` is the text
// expected in the composer afterwards. Blanks at either end don't count as a change, and neither
// does taking away text or post alone. Without `original` there is nothing to compare with, so the
// words are kept to be on the side of losing none.
test.each<[string, stands: string, change?: Partial<ReturnType<typeof draftOf>>]>([
  ["that nobody has changed doesn't", ""],
  ["with blanks around it doesn't", "", { text: " See the plan\n" }],
  ["that was emptied doesn't", "", { text: " \n" }],
  ["without its post doesn't", "", { itemId: undefined }],
  ["with new words does", "See our plan", { text: "See our plan" }],
  ["with another post does", "See the plan", { itemId: "item.2" }],
  ["from an earlier version of the page does", "See the plan", { original: undefined }],
])("when a message is removed, an edit of it %s wait in the composer", (_, stands, change = {}) => {
  const message = { id: "msg.1", createDate: "", authorId: DEMO.teacher, content: "See the plan" };
  const conversation = conversations.of("conv.edit");
  // Puts the message into the store directly; the service knows neither it nor this conversation.
  conversation.takeOlderMessages({
    id: "conv.edit",
    messagesConnection: { edges: [{ message: { ...message, item: { id: "item.1" } as Item } }] },
  });
  beginEdit("conv.edit", conversation.findMessage("msg.1")!);
  draftOf("conv.edit", "msg.1").write(change);
  takeEditBack("conv.edit");
  const draft = draftOf("conv.edit");
  expect([draft.text, draft.editingMessageId]).toEqual([stands, undefined]);
  draft.clear();
});

test("new words that the service has refused, or that were never sent, stay although nobody changes them again", async () => {
  const draft = draftOf(DIRECT);
  await sendMessage(DIRECT, "The plant");
  const { id } = direct().messages[0]!.message;
  await editMessage(DIRECT, id, { content: "The stupid plant" });
  // The edit begins with the refused words and nobody changes them, so compared with its own
  // beginning it is unchanged. It must be kept all the same, as the service never accepted these
  // words.
  beginEdit(DIRECT, direct().findMessage(id)!);
  takeEditBack(DIRECT);
  expect(draft.text).toBe("The stupid plant");

  await sendMessage(DIRECT, "That stupid plant");
  // A refused new message was never sent either. Taken back, its words go behind those already in
  // the composer, separated by a line break.
  takeBack(DIRECT, direct().pendingMessages[0]!.message);
  takeEditBack(DIRECT);
  expect(draft.text).toBe("The stupid plant\nThat stupid plant");
  draft.clear();

  // Only its drawing was changed, and meanwhile somebody has removed the message.
  await sendMessage(DIRECT, "My drawing");
  const drawn = direct().messages[0]!.message;
  // Written straight into the database, so the edit that follows meets a message that is already
  // removed.
  kivora.service.db.run("UPDATE message SET is_removed = 1 WHERE message_id = @id", { id: drawn.id });
  // The words are the same as before, only `itemUpdated` marks a change. They still have to end up
  // in the composer, although comparing the text alone would find nothing new.
  await editMessage(DIRECT, drawn.id, { content: drawn.content, itemUpdated: true });
  beginEdit(DIRECT, drawn);
  takeEditBack(DIRECT);
  expect(draft.text).toBe("My drawing");
  draft.clear();
});

test("scheduled messages stand in the order of their times, and leave when they are cancelled", async () => {
  await loadConversation(DIRECT);
  // The last character cut off is the "Z" with which `toISOString` ends, so the time is passed
  // without a zone mark: "12:00:00.000Z" becomes "12:00:00.000".
  const inDays = (days: number) => new Date(Date.now() + days * 86_400_000).toISOString().slice(0, -1);
  const scheduled = () =>
    direct().scheduledMessagesConnection!.edges.map(({ scheduledMessage }) => scheduledMessage.content);
  for (const [content, days] of [
    ["third", 3],
    ["first", 1],
    ["second", 2],
  ] as const) {
    expect(await scheduleMessage({ conversationId: DIRECT }, content, inDays(days), null)).toBe(DIRECT);
  }
  // They were scheduled third, first, second; sorting by time and not by arrival gives this order.
  expect(scheduled()).toEqual(["first", "second", "third"]);
  const [first] = direct().scheduledMessagesConnection!.edges;
  await cancelScheduledMessage(first!.scheduledMessageId, DIRECT);
  expect(scheduled()).toEqual(["second", "third"]);

  addMessage(service, { conversationId: DIRECT, authorId: DEMO.family, content: "By the way" });
  await when(() => contents(DIRECT).includes("By the way"));
  const news = direct().readStatus;
  // There must be something unread, or the comparison below would prove nothing. A scheduled
  // message going out is no sign that its author has read the others, unlike one sent by hand.
  expect(news?.unreadCount).toBeGreaterThan(0);
  // Moves the time far into the past, so the message is due at once instead of in two days.
  service.db.run("UPDATE scheduled_message SET scheduled_time = 1 WHERE content = 'second'");
  await when(() => contents(DIRECT).includes("second"));
  expect(direct().readStatus).toEqual(news);

  const target = { personRecipients: ["person.hana"], classRecipients: [], isClosedToGroup: true };
  const id = await scheduleMessage(target, "Soon", inDays(1), null);
  const conversation = conversations.of(id!);
  expect(conversations.list).toContain(conversation);
  // The scheduled message was all this new conversation had. When it is cancelled, the
  // conversation leaves the list too and is remembered as the last one removed.
  await cancelScheduledMessage(conversation.scheduledMessagesConnection!.edges[0]!.scheduledMessageId, id!);
  expect(conversations.list).not.toContain(conversation);
  expect(conversations.lastRemovedConversation).toBe(conversation);
});

test("a new conversation begins once, although the answer gets lost", async () => {
  const wanted = {
    isClosedToGroup: false,
    personRecipients: [DEMO.coteacher, "person.hana"],
    content: "Hello",
  };
  // The service carries the request out, but no answer to it gets through while this is in force.
  // The page still has to find out the id, and asking again must not create a second conversation,
  // which the count of 1 shows.
  lose("mutation startConversation", { onlyReply: true });
  const id = await startConversation(wanted);
  expect(contents(id!)).toEqual(["Hello"]);
  expect(service.db.count("SELECT count(*) FROM message WHERE content = 'Hello'")).toBe(1);
  expect(conversations.list[0]?.id).toBe(id);

  lose("mutation startConversation");
  // Not awaited, because it stays open after the failure until somebody retries or gives up.
  // `forget` ends it, and it resolves to undefined.
  const unwanted = startConversation({ ...wanted, content: "Hello?" });
  await when(() => creationRequest.error !== undefined);
  creationRequest.forget();
  expect(await unwanted).toBeUndefined();
  vi.stubGlobal("fetch", fetch);
});

test("the post of a message brings its other pages when somebody looks at it", async () => {
  const { message } = conversations
    .of(NEWS)
    .messages.find((edge) => edge.message.item?.pageIds?.length === 3)!;
  const post = messageItemOf(message);
  // A copy of the message gives the same item, so it isn't found by the identity of the message
  // object. Pages loaded once are therefore there for each copy.
  expect(post).toBe(messageItemOf({ ...message }));
  expect((await post.ensure())?.pages).toHaveLength(3);
});

test("the number of unread messages follows what others write", async () => {
  const end = unreadMessages.watch();
  // The count is undefined until it has been loaded; taken too early, `before` would be no number
  // to add to.
  await when(() => unreadMessages.count !== undefined);
  const before = unreadMessages.count!;
  addMessage(service, { conversationId: TEACHERS, authorId: DEMO.coteacher, content: "Coffee?" });
  await when(() => unreadMessages.count !== before);
  expect(unreadMessages.count).toBe(before + 1);
  end();
});

test("two people's own conversation is found, as long as they can write there", () => {
  const find = () => retrieveEstablishedDirectConversation(DEMO.teacher, DEMO.family);
  expect(find()).toBe(direct());
  expect(retrieveEstablishedDirectConversation(DEMO.teacher, "person.nobody")).toBeUndefined();
});

test("who is blocked is known after loading, and who blocks gets no answer", async () => {
  await updateUserBlockStatus("person.helper-2", true);
  // Blocking somebody before the list is loaded must leave it undefined. A list with just this one
  // person would pass for complete, and "person.helper-1", who is blocked in the demo data
  // already, would be missing.
  expect(blockedPeople.ids, "one is not the whole list").toBeUndefined();
  await loadBlockedUsers();
  expect(isUserBlocked("person.helper-2")).toBe(true);
  expect(isUserBlocked("person.helper-1")).toBe(true);
  await updateUserBlockStatus("person.helper-1", false);
  expect(isUserBlocked("person.helper-1")).toBe(false);
});

test("what came while nobody listened is there after a refresh", async () => {
  const id = "conv.group-7";
  const { list } = conversations;
  await refreshConversations();
  // With nothing new, a refresh leaves the list as it was, including its order.
  expect(conversations.list).toEqual(list);
  // Changed in the database, past the functions of the service. One more than the highest time
  // puts this conversation at the top once the page asks again.
  service.db.run(
    "UPDATE conversation SET last_updated = (SELECT max(last_updated) + 1 FROM conversation) WHERE conversation_id = @id",
    { id },
  );
  await refreshConversations();
  expect(conversations.list[0]?.id).toBe(id);
  expect(conversations.list.length).toBeGreaterThanOrEqual(list.length);

  // Nor is that lost to which somebody scrolls meanwhile.
  await loadConversations();
  service.db.run("UPDATE conversation SET last_updated = last_updated + 1 WHERE conversation_id = @id", {
    id,
  });
  // Both run at once and both write to the list. Two pages of 15 have to make 30: neither may
  // overwrite what the other has added.
  await Promise.all([refreshConversations(), loadMoreConversations()]);
  expect(conversations.list).toHaveLength(30);
});

test("the welcome stands among the messages once its place is loaded, and is read but once", async () => {
  await loadConversations();
  conversations.person = { ...conversations.person!, firstAccessToMessaging: null };
  // Inserted, but not yet listed: its place lies further down than the first page reaches, and
  // showing it now would put it above conversations still to be loaded.
  insertWelcomeMessage(false, "teacher");
  const isShown = () => conversations.list.some(({ label }) => label === "Welcome to Messages!");
  expect(isShown()).toBe(false);
  // Each turn loads a page, until `loadMoreConversations` resolves to false at the end of the
  // list.
  while (await loadMoreConversations());
  expect(isShown()).toBe(true);
  expect(conversations.list.at(-1)?.readStatus?.unreadCount).toBe(1);
  await updateWelcomeMessageReadStatus();
  expect(conversations.list.at(-1)?.readStatus?.unreadCount).toBe(0);
  // Loads the account anew, so the mark is shown to have reached the service and not just the
  // page.
  await reloadAccount();
  expect(accountStore.authUser?.seen_feature_nux).toContain("MESSAGING_GC_WELCOME_MESSAGE");
});

test("what hadn't arrived when its author's page or sign-in ended goes out when they are back, once", async () => {
  lose("mutation sendMessage");
  await sendMessage(DIRECT, "Sleep well");
  // From here requests reach the service, but their answers never come. The page can't know that
  // the message has arrived and has to keep it.
  vi.stubGlobal("fetch", async (address: string, init?: RequestInit) => {
    await fetch(address, init);
    return new Promise(() => {});
  });
  // Awaiting this would never end, so the test waits for the pending message instead.
  void sendMessage(DIRECT, "Sleep tight");
  await when(() => direct().pendingMessages.length === 2);

  // Stands for the end of the page or sign-in: the pending messages leave the store, and only the
  // outbox still has them.
  conversations.clearUserData();
  vi.stubGlobal("fetch", fetch);
  sendOutbox();
  await when(() => contents(DIRECT)[0] === "Sleep tight");
  expect(direct().pendingMessages).toEqual([]);
  // "Sleep tight" goes out again although the service already had it. Two rows in all show that
  // the repeated one wasn't stored a second time.
  expect(service.db.count("SELECT count(*) FROM message WHERE content LIKE 'Sleep %'")).toBe(2);
  expect(findOutbox(DEMO.teacher)).toEqual([]);
});
