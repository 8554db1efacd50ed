import { ActiveSelection, FabricObject, Shadow, classRegistry } from "fabric";
import { isRecord, type SavedObject } from "./canvas_scene_data";

// A saved page is other people's input, and the library copies every key of a record onto the object that it builds: a
// stored "render" would break the page for each of its readers.

/** Stands in for what can't be drawn. */
export const MISSING_OBJECT_TYPE = "kivoraMissing";

const LINKS_OF_LIVE_OBJECTS = ["canvas", "group", "parent", "controls", "__proto__"];
const DEEPEST = 30;
/** Shown by the editor around the canvas, which would break over anything else. */
const SHOWN_TEXTS = ["kivoraAltText", "audioSrc", "destination", "title", "url"];

const storedRecords = new WeakMap<SavedObject, SavedObject>();

/** The record as it was stored, for one that was made safe. */
export function storedRecordOf(record: SavedObject): SavedObject {
  return storedRecords.get(record) ?? record;
}

/** A copy from which the library can build the object and all that is in it. */
export function safeRecord(stored: SavedObject, depth = 0): SavedObject {
  let safe: SavedObject = { type: MISSING_OBJECT_TYPE };
  if (depth < DEEPEST && canBeBuilt(stored)) {
    const copy = safeCopy(stored, depth) as SavedObject;
    if (copy.clipPath?.type !== MISSING_OBJECT_TYPE) safe = copy;
  }
  storedRecords.set(safe, stored);
  return safe;
}

function safeRecords(stored: SavedObject[], depth = 0): SavedObject[] {
  return stored.filter(isRecord).map((record) => safeRecord(record, depth));
}

function canBeBuilt(record: SavedObject): boolean {
  if (typeof record.type !== "string" || !classRegistry.has(record.type)) return false;
  const { prototype } = classRegistry.getClass<typeof FabricObject>(record.type);
  return (
    prototype instanceof FabricObject &&
    prototype !== ActiveSelection.prototype &&
    (!("getSrc" in prototype) || Boolean(record.src)) &&
    (record.objects === undefined || Array.isArray(record.objects))
  );
}

export function safeCopy(record: Record<string, unknown>, depth = 0): Record<string, unknown> {
  const forbidden = forbiddenKeys(record.type);
  const copy: Record<string, unknown> = {};
  for (const [key, value] of Object.entries(record)) {
    if (key.startsWith("_") || forbidden.has(key)) continue;
    const isNoText = typeof value !== "string" && SHOWN_TEXTS.includes(key);
    copy[key] = isNoText ? null : safeValue(key, value, depth + 1);
  }
  // The page couldn't be exported with a picture that came without permission.
  if ("src" in copy || "source" in copy) copy.crossOrigin = "anonymous";
  return copy;
}

function safeValue(key: string, value: unknown, depth: number): unknown {
  if (typeof value !== "object" || value === null || depth > 2 * DEEPEST) return value;
  if (key === "objects") return safeRecords(value as SavedObject[], depth);
  if (key === "clipPath") return safeRecord(value as SavedObject, depth);
  if (!Array.isArray(value)) return safeCopy(value as Record<string, unknown>, depth);
  // Strokes have thousands of commands, and these hold nothing but numbers.
  return key === "path" ? value : value.map((item) => safeValue("", item, depth + 1));
}

const forbiddenByPrototype = new Map<object, Set<string>>();

/** Methods, and what can only be read. The library makes shadows of records without a type. */
function forbiddenKeys(type: unknown): Set<string> {
  const { prototype: ownPrototype } =
    typeof type === "string" && classRegistry.has(type)
      ? classRegistry.getClass<typeof Shadow>(type)
      : Shadow;
  let keys = forbiddenByPrototype.get(ownPrototype);
  if (!keys) {
    keys = new Set(LINKS_OF_LIVE_OBJECTS);
    let prototype: object | null = ownPrototype;
    for (; prototype; prototype = Object.getPrototypeOf(prototype) as object | null) {
      for (const [key, { value, get, set }] of Object.entries(Object.getOwnPropertyDescriptors(prototype))) {
        if (typeof value === "function" || (get && !set)) keys.add(key);
      }
    }
    keys.delete("type");
    forbiddenByPrototype.set(ownPrototype, keys);
  }
  return keys;
}
