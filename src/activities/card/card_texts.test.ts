/*
 * Checks how the state of the answers reads to a teacher, a student and a parent, and how
 * assignees are named. The test console and the strings must be ready before the tested modules
 * are imported, and the role comes from spies on the shared account store.
 */
import { expect, test, vi } from "vitest";
import type { Activity } from "../../core/records/activity";
import type { StudentRecord } from "../../core/records/class_info";
import { loadi18nNamespaces } from "../../strings";
import { startTestConsole } from "../../console/test_console";

await startTestConsole();
await loadi18nNamespaces();
/**
 * Imported dynamically because static imports would be evaluated before the two awaits above.
 */
const { accountStore } = await import("../../core/account/account_store");
const { namesOfAssignees, responsesText } = await import("./card_texts");

/**
 * The parent's row gets these counts too and still expects zeros, since only instructors are shown
 * them.
 */
const counts = {
  approved_response_count: 1,
  unapproved_response_count: 0,
  draft_response_count: 1,
  assignees_without_response_count: 2,
};
const draft = { draft_response_item_ids: ["item.1"] };

test.each<[string, Partial<Activity>, string]>([
  ["teacher", counts, "1 Response, 0 Waiting for Approval, 1 Draft, 2 Not Responded"],
  ["student", {}, "Waiting for Response"],
  ["student", draft, "1 Draft"],
  ["student", { respondents: { objects: [{ person_id: "person.1" }] } }, "Done"],
  ["student", { state: "archived" }, "Activity Archived"],
  ["parent", counts, "0 Responses, 0 Waiting for Approval, 0 Not Responded"],
])("a %s reads of %j", (role, activity, words) => {
  // All three are set anew for each row, so that no role is left over from the row before.
  vi.spyOn(accountStore, "isInstructor").mockReturnValue(role === "teacher");
  vi.spyOn(accountStore, "currentRole", "get").mockReturnValue(role as "student");
  vi.spyOn(accountStore, "personId", "get").mockReturnValue("person.1");
  expect(responsesText({ prompt_id: "prompt.1", ...activity })).toBe(words);
});

const students = ["Ada", "Ben", "Cem", "Dia", "Eva", "Fin", "Gus"].map((display_name) => ({
  person_id: `person.${display_name}`,
  display_name,
})) as StudentRecord[];
/**
 * Seven ids, so the list in the second row below is as long as the class although just two of them
 * match.
 */
const ids = students.map(({ person_id }) => person_id);

test.each([
  [ids, "All students"],
  // As many as the class has students, but others.
  [[...ids.slice(0, 2), "x", "x", "x", "x", "x"], "Ada and Ben"],
  [ids.slice(0, 6), "Ada, Ben, Cem, Dia, and 2 more"],
])("assignees %#", (assignees, text) => {
  expect(namesOfAssignees(assignees, students)).toBe(text);
});
