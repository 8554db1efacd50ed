/*
 * Checks who is picked by chance and by ticks, with fixed numbers in place of chance.
 */
import { expect, test } from "vitest";
import { chosenStudents } from "./chosen_students";

const students = ["ada", "ben", "cem"].map((person_id) => ({ person_id }));

test("chance leaves out some students, but never all of them", () => {
  // Only numbers above 0.2 keep a student, so ben goes at exactly 0.2.
  const numbers = [0.21, 0.2, 0.9];
  expect(chosenStudents(students, "random", [], () => numbers.shift()!)).toEqual(["ada", "cem"]);
  // Nobody is drawn, so the first steps in.
  expect(chosenStudents(students, "random", [], () => 0)).toEqual(["ada"]);
  expect(chosenStudents([], "random", [])).toEqual([]);
});

test("who has left the class meanwhile is no longer among those chosen", () => {
  expect(chosenStudents(students, "chosen", ["cem", "dia"])).toEqual(["cem"]);
});
