import { expect, test } from "vitest";
import { convertGradeLevelsArrayToDisplayString, sortStringArrayByIntValue } from "./grade_texts";

test("grades read as people say them", () => {
  const texts = [
    ["K", "1", "2", "5", "other"],
    ["Pre-K", "K"],
    ["12", "other"],
  ];
  expect(texts.map(convertGradeLevelsArrayToDisplayString)).toEqual([
    "Grades K-2, Grade 5, Other",
    "Grades Pre-K-K",
    "Grade 12, Other",
  ]);
  expect(sortStringArrayByIntValue(["K", "2", "1", "other", "Pre-K"])).toEqual([
    "K",
    "Pre-K",
    "1",
    "2",
    "other",
  ]);
});
