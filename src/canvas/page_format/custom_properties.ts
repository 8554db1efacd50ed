import type { FabricObject } from "fabric";
import { extendMethod } from "../scene/extend_method";
import type { SavedObject } from "./canvas_scene_data";

type ObjectClass = { prototype: FabricObject };

/** The properties of every class in the order of registration, and the methods that take them where a class has one. */
const _kivoraProperties = new Map<string, string>();

/** Gives all objects of the class, and of those derived from it, saved properties with these defaults. */
export function registerCustomProperties(objectClass: ObjectClass, defaults: Record<string, unknown>): void {
  const names = Object.keys(defaults);
  Object.assign(objectClass.prototype, defaults);
  for (const name of names) _kivoraProperties.set(name, `set${name[0].toUpperCase()}${name.slice(1)}`);
  extendSerialization(objectClass, (object) => {
    const values: Record<string, unknown> = {};
    for (const name of names) {
      const value = object[name as keyof FabricObject];
      if (value !== undefined) values[name] = value;
    }
    return values;
  });
}

/** Adds keys to the saved records of a class, and of those derived from it. They replace keys of the same name. */
export function extendSerialization<T extends FabricObject>(
  objectClass: { prototype: T },
  extra: (object: T) => Record<string, unknown>,
): void {
  extendMethod(
    objectClass,
    "toObject",
    (original) =>
      function (this: T, ...names) {
        return Object.assign(original.apply(this, names), extra(this));
      },
  );
}

/**
 * Gives an object that was built from its record the custom properties exactly as they were saved: one that the record
 * lacks is absent, not at its default. Returns 0 when the object could not be built.
 */
export function deserializeKivoraProperties(record: SavedObject, object: FabricObject | undefined): 0 | 1 {
  if (!object) {
    console.error(`No object was found for a saved "${record?.type}"`);
    return 0;
  }
  const properties = object as unknown as Record<string, unknown>;
  for (const [name, setterName] of _kivoraProperties) {
    const setter = properties[setterName];
    if (typeof setter === "function") setter.call(object, record[name]);
    else if (properties[name] !== record[name]) properties[name] = record[name];
  }
  return 1;
}
