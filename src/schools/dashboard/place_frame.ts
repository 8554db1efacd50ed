import type { Frame } from "../../console/frame/frame";

/** A page about a school or district has its name in the title as soon as it is there. */
export function placeFrame({ name }: { name?: string }, page: string): Frame {
  return { title: name && `${name}: ${page}`, windowTitle: name, isWhite: true };
}
