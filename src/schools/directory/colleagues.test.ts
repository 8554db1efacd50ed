/*
 * Checks the line about teachers as it is read, with its three parts joined, for counts equal to
 * and above the number of names.
 */
import { expect, test } from "vitest";
import { describeTeachers } from "./colleagues";

test.each([
  [1, [], "1 Teacher at your school."],
  [25, [], "20+ Teachers at your school."],
  [25, ["Ann", "Bo", "Cy"], "Teachers at your school: Ann, Bo, Cy, and many more."],
  [5, ["Ann", "Bo", "Cy"], "Teachers at your school: Ann, Bo, Cy, and 2 more."],
  [3, ["Ann", "Bo", "Cy"], "Teachers at your school: Ann, Bo, and Cy"],
  [2, ["Ann", "Bo"], "Teachers at your school: Ann and Bo"],
  [1, ["Ann"], "1 Teacher at your school: Ann"],
])("%i teachers, of whom %j are named", (count, names, text) => {
  // The assertion holds because no row has a count of 0, which would give undefined.
  const line = describeTeachers(count, names, "your")!;
  expect(line.before + line.names + line.after).toBe(text);
});
