/*
 * Runs posts that travel with messages end to end: a post is uploaded, attached through a GraphQL
 * mutation, and then opened by different callers through the item query, the item route and the
 * share link. All tests share one service and its database, so messages, posts and memberships
 * that one test adds are still there for those after it. Expectations pair a caller who may read
 * with one who may not, so that a check that lets everybody in or nobody in fails either way.
 */
import { expect, test } from "vitest";
import * as documents from "../../src/messaging/graphql/documents";
import { demoItemId } from "../journal/demo";
import { packPost, sendPost } from "../journal/test_posts";
import { DEMO } from "../people/demo";
import { startTestService, type Caller } from "../test_service";
import { DEMO_CONVERSATIONS } from "./demo";
import { ask } from "./test_messages";

/**
 * Started once while the module loads. No test resets it, so a test that counts or orders messages
 * has to allow for what earlier ones have sent.
 */
const kivora = await startTestService();
const rosa = kivora.as(DEMO.family);
const priya = kivora.as(DEMO.teacher);
/**
 * Whoever may not read gets another typename in the answer instead of an error, so the tests
 * compare __typename. The item's fields come only with ItemPayload.
 */
const item = `query ($itemId: String!) { item(input: { itemId: $itemId }) { __typename ... on ItemPayload {
  item { id version pageIds pages { caption compositeImageSize { width } } } } } }`;

/**
 * Uploads a post of two pages as the caller and returns its id. Entries in fields come last and so
 * override the defaults that mark it as an attachment for a message, while params go along with
 * the request itself. A refused upload fails here already, which is why tests that expect a
 * refusal call sendPost themselves.
 */
async function makePost(caller: Caller, fields = {}, params: Record<string, string> = {}): Promise<string> {
  const { entries } = packPost(
    undefined,
    { a: { caption: "Look!" }, b: {} },
    { is_attachment: true, attachment_target_type: "brevolin_message", ...fields },
  );
  const { outcome, response } = await sendPost(caller, entries, { type: "new_item", ...params });
  expect(outcome).toBe("OK");
  return response.item_id;
}

test("a post goes with a message, to those who read it", async () => {
  const itemId = await makePost(rosa);
  const mayRead = async (caller: Caller) =>
    (await ask(caller, item, { itemId })).__typename === "ItemPayload";
  // Nothing holds the post yet, so only its author can open it.
  expect([await mayRead(rosa), await mayRead(priya)]).toEqual([true, false]);
  const variables = { conversationId: DEMO_CONVERSATIONS.direct, content: "", tempId: "1", itemId };
  const { message } = await ask(rosa, documents.sendMessage, variables);
  // Only page a has a caption. The message shows it as the text of the post, because presentPost
  // falls back to the first page where the record has no text of its own.
  expect(message.item).toMatchObject({ id: itemId, text: "Look!", primaryType: "collection" });
  expect(
    (await ask(priya, documents.MessageItemQuery, { messageId: message.id })).message.item.pages,
  ).toHaveLength(2);
  // Sending opened the post to the other person in the direct conversation, and to her alone: the
  // coteacher stays out.
  expect([await mayRead(priya), await mayRead(kivora.as(DEMO.coteacher))]).toEqual([true, false]);

  // In the journal's own viewer, too, and by its link.
  const load = async (caller: Caller, more = {}) =>
    (await caller.get("/api/item_v2", { item_id: itemId, ...more })).outcome;
  expect([await load(priya), await load(kivora.as(DEMO.coteacher))]).toEqual(["OK", 403]);
  const byLink = () => load(kivora.visitor, { share_token: message.item.shareToken });
  expect(await byLink()).toBe("OK");

  // A draft in a second tab still offers to delete it.
  expect((await rosa.post("/api/item/delete", { item_id: itemId })).outcome).toBe(409);
  // The author got 409 when deleting the post while a message held it. Once the message is
  // removed, the teacher and the link lose the post, and the same deletion succeeds.
  await ask(rosa, documents.removeMessage, { messageId: message.id });
  expect([await mayRead(priya), await byLink()]).toEqual([false, 610]);
  expect((await rosa.post("/api/item/delete", { item_id: itemId })).outcome).toBe("OK");
});

