/*
 * Tests openMessagingDraft against a test console with a signed-in teacher, where only the choice
 * of recipients is replaced by a mock. The tests share one draft and one browser history, so each
 * step starts from what the last one left, and their order matters.
 */
import { beforeAll, expect, test, vi } from "vitest";
import { DEMO } from "../../../service/people/demo";
import { startTestConsole } from "../../console/test_console";
import { ConversationType } from "../graphql/enums";
import { DRAFT_CONVERSATION_ID } from "../graphql/placeholder_ids";

const { kivora, alerts, answers } = await startTestConsole();
const openChooseRecipients = vi.fn<(inputs: object) => { result: Promise<object | undefined> }>();
// Unlike vi.mock, doMock isn't hoisted and affects only later imports. The modules below are
// therefore imported dynamically, after it.
vi.doMock("./dialogs", () => ({ openChooseRecipients }));
const { openAccount } = await import("../../core/account/open_account");
const { browserHistory } = await import("../../core/routing/history");
const { draftOf } = await import("../drafts/draft");
const { draftRecipients } = await import("../people/draft_recipients");
const { openMessagingDraft } = await import("./open_messaging_draft");

beforeAll(() => openAccount({ personId: DEMO.teacher, authToken: kivora.as(DEMO.teacher).token }));

const ROSA = { id: DEMO.family, displayName: "Rosa" };
const KWAME = { id: DEMO.family2, displayName: "Kwame" };
const open = (options: Parameters<typeof openMessagingDraft>[1]) =>
  openMessagingDraft(ConversationType.Conversation, options);
/**
 * Recipients and text are kept in two places, and a reset has to show in both.
 */
const draft = () => [
  draftRecipients.of(DRAFT_CONVERSATION_ID).personRecipients,
  draftOf(DRAFT_CONVERSATION_ID).text,
];

test("a draft begins anew once its writer agrees, unless it is to be kept", async () => {
  await open({ personRecipients: [ROSA], initialMessage: "His report" });
  expect(draft()).toEqual([[ROSA], "His report"]);
  expect(browserHistory.location.pathname).toBe("/c/conv.draft");
  // Without a reset nobody is asked: Kwame joins Rosa, and the text stays as no new one is given.
  await open({ personRecipients: [KWAME], resetDraft: false });
  expect(draft()).toEqual([[ROSA, KWAME], "His report"]);
  expect(alerts).toEqual([]);
  // No answer is waiting, so the question counts as declined and the draft stays whole.
  await open({ personRecipients: [KWAME] });
  expect(alerts).toHaveLength(1);
  expect(draft()).toEqual([[ROSA, KWAME], "His report"]);
  // Is taken by the next question, which lets the reset go through.
  answers.push("ok");
  await open({ personRecipients: [KWAME] });
  expect(draft()).toEqual([[KWAME], ""]);
});

test("who may choose among several recipients changes nothing by closing the choice", async () => {
  // Leaves the draft's path, so that the check below can tell that nothing has navigated.
  browserHistory.push("/");
  openChooseRecipients.mockReturnValueOnce({ result: Promise.resolve(undefined) });
  await open({ personRecipients: [ROSA, KWAME], selectRecipients: true });
  // Kwame is still there from the test before.
  expect([...draft(), browserHistory.location.pathname]).toEqual([[KWAME], "", "/"]);
  openChooseRecipients.mockReturnValueOnce({ result: Promise.resolve({ personRecipients: [ROSA] }) });
  await open({ personRecipients: [ROSA, KWAME], selectRecipients: true });
  // A single recipient is no choice, as 1 > 1 is false. The dialog is skipped and the count stays
  // at 2.
  await open({ personRecipients: [ROSA], selectRecipients: true });
  expect(openChooseRecipients).toHaveBeenCalledTimes(2);
  expect(draft()).toEqual([[ROSA], ""]);
});
