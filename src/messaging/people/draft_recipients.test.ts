/*
 * Checks drafts of recipients against a test console: how they are merged, ordered and kept, what
 * the two resets leave behind, and which existing conversation is found. The console starts first,
 * then the modules under test are imported, and the teacher signs in before the first test. The
 * tests share the drafts that `draftRecipients` hands out, so each one changes what the next may
 * find.
 */
import { beforeAll, expect, test, vi } from "vitest";
import { DEMO_CONVERSATIONS } from "../../../service/messaging/demo";
import { DEMO } from "../../../service/people/demo";
import { startTestConsole } from "../../console/test_console";
import type { ClassRoleKey } from "../audiences/class_role_key";
import { ClassRecipientRole } from "../graphql/enums";
import { DRAFT_ANNOUNCEMENT_ID, DRAFT_CONVERSATION_ID } from "../graphql/placeholder_ids";

const { kivora } = await startTestConsole();
const { openAccount } = await import("../../core/account/open_account");
const { draftOf } = await import("../drafts/draft");
const { DraftRecipients, draftRecipients } = await import("./draft_recipients");

// Drafts are looked up by the signed-in person, so the account must be open before any test asks
// for one.
beforeAll(() => openAccount({ personId: DEMO.teacher, authToken: kivora.as(DEMO.teacher).token }));

const ROSA = { id: DEMO.family, displayName: "Rosa" };
const KWAME = { id: DEMO.family2, displayName: "Kwame" };
/**
 * The class name repeats the id, as these tests look at ids and roles alone.
 */
const key = (id: string, role: ClassRecipientRole): ClassRoleKey => ({
  __typename: "ClassRoleKey",
  role,
  classFilter: { id, className: id },
});

test("recipients are held once, in order, and stay on the device", () => {
  const draft = draftRecipients.of(DRAFT_ANNOUNCEMENT_ID);
  expect(draftRecipients.activeIds()).toEqual([]);
  draft.addClassRoleKeys([key("class.b", "TEACHER"), key("class.b", "FAMILY"), key("class.a", "STUDENT")]);
  // Adds a pair that is already held; the payload below must still name it once.
  draft.addClassRoleKeys([key("class.b", "FAMILY")]);
  // Classes are in order of id, and roles within a class in order of name, though they were added
  // otherwise.
  expect(draft.generateClassRoleKeyApiPayload()).toEqual([
    { classId: "class.a", roles: ["STUDENT"] },
    { classId: "class.b", roles: ["FAMILY", "TEACHER"] },
  ]);
  draft.addPerson(KWAME);
  draft.addPerson(ROSA, { role: "parent", relatedDataList: [{ className: "Room 12" }] });
  // Adding Kwame again must neither double him nor move him behind Rosa.
  draft.addPerson(KWAME);
  draft.removeClassRoleKey("class.b", "TEACHER");

  // Made directly, not through `of`, so it is a new object and must find everything in the draft
  // that was kept.
  const stored = new DraftRecipients(DRAFT_ANNOUNCEMENT_ID, DEMO.teacher);
  expect(stored.personRecipients).toEqual([KWAME, ROSA]);
  // Three pairs were held and one was removed.
  expect(stored.classRoleKeyRecipients).toHaveLength(2);
  expect(stored.personRelationshipContextMap[ROSA.id]?.role).toBe("parent");
  expect(draftRecipients.activeIds()).toEqual([DRAFT_ANNOUNCEMENT_ID]);
  draft.removePerson(ROSA.id);
  // The context of a person goes together with the person.
  expect(draft.personRelationshipContextMap).toEqual({});
});

test("a draft without recipients keeps what was written, one that is thrown away doesn't", () => {
  const draft = draftRecipients.of(DRAFT_ANNOUNCEMENT_ID);
  draftOf(DRAFT_ANNOUNCEMENT_ID).write({ text: "Tomorrow" });
  draft.resetRecipients();
  expect([draft.hasRecipients, draft.hasContent]).toEqual([false, true]);
  draft.reset();
  expect(draft.hasContent).toBe(false);
});

test("finds the conversation of the same people, and only that", async () => {
  const draft = draftRecipients.of(DRAFT_CONVERSATION_ID);
  draft.addPerson(ROSA);
  await draft.loadExactMatchingConversation();
  expect(draft.exactMatchingConversationRequestState.error).toBeUndefined();
  expect(draft.exactMatchingConversationId).toBe(DEMO_CONVERSATIONS.direct);
  // With a third person the same conversation is no longer an exact match, and the earlier id must
  // not linger.
  draft.addPerson({ id: DEMO.student, displayName: "Mateo" });
  await draft.loadExactMatchingConversation();
  expect(draft.exactMatchingConversationId).toBeUndefined();

  draft.resetRecipients();
  const sent = vi.spyOn(globalThis, "fetch");
  // Without recipients the look-up ends before it asks the service.
  await draft.loadExactMatchingConversation();
  expect(sent).not.toHaveBeenCalled();
});
