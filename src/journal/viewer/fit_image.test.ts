import { expect, test } from "vitest";
import { fitImage } from "./fit_image";

const page = { width: 800, height: 600 };

test.each([
  [
    "a tall box leaves room above and below",
    page,
    { width: 400, height: 500 },
    undefined,
    [400, 500, 400, 300, 0, 100],
  ],
  [
    "a wide box leaves room beside",
    page,
    { width: 1000, height: 300 },
    undefined,
    [1000, 300, 400, 300, 300, 0],
  ],
  [
    "a feed gives a wide picture no room to spare",
    page,
    { width: 400, height: 410 },
    410,
    [400, 300, 400, 300, 0, 0],
  ],
  [
    "a feed limits a high picture",
    { width: 300, height: 900 },
    { width: 720, height: 410 },
    410,
    [720, 410, 136.7, 410, 291.7, 0],
  ],
  ["a picture without a size takes no place", {}, { width: 400, height: 410 }, 410, [400, 410, 0, 0, 200, 0]],
])("%s", (_, size, view, maxHeight, expected) => {
  const { width, height, imageWidth, imageHeight, left, top } = fitImage(size, view, maxHeight);
  const numbers = [width, height, imageWidth, imageHeight, left, top];
  expect(numbers.map((number) => Math.round(number * 10) / 10)).toEqual(expected);
});
