import { beforeAll, expect, test } from "vitest";
import { DEMO } from "../../../service/school/demo";
import { startTestConsole } from "../../console/test_console";
import { DRAFT_CONVERSATION_ID } from "../graphql/placeholder_ids";

const { kivora } = await startTestConsole();
const { openAccount } = await import("../../core/account/open_account");
const { browserHistory } = await import("../../core/routing/history");
const { draftOf } = await import("../drafts/draft");
const { draftRecipients } = await import("../people/draft_recipients");
const { openMessagingDraft } = await import("./open_messaging_draft");

beforeAll(() => openAccount({ personId: DEMO.teacher, authToken: kivora.as(DEMO.teacher).token }));

const ROSA = { id: DEMO.family, displayName: "Rosa" };
const KWAME = { id: DEMO.family2, displayName: "Kwame" };
const draft = () => [
  draftRecipients.of(DRAFT_CONVERSATION_ID).personRecipients,
  draftOf(DRAFT_CONVERSATION_ID).text,
];

test("a message from elsewhere begins anew", () => {
  openMessagingDraft([ROSA], "His report");
  expect(draft()).toEqual([[ROSA], "His report"]);
  expect(browserHistory.location.pathname).toBe("/c/conv.draft");
  openMessagingDraft([KWAME]);
  expect(draft()).toEqual([[KWAME], ""]);
});