test("a post of the journal is read there, where its class says who may", async () => {
  const itemId = demoItemId(1);
  expect((await ask(kivora.as("person.felix"), item, { itemId })).__typename).toBe("NotAllowed");
});

test("students draw for their teacher on a device of their own, not on one that the class shares", async () => {
  const felix = kivora.asClass(DEMO.room12, "person.felix");
  // The caller is a device of the class, so the upload names the student it is for.
  const itemId = await makePost(felix, {}, { user_id: "person.felix" });
  const { conversationId } = await ask(felix, documents.startConversation, {
    isClosedToGroup: false,
    personRecipients: [DEMO.teacher],
    initialMessageItemId: itemId,
  });
  const { conversation } = await ask(priya, documents.ConversationQuery, { conversationId });
  expect(conversation.messagesConnection.edges[0].message.item.id).toBe(itemId);
  // Packed and sent without makePost, which would fail on the 403 expected from the device of the
  // other class.
  const { entries } = packPost(undefined, { a: {} }, { attachment_target_type: "brevolin_message" });
  const obi = kivora.asClass(DEMO.room3, "person.obi");
  expect((await sendPost(obi, entries, { type: "new_item", user_id: "person.obi" })).outcome).toBe(403);
});

test("a class's device opens what its student has sent there, not what they sent elsewhere", async () => {
  const [person_id, class_id] = ["person.felix", DEMO.harbour];
  // Puts Felix into a second class besides the one whose device he uses. The row stays in the
  // shared database for the test that follows.
  kivora.service.db.put("class_member", { class_id, person_id, role: "student", join_date: 1 });
  const [device, atHome] = [kivora.asClass(DEMO.room12, person_id), kivora.as(person_id)];
  // Both rounds differ only in the teacher who begins the conversation. The same student makes
  // each post at home and sends it from there, so the different results on the device can come
  // only from the conversation that holds the post.
  for (const [teacher, isOpen] of [
    [DEMO.teacher, true],
    [DEMO.twoSchools, false],
  ] as const) {
    const itemId = await makePost(atHome);
    const message = { isClosedToGroup: false, personRecipients: [person_id], initialMessageContent: "Draw!" };
    const { conversationId } = await ask(kivora.as(teacher), documents.startConversation, message);
    const answer = { conversationId, content: "", tempId: "1", itemId };
    expect((await ask(atHome, documents.sendMessage, answer)).message.item.id).toBe(itemId);
    // The item query and the item route are both asked, since each must give the same answer for
    // the same post.
    const read = await ask(device, item, { itemId });
    const { outcome } = await device.get("/api/item_v2", { item_id: itemId });
    expect([read.__typename, outcome]).toEqual(isOpen ? ["ItemPayload", "OK"] : ["NotAllowed", 403]);
  }
});

test("texts in another language are offered for translation", async () => {
  const conversationId = "conv.with-beatriz-and-mateo";
  await ask(priya, documents.sendMessage, { conversationId, content: "👍", tempId: "1" });
  const { conversation } = await ask(priya, documents.ConversationQuery, { conversationId });
  // Messages come newest first, so the thumb that was just sent is in front of the Spanish one
  // that was there before.
  const [thumb, spanish] = conversation.messagesConnection.edges.map(({ message }: any) => message);
  expect(spanish.detectedLang).toBe("es");
  // The page offers nothing below.
  expect(spanish.detectedLangConfidence).toBeGreaterThan(0.8);
  // An emoji has no words to tell a language by, so nothing is detected.
  expect(thumb.detectedLang).toBeNull();

  const translate = `query { translateText(input: { texts: ["Hola", "Adiós"], targetLang: "en" }) {
    ... on TranslationPayload { translations } } }`;
  const { translations } = await ask(priya, translate);
  // Looks only for the source word within each result, in the order of the request. A result
  // without it gives undefined, which fails the comparison instead of throwing.
  expect(translations.map((text: string) => text.match(/Hola|Adiós/)?.[0])).toEqual(["Hola", "Adiós"]);
});
