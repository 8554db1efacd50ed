import type { Locator } from "playwright-core";

/** Nobody has to scroll to it, and nothing lies over its upper or lower edge. */
export const isWhole = (element: Locator) =>
  element.evaluate((box) => {
    const { top, bottom, left, width } = box.getBoundingClientRect();
    const covering = [top + 2, bottom - 2].map((y) => document.elementFromPoint(left + width / 2, y));
    return covering.every((found) => found !== null && box.contains(found));
  });
