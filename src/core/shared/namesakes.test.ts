/*
 * Runs typed lists against small classes and checks which entries stay without a student. Both
 * sides are split by readName and joined by wholeName, so "Garcia, Ana" meets "Ana Garcia".
 */
import { expect, test } from "vitest";
import { readName, wholeName } from "./names";
import { findNamesakes } from "./namesakes";

const student = (name: string, display_name = name) => ({ ...readName(name), display_name });

// With "Emma", "Emma Berg", "Emma" and one student, the whole name takes her in the first round,
// so both Emmas stay.
test.each<[list: string[], students: ReturnType<typeof student>[], left: string[]]>([
  [["Garcia, Ana", "Ben Lund"], [student("Ana Garcia")], ["Ben Lund"]],
  [["ZOE O'NEIL", "Zoë O’Neil"], [student("Zoë O'Neil")], ["Zoë O’Neil"]],
  [["Emma", "Emma Berg"], [student("Emma Berg", "Emma"), student("Emma")], []],
  [["Emma", "Emma Berg", "Emma"], [student("Emma Berg", "Emma")], ["Emma", "Emma"]],
  [["Em", "Emma Berg"], [student("Emma Berg", "Em")], ["Em"]],
  [["Trần Hường", "Trần Hương"], [student("Trần Hương")], ["Trần Hường"]],
  [["राम", "रमा"], [student("रमा")], ["राम"]],
  [["王小明", "王小红"], [student("王 小明")], ["王小红"]],
])("of the list %j a class of %j lacks %j", (list, students, left) => {
  const names = list.map((name) => wholeName(readName(name)));
  const found = findNamesakes(names, students);
  expect(list.filter((_, place) => !found[place])).toEqual(left);
});
