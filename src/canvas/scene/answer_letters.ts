import type { FabricObject, Textbox } from "fabric";
import { isLabel } from "../objects/object_types";
import type { Size } from "./object_geometry";

/** A share of the page's longer side. Most worksheets are photos of paper, with letters that nobody knows. */
const LARGEST = 1 / 40;

/** Heights of its letters that a text may be wide, whatever stands beside it. */
export const LEAST_WIDTH = 12;

/** What somebody has written on a worksheet, and not its teacher. */
export function isAnswer(object: FabricObject): boolean {
  return (object as Textbox).ownScale !== undefined || Boolean(object.createdFromShortcutToolTypes?.length);
}

/** The size of most of the teacher's letters, in units of the page. */
export function lettersOfSheet(objects: FabricObject[], { width, height }: Size): number {
  const texts = objects.filter((object) => isLabel(object) && !isAnswer(object)) as Textbox[];
  const sizes = texts.map(({ fontSize, scaleY }) => fontSize * scaleY).sort((one, other) => one - other);
  // Of a title and a question that of the question.
  const middle = sizes[Math.ceil(sizes.length / 2) - 1] ?? Infinity;
  return Math.min(middle, LARGEST * Math.max(width, height));
}
