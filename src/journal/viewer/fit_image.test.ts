/*
 * Checks where fitImage puts a picture in its box, for low, wide, high and missing pictures.
 */
import { expect, test } from "vitest";
import { fitImage } from "./fit_image";

const page = { width: 800, height: 600 };

test.each([
  ["a low box leaves room beside", page, 1000, 300, [1000, 300, 400, 300, 300]],
  ["a wide picture gets no room to spare", page, 400, 410, [400, 300, 400, 300, 0]],
  ["a high picture is limited", { width: 300, height: 900 }, 720, 410, [720, 410, 136.7, 410, 291.7]],
  ["a picture without a size takes no place", {}, 400, 410, [400, 410, 0, 0, 200]],
])("%s", (_, size, boxWidth, maxHeight, expected) => {
  const { width, height, imageWidth, imageHeight, left } = fitImage(size, boxWidth, maxHeight);
  const numbers = [width, height, imageWidth, imageHeight, left];
  // Rounds to one decimal: 300 by 900 in a height of 410 is 136.67 wide, and is compared as 136.7.
  expect(numbers.map((number) => Math.round(number * 10) / 10)).toEqual(expected);
});
