/*
 * Checks which names of a pasted list count as new, in a class with one Emma and with some names
 * typed beforehand.
 */
import { expect, test } from "vitest";
import { partNames } from "./listed_names";

const emma = { person_id: "emma", display_name: "Emma", is_sample_student: false };

test.each<[list: string[], typed: string[], added: string[]]>([
  [["Emma", "Ben"], [], ["Ben"]],
  // A second Emma has come.
  [["Ben", "Emma"], ["Emma"], ["Ben", "Emma"]],
  [["Emma", "Ben", "Emma"], ["Emma"], ["Emma", "Ben"]],
])("to a class with Emma the list %j, in which %j were typed, adds %j", (list, typed, added) => {
  expect(partNames(list, [emma], typed).added).toEqual(added);
});
