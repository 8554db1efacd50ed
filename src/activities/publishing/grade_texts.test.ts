/*
 * Checks that ticked grades are sorted, that neighbours become one range and that "other" stays by
 * itself.
 */
import { expect, test } from "vitest";
import { describeGrades } from "./grade_texts";

test("grades read as people say them, in whatever order they were ticked", () => {
  const texts = [
    ["5", "K", "other", "2", "1"],
    ["K", "Pre-K"],
    ["12", "other"],
  ];
  expect(texts.map(describeGrades)).toEqual([
    "Grades K-2, Grade 5, Other",
    "Grades Pre-K-K",
    "Grade 12, Other",
  ]);
});
