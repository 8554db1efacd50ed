/*
 * Checks the size, and in one case the scale, that fitPreview gives several kinds of page in a box
 * of 450 by 300.
 */
import { expect, it } from "vitest";
import { fitPreview } from "./fit_preview";

const box = { width: 450, height: 300 };
const photo = { type: "image", width: 600, height: 900 };
/**
 * Against a saved size of 768 by 512 its height is the larger excess, 1024 / 512 = 2, so the page
 * counts as 1536 by 1024.
 */
const marker = { type: "rect", kivoraImplicitBounds: true, width: 1024, height: 1024 };

it.each([
  ["fills the box with a wide page", { width: 1200, height: 800, objects: [] }, { width: 450, height: 300 }],
  ["lets a tall page stick out", { width: 800, height: 1200, objects: [] }, { width: 450, height: 675 }],
  ["shows a lone photo whole", { objects: [photo] }, { width: 200, height: 300 }],
  ["takes a square for any other page", { objects: [photo, photo] }, { width: 450, height: 450 }],
  [
    "shows all of a page that was saved zoomed in",
    { width: 768, height: 512, objects: [marker] },
    { width: 450, height: 300, scale: 450 / 1536 },
  ],
])("%s", (_, page, expected) => {
  expect(fitPreview(page, box)).toMatchObject(expected);
});
