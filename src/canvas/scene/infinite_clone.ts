import { FabricImage, Textbox, type FabricObject, type XY } from "fabric";
import { ObjectLocking } from "../objects/object_locking";
import { deserializeKivoraProperties } from "../page_format/custom_properties";
import { buildObject } from "../page_format/page_builder";
import { StylePreset } from "../styles/style_preset";

const { ALLOW_MOVE_AND_ROTATE_ONLY } = ObjectLocking.LOCK_STATUS;

/** Whether objects can be made endless sources of copies. Only activities have such. */
export function getCanEditInfiniteClone(flag: unknown, isTemplateFlow: boolean): boolean {
  return isTemplateFlow && (flag === "ON" || flag === true);
}

/** Whether such sources leave a copy behind when they are dragged. */
export function getCanUseInfiniteClone(flag: unknown): boolean {
  return flag === "ON" || flag === true || flag === "VIEW_ONLY";
}

/** Leaves a new source at the old place, so that the object itself can be taken away. */
export async function duplicateInfiniteCloner(source: FabricObject, { x, y }: XY): Promise<void> {
  const { canvas } = source;
  if (!canvas) return;
  const index = canvas.getObjects().indexOf(source);
  const copy = await copyOf(source);
  if (source.canvas !== canvas) return;
  canvas.bringObjectToFront(source);
  copy.set({ left: x, top: y });
  canvas.insertAt(index, copy);
  copy.infiniteClone = true;
  for (const object of [copy, source])
    ObjectLocking.setLockStatusForObject(object, ALLOW_MOVE_AND_ROTATE_ONLY);
  source.infiniteClone = false;
  ObjectLocking.applyLockStatusToObject(source, ALLOW_MOVE_AND_ROTATE_ONLY);
}

/** Whether one may have come from the other. */
export function isAlike(one: FabricObject, other: FabricObject): boolean {
  // That of a copy is rounded.
  const isAsLarge =
    Math.abs(one.getScaledWidth() - other.getScaledWidth()) < 1 &&
    Math.abs(one.getScaledHeight() - other.getScaledHeight()) < 1;
  const styleOf = StylePreset.fromFabricObject;
  return isAsLarge && contentOf(one) === contentOf(other) && styleOf(one).isEqual(styleOf(other));
}

function contentOf(object: FabricObject): string {
  if (object instanceof FabricImage) return object.getSrc();
  return object instanceof Textbox ? object.text : `${object.type} ${object.kivoraShapeId}`;
}

/** A picture shares what is loaded: to load it again would leave its place empty for a moment. */
async function copyOf(object: FabricObject): Promise<FabricObject> {
  const record = object.toObject();
  if (!(object instanceof FabricImage)) return buildObject(record);
  const { type: _type, src: _src, filters: _filters, clipPath: _clipPath, ...options } = record;
  const copy = new (object.constructor as typeof FabricImage)(object.getElement(), options);
  deserializeKivoraProperties(record, copy);
  return copy;
}
