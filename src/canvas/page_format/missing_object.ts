import { FabricObject, classRegistry, util } from "fabric";
import type { SavedObject } from "./canvas_scene_data";
import { MISSING_OBJECT_TYPE, storedRecordOf } from "./safe_record";

const NOWHERE = {
  originX: "center",
  originY: "center",
  left: 0,
  top: 0,
  width: 0,
  height: 0,
  scaleX: 1,
  scaleY: 1,
  angle: 0,
} as const;

/**
 * Keeps the place of what can't be drawn now, such as a photo that didn't load: nobody sees or touches it, the page
 * keeps its size, and the record is saved back as it came.
 */
export class MissingObject extends FabricObject {
  static type = MISSING_OBJECT_TYPE;

  // No initial value: it would be set after the constructor and wipe what that has stored.
  declare private readonly record: SavedObject;

  constructor(safe: SavedObject) {
    const record = storedRecordOf(safe);
    super({ opacity: 0, strokeWidth: 0, selectable: false, evented: false, objectCaching: false });
    this.record = record;
    const place = Object.keys(NOWHERE) as (keyof typeof NOWHERE)[];
    this.set({ ...NOWHERE, ...util.pick(record, place) });
    if (!isWithinReach(this)) this.set(NOWHERE);
  }

  override toObject(): SavedObject {
    return this.record;
  }

  static override async fromObject(safe: object): Promise<never> {
    return new MissingObject(safe as SavedObject) as never;
  }
}

/** Page units. Farther out nothing is seen, and the page would shrink to a dot beside it. */
const FARTHEST = 100_000;

/** Also false when the place isn't made of numbers. */
export function isWithinReach(object: FabricObject): boolean {
  const { left, top, width, height } = object.getBoundingRect();
  return [left, top, width, height].every((extent) => Math.abs(extent) < FARTHEST);
}

let dot: CanvasRenderingContext2D | null = null;

/** An object that fails, for instance because of a colour that is none, would stop each drawing of its page. */
export function canBeDrawn(object: FabricObject): boolean {
  const size = { width: 1, height: 1, zoomX: 1, zoomY: 1, cacheTranslationX: 0, cacheTranslationY: 0 };
  dot ??= Object.assign(util.createCanvasElement(), { width: 1, height: 1 }).getContext("2d")!;
  try {
    object.drawObject(dot, false, { ...size, parentClipPaths: [] });
    return true;
  } catch {
    dot = null;
    return false;
  }
}

/** For what the library builds from a list of records: puts a placeholder where it failed. */
export async function replaceMissingObject<T>(
  record: Record<string, unknown>,
  object: T | undefined,
): Promise<T> {
  return object ?? (new MissingObject(record as SavedObject) as T);
}

export function registerMissingObject(): void {
  classRegistry.setClass(MissingObject);
}
