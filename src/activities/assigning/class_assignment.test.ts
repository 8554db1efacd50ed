/*
 * Pins down the rules of ClassAssignment and its helpers: when a due date falls away, what a set
 * of ticks means, what is sent for the classes, and how a start time is rounded. Fixed times keep
 * the results independent of the clock.
 */
import { expect, test } from "vitest";
import { dayjs } from "../../strings";
import { chosenAmong, ClassAssignment, roundToQuarter, toClassMaps } from "./class_assignment";

const tomorrow = dayjs("2026-03-05T09:00");

test("a due date stays only where students have a day for their work", () => {
  const choice = new ClassAssignment("class.1");
  // From 09:00 to 23:00 are 14 hours, fewer than the 24 required, so the due date goes and takes
  // its archive flag along. The second one lies exactly 24 hours after the start, which is enough.
  choice.dueAt(tomorrow.hour(23), true);
  choice.startAt(tomorrow);
  expect([choice.due, choice.archivesWhenDue]).toEqual([undefined, false]);
  choice.dueAt(tomorrow.add(1, "day"));
  choice.startAt(tomorrow);
  expect(choice.due).toBeDefined();
});

test("only whoever ticks all of the class means all of it, not whoever ticks as many", () => {
  const everybody = ["person.1", "person.2"];
  expect(chosenAmong(everybody, new Set(everybody))).toBe(true);
  expect(chosenAmong(everybody, new Set())).toBe(true);
  // Two ticks in a class of two, yet person.2 is not among them.
  expect(chosenAmong(everybody, new Set(["person.1", "person.gone"]))).toEqual(["person.1", "person.gone"]);
});

test("a class without a choice gets the activity whole, at once", () => {
  const [plain, chosen] = [new ClassAssignment("class.1"), new ClassAssignment("class.2")];
  Object.assign(chosen, { students: ["person.1"], skills: ["skill.1"] });
  chosen.startAt(tomorrow);
  // toEqual passes over undefined properties, so the maps that are left out need no mention.
  expect(toClassMaps([plain, chosen])).toEqual({
    assignee_ids_map: '{"class.1":true,"class.2":["person.1"]}',
    skill_ids_map: '{"class.2":["skill.1"]}',
    schedule_date_map: `{"class.2":${tomorrow.unix()}}`,
  });
});

test.each([
  ["10:07", "10:15"],
  ["10:15", "10:30"],
  ["10:59", "11:00"],
])("at %s one begins with %s", (now, offered) => {
  // The same time serves as now, so it counts as passed: 10:07 gains 8 minutes, 10:15 a full 15.
  const time = dayjs(`2026-03-05T${now}`);
  expect(roundToQuarter(time, time).format("HH:mm")).toBe(offered);
});
