/*
 * Checks that sections keep their places through moves, renames and lost activities.
 */
import { expect, test } from "vitest";
import { toOrder, toRows, withMove, withSection } from "./collection_order";

const activities = ["a", "b", "c"].map((prompt_id) => ({ prompt_id }));
const section = (section_name: string, index: number) => ({ section_name, section_description: "", index });

test("sections move with the activity that they begin with", () => {
  // The rows are Start, a, b, More, c. The first move gives More, Start, a, b, c and the second
  // More, c, Start, a, b.
  const rows = toRows(activities, [section("Start", 0), section("More", 2)]);
  // "More" and "c" change places with all before them.
  const moved = withMove(withMove(rows, 3, 0), 4, 1);
  const order = toOrder(moved);
  expect(order.activities.map(({ prompt_id }) => prompt_id)).toEqual(["c", "a", "b"]);
  expect(order.sections.map(({ section_name, index }) => [section_name, index])).toEqual([
    ["More", 0],
    ["Start", 1],
  ]);
});

test("a section that is dropped below everything stands where it stood", () => {
  // From a, More, b, c the section lands behind all three activities, so its old index 1 counts
  // again.
  const rows = toRows(activities, [section("More", 1)]);
  expect(withMove(rows, 1, 3)).toEqual(rows);
});

test("a renamed section keeps its place, and none is lost", () => {
  const old = section("Moer", 2);
  // The new section's index 0 gives way to the old 2, and 9 is cut to the last place, 2.
  const rows = withSection(toRows(activities, [old, section("Gone", 9)]), section("More", 0), old);
  expect(toOrder(rows).sections).toEqual([section("More", 2), section("Gone", 2)]);
});
