/*
 * Checks private answers to an announcement: whether its author can be answered, and how an answer
 * begun too early for a conversation of the two moves into that conversation later.
 * `beginPrivateReply` gives the id of a draft, the tests write into it, and `takeFirstReply`
 * empties it once the direct conversation is loaded.
 */
import { beforeEach, expect, test, vi } from "vitest";
import { DEMO_CONVERSATIONS } from "../../../../service/messaging/demo";
import { addMessage } from "../../../../service/messaging/messages";
import { DEMO } from "../../../../service/people/demo";
import { startTestConsole } from "../../../console/test_console";

const { kivora } = await startTestConsole();
const { openAccount } = await import("../../../core/account/open_account");
const { loadConversation } = await import("../../conversations/conversation_loading");
const { conversations } = await import("../../conversations/conversations");
const { draftOf } = await import("../../drafts/draft");
const { peopleCache } = await import("../../people/people_cache");
const { beginPrivateReply, begunReplies, replyConversation, takeFirstReply, takesPrivateReplies } =
  await import("./private_reply");

const signIn = (personId: string) => openAccount({ personId, authToken: kivora.as(personId).token });
beforeEach(() => signIn(DEMO.teacher));

test("an announcement tells by itself whether its author takes answers, before people are asked for", async () => {
  await signIn(DEMO.family);
  const news = conversations.of(DEMO_CONVERSATIONS.announcement);
  // The test loads nothing but the announcement, so the author has to be found among its own
  // people.
  await loadConversation(news.id);
  expect(takesPrivateReplies(news)).toBe(true);
  expect(replyConversation(beginPrivateReply(news, DEMO.teacher))?.author?.id).toBe(DEMO.teacher);
});

test("a first private answer waits for its reader, and goes on in the conversation that they begin", async () => {
  // Finds a person for every id without asking the service. `beginPrivateReply` needs somebody to
  // be found, but doesn't itself check whether they may be written to.
  vi.spyOn(peopleCache, "getCachedPerson").mockImplementation(
    (id) => ({ person: { id } }) as ReturnType<typeof peopleCache.getCachedPerson>,
  );
  const news = conversations.of(DEMO_CONVERSATIONS.announcement);
  const toFamily = draftOf(beginPrivateReply(news, DEMO.family));
  toFamily.write({ text: "Thank you, Rosa" });
  // The draft's id ends in the person's id, so a second answer from the same announcement leaves
  // Rosa's words alone.
  const toColleague = beginPrivateReply(news, DEMO.coteacher);
  draftOf(toColleague).write({ text: "Well done, Jonas" });
  expect(toFamily.text).toBe("Thank you, Rosa");

  const { direct } = DEMO_CONVERSATIONS;
  await loadConversation(direct);
  // Rosa is the only other person in this conversation, so her waiting draft is added to the
  // conversation's own and then cleared.
  takeFirstReply(conversations.of(direct));
  expect([draftOf(direct).text, toFamily.text]).toEqual(["Thank you, Rosa", ""]);
  // The other one still stands in the list, where its author finds it on the next page.
  expect(begunReplies()).toEqual([toColleague]);

  // The conversation had begun with it, and the browser died before it could store that.
  draftOf(direct).clear();
  toFamily.write({ text: "Sent" });
  addMessage(kivora.service, { conversationId: direct, authorId: DEMO.teacher, content: "Sent" });
  await loadConversation(direct);
  // Now the waiting words are also the last message. They count as sent and are cleared without
  // being added to the draft.
  takeFirstReply(conversations.of(direct));
  expect([draftOf(direct).text, toFamily.text]).toEqual(["", ""]);
});
