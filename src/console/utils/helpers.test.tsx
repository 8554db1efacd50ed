/*
 * Checks the small functions that turn grades, names, shares and picture sizes into what people
 * see. The texts are loaded once before all tests, since names.tsx takes its words from the
 * translations. Expected values are written out in full, so a changed translation can fail a test
 * as well.
 */
import { renderToStaticMarkup } from "react-dom/server";
import { beforeAll, expect, test } from "vitest";
import { loadi18nNamespaces } from "../../strings";
import { convertGradeLevelsArrayToDisplayString, sortStringArrayByIntValue } from "./grade_texts";
import {
  generateTeacherNameList,
  getSlicedId,
  getTaggedStudentNameString,
  setupTextListPopover,
} from "./names";
import { percentage } from "./page";
import { getAdjustedImageUrl, getDisplayDimensionsWithRatio } from "./pictures";

beforeAll(loadi18nNamespaces);

test("grades read as people say them", () => {
  const texts = [
    ["K", "1", "2", "5", "other"],
    ["Pre-K", "K"],
    ["12", "other"],
  ];
  // Neighbours join into a range, so K, 1 and 2 become "K-2" while 5 stands alone. "Pre-K-K" is
  // the range from Pre-K to K.
  expect(texts.map(convertGradeLevelsArrayToDisplayString)).toEqual([
    "Grades K-2, Grade 5, Other",
    "Grades Pre-K-K",
    "Grade 12, Other",
  ]);
  // K and Pre-K stay in the order in which they came, ahead of the numbers.
  expect(sortStringArrayByIntValue(["K", "2", "1", "other", "Pre-K"])).toEqual([
    "K",
    "Pre-K",
    "1",
    "2",
    "other",
  ]);
});

const students = ["Ada", "Ben", "Cem", "Dia", "Eva", "Fin", "Gus"].map((display_name) => ({
  person_id: `person.${display_name}`,
  display_name,
}));
const ids = students.map(({ person_id }) => person_id);

test.each([
  [ids, "Room 12", "All students in Room 12"],
  [ids, undefined, "All students"],
  // As many as the class has students, but others.
  [[...ids.slice(0, 2), "x", "x", "x", "x", "x"], undefined, "Ada and Ben"],
  [ids.slice(0, 6), undefined, "Ada, Ben, Cem, Dia, and 2 more"],
])("tagged students %#", (tagged, className, text) => {
  // In the last case six of seven are tagged and the list holds five entries at most: four names,
  // and "2 more" as the fifth.
  expect(getTaggedStudentNameString(tagged, students, className)).toBe(text);
});

test("names are words, whatever they hold", () => {
  const names = setupTextListPopover(["<img src=x>", "Ben"]);
  expect(renderToStaticMarkup(names)).toMatch(/&lt;img src=x&gt;<\/span>, <span/);
  const teachers = {
    a: { first_name: "Priya", last_name: "R." },
    b: { first_name: "Tom", display_name: "Mr T" },
  };
  // The order follows the ids, and "gone" drops out because it has no teacher. Tom lacks a last
  // name, so his display_name is used.
  expect(generateTeacherNameList(["b", "gone", "a"], teachers)).toEqual(["Mr T", "Priya R."]);
  // Only the first dot counts. Without one, indexOf gives -1 and the slice starts at 0, which
  // keeps the whole id.
  expect(["person.a.b", "plain"].map(getSlicedId)).toEqual(["a.b", "plain"]);
  expect([percentage(0.2567, 1), percentage(12)]).toEqual(["25.7%", "1,200%"]);
});

test("pictures", () => {
  expect(getAdjustedImageUrl("a/b.jpg?x=1", 200)).toMatch(
    /\/files\/resize\?url=a%2Fb\.jpg%3Fx%3D1&mode=clip&w=200$/,
  );
  // Both sizes fit a ratio of 4 to 3: a width of 400 allows a height of 300, and a height of 400
  // allows a width of 400 * 4 / 3, about 533.33.
  expect(getDisplayDimensionsWithRatio(400, 800)).toEqual({ width: 400, height: 300 });
  expect(getDisplayDimensionsWithRatio(800, 400).width).toBeCloseTo(533.33);
});
