/*
 * Checks the colour that a share of approved responses leads to, and the initials made from an
 * activity's name.
 */
import { expect, test } from "vitest";
import { initialsOf } from "../marks/initials";
import { getProgressStatus } from "./progress_status";

/**
 * Each colour is named after its index, so an expected "c2" means the third one.
 */
const scheme = (length: number) => Array.from({ length }, (_, index) => `c${index}`);

// 3 of 4 is 75 percent, which still falls within the grade up to 75. Schemes of 3 or 8 colours
// have no grades of their own and get the built-in colours.
test.each([
  [5, 3, 4, "c2"],
  [5, 4, 4, "c4"],
  [5, 99, 100, "c3"],
  [4, 4, 5, "c3"],
  [4, 0, 3, "c1"],
  [6, 3, 4, "c3"],
  [7, 9, 10, "c5"],
  [3, 1, 2, "#962D3D"],
  [8, 1, 1, "#356C3B"],
  [5, 0, 0, undefined],
])("with %i colours, %i of %i approved are %s", (colors, approved, assigned, color) => {
  const cells = Array.from({ length: assigned }, (_, index) => ({
    prompt_id: "p",
    student_id: String(index),
    approval_status: index < approved ? (1 as const) : null,
  }));
  expect(getProgressStatus(cells, scheme(colors)).progressStatusColor).toBe(color);
});

test("an activity without a picture is known by the first letters of its words", () => {
  expect(initialsOf("3 Écoute active")).toBe("ÉA");
  expect(initialsOf("Math Unit Review Quiz")).toBe("MUR");
});
