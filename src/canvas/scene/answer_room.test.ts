/*
 * Puts one fixed text among different neighbours on a square page and compares all four edges of
 * the room that it gets.
 */
import { expect, test } from "vitest";
import { findRoom, type Neighbour } from "./answer_room";

const PAGE = { left: 0, top: 0, right: 1000, bottom: 1000 };

const box = (isText: boolean, left: number, top: number, right: number, bottom: number): Neighbour => ({
  isText,
  left,
  top,
  right,
  bottom,
});
/**
 * Right of the text, but it ends at 50, above the question's top of 100, so it doesn't narrow the
 * room.
 */
const title = box(true, 600, 0, 800, 50);
const question = box(true, 100, 100, 500, 150);
const next = box(true, 100, 400, 500, 450);

// In the last row the arrow reaches to 220, inside the text. Not being text itself, it counts only
// up to 200.
test.each<[place: string, neighbours: Neighbour[], room: [number, number, number, number]]>([
  ["below a question", [title, question, next], [0, 150, 1000, 400]],
  ["where they touch", [box(true, 100, 100, 500, 210), next], [0, 210, 1000, 400]],
  ["that touches the next question", [question, box(true, 100, 220, 500, 270)], [0, 150, 1000, 220]],
  ["that is dropped over its question", [box(true, 100, 216, 500, 228), next], [0, 228, 1000, 400]],
  ["at the end of the page", [question], [0, 150, 1000, 1000]],
  ["on a photo", [box(false, 0, 0, 1000, 1000), question, next], [0, 150, 1000, 400]],
  ["on a line to write on", [question, box(false, 100, 240, 500, 242), next], [0, 150, 1000, 400]],
  ["that touches the line above it", [box(false, 100, 210, 500, 212), next], [0, 200, 1000, 400]],
  ["in the first of two columns", [question, next, box(true, 550, 100, 950, 150)], [0, 150, 550, 400]],
  [
    "between its arrow and another text",
    [next, box(false, 20, 200, 220, 220), box(true, 450, 200, 600, 250)],
    [200, 200, 450, 400],
  ],
])("a text %s", (_, neighbours, [left, top, right, bottom]) => {
  // A quarter of its width is 50: what ends by 250 or starts from 350 on is beside it.
  const text = { left: 200, top: 200, right: 400, bottom: 260 };
  // With the line at 230, what ends by then is above. Other texts are below if they start after
  // (200 + 230) / 2 = 215, as 220 does.
  expect(findRoom(text, 230, neighbours, PAGE)).toEqual({ left, top, right, bottom });
});
