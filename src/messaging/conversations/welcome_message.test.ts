// @vitest-environment jsdom
import { expect, test } from "vitest";
import type { Role } from "../../core/records/account";
import { buildWelcomeConversation } from "./welcome_message";

test("each role is welcomed in its own words", () => {
  const textFor = (role: Role | undefined, orgTeachesOrgIds: string[] = []) =>
    buildWelcomeConversation(role, { orgTeachesOrgIds }, false).messagesConnection!.edges[0]!.message.content;
  expect(textFor("teacher", ["org.1"])).toMatch(
    /loved.*\n[^]*\/MessagesforTeachers\n[^]*\/MessagesforFamilies$/,
  );
  expect(textFor("teacher")).toMatch(/wonderful school year!\n\n.*\n• .*\/MessagesforTeachers$/);
  expect(textFor("student")).toMatch(/Ask your teacher a question\n[^]*And more!\n$/);
  expect(textFor("parent")).toMatch(/over 100 languages\n• And more!\n$/);
  expect(textFor("org_admin")).toMatch(/\/MessagesforAdministrators\n/);
  expect(textFor(undefined)).toBe("");
});

test("it dates from the day on which somebody could first read it", () => {
  const dateFor = (firstAccessToMessaging: string | null, accountSeconds?: number) =>
    buildWelcomeConversation("parent", { firstAccessToMessaging }, true, accountSeconds).lastUpdated;
  // Three in the afternoon, in New York.
  expect(dateFor(null, 1)).toBe("2022-07-09T19:00:00.000");
  expect(dateFor("2024-05-06T07:08:09.010", 1)).toBe("2024-05-06T07:08:09.010");
  expect(dateFor("2024-05-06T07:08:09.010", Date.UTC(2025, 0) / 1000)).toBe("2025-01-01T00:00:00.000");
});
