import type { FabricObject } from "fabric";

const keys = new WeakMap<FabricObject, number>();
let lastKey = 0;

/** Tells the objects of a page apart in a list: most have no id. */
export function objectKey(object: FabricObject): number {
  if (!keys.has(object)) keys.set(object, ++lastKey);
  return keys.get(object)!;
}
