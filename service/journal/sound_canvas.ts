import { isRecord } from "../http/json_values";

/** The numbers by which a page places and sizes its objects. No page comes near the limit. */
const MEASURES = [
  ...["left", "top", "width", "height", "scaleX", "scaleY", "skewX", "skewY", "angle"],
  ...["rx", "ry", "radius", "x1", "y1", "x2", "y2", "strokeWidth", "fontSize", "path", "points"],
];
const LARGEST_MEASURE = 1_000_000;

const DEEPEST = 100;

/**
 * Takes out of a saved page what is no object, or lies and reaches where nobody could ever see it: readers of pages
 * would stumble over it. Answers whether there was any. Works on the page itself, which was just parsed.
 */
export function removeUnsoundObjects(page: Record<string, unknown>): boolean {
  const sides = ["width", "height"].filter((side) => !isMeasure(page[side]));
  for (const side of sides) delete page[side];
  return clean(page, 0) || sides.length > 0;
}

function clean(holder: Record<string, unknown>, depth: number): boolean {
  const { objects } = holder;
  if (!Array.isArray(objects) || depth > DEEPEST) return false;
  const sound = objects.filter((object) => isRecord(object) && hasMeasure(object));
  holder.objects = sound;
  const wereClean = sound.map((object) => !clean(object as Record<string, unknown>, depth + 1));
  return sound.length < objects.length || wereClean.includes(false);
}

function hasMeasure(object: Record<string, unknown>): boolean {
  return Object.entries(object).every(([key, value]) =>
    MEASURES.includes(key) ? isMeasure(value) : typeof value !== "number" || Number.isFinite(value),
  );
}

/** Strokes and lines are lists of numbers, and records of corners. */
export function isMeasure(value: unknown): boolean {
  if (typeof value === "number") return Math.abs(value) <= LARGEST_MEASURE;
  if (Array.isArray(value)) return value.every(isMeasure);
  return typeof value !== "object" || value === null || Object.values(value).every(isMeasure);
}
