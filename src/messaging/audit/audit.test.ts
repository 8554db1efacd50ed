/*
 * Tests the messaging audit against a test service with demo data, then the date rules on their
 * own. The tests share one signed-in administrator and one messagingAudit store, so each begins by
 * loading the list it needs, and their order matters: the archiving test takes the administrator's
 * role away.
 */
import { beforeAll, expect, test } from "vitest";
import { DEMO_CONVERSATIONS } from "../../../service/messaging/demo";
import { DEMO } from "../../../service/people/demo";
import { startTestConsole } from "../../console/test_console";
import { dayjs, loadi18nNamespaces } from "../../strings";
import type { AuditScope } from "./messaging_audit";

/**
 * The modules below are imported dynamically because static imports would be evaluated before this
 * line, and so before the test console has started.
 */
const { kivora, holdReplies, alerts } = await startTestConsole();
const { openAccount } = await import("../../core/account/open_account");
const { messagingAudit } = await import("./messaging_audit");
const { peopleCache } = await import("../people/people_cache");
const { conversationSubtitle } = await import("../screens/list/conversation_subtitle");
const { conversationTitle } = await import("../screens/recipients/conversation_title");
const { AUDIT_DATE_FORMAT, dateRangeError, readDateRange, timesOf } = await import("./date_range");

const signIn = (personId: string) => openAccount({ personId, authToken: kivora.as(personId).token });

beforeAll(async () => {
  await loadi18nNamespaces();
  await signIn(DEMO.schoolAdmin);
});

const day = (daysAgo: number) => dayjs().subtract(daysAgo, "day").format(AUDIT_DATE_FORMAT);
/**
 * Spans 30 days, the longest range that dateRangeError accepts.
 */
const month = { startDate: day(30), endDate: day(0) };
const PERSON: AuditScope = { ...month, auditType: "person", auditId: DEMO.teacher, orgId: DEMO.school };

test("an administrator reads what somebody has written, page by page", async () => {
  await messagingAudit.loadConversations(PERSON);
  expect(messagingAudit.listRequest.error).toBeUndefined();
  expect(messagingAudit.targetName).toBe("Priya Raghunathan");
  // The list document asks for 15 conversations at a time, so this is one full page.
  expect(messagingAudit.list).toHaveLength(15);
  await messagingAudit.loadMoreConversations();
  // Counted as a set, so that a second page repeating the first would fail.
  expect(new Set(messagingAudit.list).size).toBeGreaterThan(15);

  const talk = messagingAudit.of(DEMO_CONVERSATIONS.teachers);
  await messagingAudit.loadConversation(talk.id);
  // 20 is the default of $numMessages in the conversation documents.
  expect([talk.isLoaded, talk.messages.length]).toEqual([true, 20]);
  const edited = talk.messages.find(({ message }) => message.hasEdits)!.message;
  expect(edited.changedActionsConnection?.pageInfo?.hasNextPage).toBe(false);
  await messagingAudit.loadMoreMessages(talk.id);
  expect(talk.messages.length).toBeGreaterThan(20);
});

test("a conversation of two others tells what the one is with whom its title begins", async () => {
  await messagingAudit.loadConversations(PERSON);
  // Puts both people into the cache before the title and the role are worked out for them.
  await peopleCache.updateBasicPeopleCache([DEMO.teacher, DEMO.family]);
  const talk = messagingAudit.of(DEMO_CONVERSATIONS.direct);
  expect(conversationTitle(talk)).toMatch(/^Rosa Marchetti.*, Priya Raghunathan$/);
  expect(conversationSubtitle(talk).role).toBe("parent");
});

test("the newest choice of days wins, and takes the old conversations away", async () => {
  // Both loads start before the replies are let go, so the first can't simply finish before the
  // second begins.
  const letGo = holdReplies("/kv2_gql");
  const first = messagingAudit.loadConversations(PERSON);
  const second = messagingAudit.loadConversations({ ...PERSON, auditType: "class", auditId: DEMO.room12 });
  letGo();
  await Promise.all([first, second]);
  expect(messagingAudit.targetName).toBe("Room 12");
  // The first test loaded this conversation into the same store; a new scope must not keep it.
  expect(messagingAudit.of(DEMO_CONVERSATIONS.teachers).isLoaded).toBe(false);
});

test("archiving shows at once, and is taken back when the service refuses", async () => {
  await messagingAudit.loadConversations(PERSON);
  const talk = messagingAudit.list.find(({ isArchived }) => !isArchived)!;
  // Changed directly in the database, so the client learns of it only when its next request is
  // refused. It isn't put back, so tests after this one can't count on an administrator.
  kivora.service.db.run("UPDATE person_role SET role = 'teacher' WHERE person_id = @id", {
    id: DEMO.schoolAdmin,
  });
  // Not awaited yet: the next line checks the state before the service has answered.
  const closing = messagingAudit.setArchived(talk.id, true);
  expect(talk.isArchived).toBe(true);
  await closing;
  expect(talk.isArchived).toBe(false);
  expect(alerts).toHaveLength(1);

  // Who administers the school no longer sees nothing of it either.
  await messagingAudit.loadMoreConversations();
  expect([messagingAudit.isUnauthorized, messagingAudit.list]).toEqual([true, []]);
});

test("the days count as they begin and end here", () => {
  const { startTime, endTime } = timesOf({ startDate: "2024-03-01", endDate: "2024-03-07" });
  // Any offset is accepted, so the test passes in whatever time zone it runs.
  expect(startTime).toMatch(/^2024-03-01T00:00:00[+-]\d\d:\d\d$/);
  expect(endTime).toMatch(/^2024-03-07T23:59:59[+-]\d\d:\d\d$/);
});

// Numbers are days ago, so 0 to 1 begins today and ends yesterday. From 31 to 0 is one day over
// the limit of 30, and the message names 31 because it says "shorter than".
test.each([
  [30, 0, "start", undefined],
  [31, 0, "end", "Please select a date range shorter than 31 days."],
  [0, 1, "start", "The start date must come before the end date."],
  [0, 1, "end", "The end date must come after the start date."],
] as const)("from %i to %i days ago, the %s changed last", (from, to, changed, words) => {
  const { start, end } = readDateRange({ startDate: day(from), endDate: day(to) });
  expect(dateRangeError(start, end, changed)).toBe(words);
});
