/*
 * Checks what becomes of words that couldn't go where they were meant to, once somebody chooses to
 * write them anew. `writeAgain` queues the answer to the dialog and offers the words; the tests
 * then look at which draft took them and whether its recipients are still chosen. The modules are
 * imported only after the test console has started, and each test begins signed in as the teacher.
 */
import { beforeAll, beforeEach, expect, test } from "vitest";
import { DEMO } from "../../../../service/people/demo";
import { startTestConsole } from "../../../console/test_console";
import { loadi18nNamespaces } from "../../../strings";
import { DRAFT_ANNOUNCEMENT_ID, DRAFT_CONVERSATION_ID } from "../../graphql/placeholder_ids";

const { kivora, answers } = await startTestConsole();
const { openAccount } = await import("../../../core/account/open_account");
const { draftOf } = await import("../../drafts/draft");
const { draftRecipients } = await import("../../people/draft_recipients");
const { offerWords } = await import("./offer_words");

const ROSA = { id: DEMO.family, displayName: "Rosa" };
const signIn = (personId: string) => openAccount({ personId, authToken: kivora.as(personId).token });
const writeAgain = (text: string, more: { isClosedToGroup?: boolean; itemId?: string } = {}) => {
  // Queued first, because `offerWords` waits for an answer before it touches a draft.
  answers.push("write");
  return offerWords({ title: "", reason: "", text, ...more });
};
beforeAll(() => loadi18nNamespaces());
beforeEach(() => signIn(DEMO.teacher));

test("lost words join a new message once, and reach nobody who was chosen before", async () => {
  const draft = draftRecipients.of(DRAFT_CONVERSATION_ID);
  draft.addPerson(ROSA);
  draftOf(DRAFT_CONVERSATION_ID).write({ text: "Dear Rosa" });
  await writeAgain("Between us");
  expect([draft.hasRecipients, draftOf(DRAFT_CONVERSATION_ID).text]).toEqual([
    false,
    "Dear Rosa\nBetween us",
  ]);

  // The draft already has the line "Between us", so nothing is added the second time and Rosa
  // stays chosen.
  draft.addPerson(ROSA);
  await writeAgain("Between us");
  expect([draft.hasRecipients, draftOf(DRAFT_CONVERSATION_ID).text]).toEqual([true, "Dear Rosa\nBetween us"]);

  // The words are there but the post isn't. Adding the post alone is enough to drop the recipients
  // again.
  await writeAgain("Between us", { itemId: "item.drawing" });
  expect(draftOf(DRAFT_CONVERSATION_ID)).toMatchObject({
    text: "Dear Rosa\nBetween us",
    itemId: "item.drawing",
    personRecipients: [],
  });
});

test("whoever can't announce anything writes a conversation", async () => {
  expect(await writeAgain("News", { isClosedToGroup: true })).toMatchObject({
    draftId: DRAFT_ANNOUNCEMENT_ID,
  });
  // A family can't announce, so the same `isClosedToGroup` now leads to the other draft.
  await signIn(DEMO.family);
  expect(await writeAgain("Thank you", { isClosedToGroup: true })).toMatchObject({
    draftId: DRAFT_CONVERSATION_ID,
  });
});
