import { expect, test } from "vitest";
import { fitImage, fitWithButtons } from "./fit_image";

const page = { width: 800, height: 600 };

test.each([
  ["a low box leaves room beside", page, 1000, 300, [1000, 300, 400, 300, 300]],
  ["a wide picture gets no room to spare", page, 400, 410, [400, 300, 400, 300, 0]],
  ["a high picture is limited", { width: 300, height: 900 }, 720, 410, [720, 410, 136.7, 410, 291.7]],
  ["a picture without a size takes no place", {}, 400, 410, [400, 410, 0, 0, 200]],
])("%s", (_, size, boxWidth, maxHeight, expected) => {
  const { width, height, imageWidth, imageHeight, left } = fitImage(size, boxWidth, maxHeight);
  const numbers = [width, height, imageWidth, imageHeight, left];
  expect(numbers.map((number) => Math.round(number * 10) / 10)).toEqual(expected);
});

test.each([
  ["wide", page, 390, 590, [390, 293], true],
  ["upright, with room in a high window", { width: 3, height: 4 }, 390, 590, [390, 520], true],
  ["upright, in a low window", { width: 3, height: 4 }, 320, 398, [264, 352], false],
  ["as high as the phone that it was made on", { width: 390, height: 780 }, 320, 398, [199, 398], false],
])("a phone's buttons lie over no words: %s", (_, size, boxWidth, maxHeight, expected, areBelow) => {
  const { imageWidth, imageHeight, hasButtonsBelow } = fitWithButtons(size, boxWidth, maxHeight);
  expect([imageWidth, imageHeight].map(Math.round)).toEqual(expected);
  expect(hasButtonsBelow).toBe(areBelow);
});
