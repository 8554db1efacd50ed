/*
 * Lays one change at a time over a form without fault and looks for part of the message findFault
 * gives.
 */
import { expect, test } from "vitest";
import { findFault, type AssignmentForm } from "./assignment";

/**
 * The start is nine hours later than the end, but on the same day.
 */
const form: AssignmentForm = {
  classId: "class.room-12",
  start: new Date(2026, 2, 4, 18),
  end: new Date(2026, 2, 4, 9),
  count: "50",
  skillIds: "",
  statuses: ["draft"],
};

test.each<[changes: Partial<AssignmentForm>, fault: string]>([
  // One day, whatever the hour.
  [{}, "none"],
  [{ end: null }, "Must provide"],
  [{ count: "51" }, "up to 50"],
  [{ count: "0" }, "up to 50"],
  [{ count: "" }, "up to 50"],
  [{ end: new Date(2026, 2, 3) }, "must be before"],
  [{ statuses: [] }, "At least one"],
])("%o: %s", (changes, fault) => {
  // No fault is undefined, which becomes "none" here to fit the table.
  expect(findFault({ ...form, ...changes }) ?? "none").toContain(fault);
});
