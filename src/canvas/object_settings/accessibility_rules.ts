import type { FabricObject } from "fabric";

/** Whether teachers may add caption files to videos. */
export function getCanEditVideoCaptions(flag: unknown): boolean {
  return flag === "ON" || flag === true;
}

/** Whether screen readers hear of an object of a page, and the keyboard reaches it. */
export function getFabricObjectIsAccessible({
  kivoraIsAccessible,
}: Pick<FabricObject, "kivoraIsAccessible">) {
  return kivoraIsAccessible ?? true;
}
