import { util, type FabricObject, type Group } from "fabric";
import { compareStructural } from "mobx";
import { isDrawingLayer } from "../objects/object_types";
import type { SavedObject } from "./canvas_scene_data";

/** A drawing layer that is on the canvas becomes what its record says when its newest strokes go, or come back. */
export interface LayerChange {
  layer: Group;
  record: SavedObject;
  /** All that are in it then. */
  strokes: FabricObject[];
}

/** Each stroke that joins a layer moves it, and the others within it. */
const PLACE: ("left" | "top" | "width" | "height")[] = ["left", "top", "width", "height"];

/**
 * Knows the strokes of drawings by the paths in their records, also those that an undo has taken away. A layer holds a
 * hundred of them, and would have to be built anew for each that comes or goes.
 */
export class KnownStrokes {
  readonly #strokes = new WeakMap<object, FabricObject>();
  readonly #paths = new WeakMap<FabricObject, object>();

  /** To be called with each record that a layer is built from or saved as: they share the paths of their strokes. */
  note(layer: Group, record: SavedObject): void {
    layer.getObjects().forEach((stroke, index) => {
      const saved = record.objects?.[index];
      if (!saved?.path) return;
      saved.path = this.#paths.get(stroke) ?? saved.path;
      this.#paths.set(stroke, saved.path as object);
      this.#strokes.set(saved.path as object, stroke);
    });
  }

  findChange(record: SavedObject, recordOf: (layer: Group) => object | undefined): LayerChange | undefined {
    if (!isDrawingLayer(record) || !record.objects?.length) return undefined;
    const strokes = record.objects.flatMap(({ path }) => this.#strokes.get(path as object) ?? []);
    const layer = strokes[0]?.parent;
    if (!layer?.canvas || strokes.length < record.objects.length) return undefined;
    const isOnlyStrokes =
      layer.getObjects().every((stroke, index) => stroke === (strokes[index] ?? stroke)) &&
      compareStructural(withoutStrokes(record), withoutStrokes(recordOf(layer)));
    return isOnlyStrokes ? { layer, record, strokes } : undefined;
  }
}

/** Answers the strokes that went or came. */
export function changeLayer({ layer, record, strokes }: LayerChange): FabricObject[] {
  const gone = layer.getObjects().slice(strokes.length);
  const back = strokes.slice(layer.size());
  layer.remove(...gone);
  layer.add(...back);
  strokes.forEach((stroke, index) => {
    stroke.set(util.pick(record.objects![index], PLACE));
    stroke.setCoords();
  });
  layer.set({ ...util.pick(record, PLACE), dirty: true });
  layer.setCoords();
  return [...gone, ...back];
}

function withoutStrokes(record: object | undefined): object {
  return { ...record, objects: undefined, ...Object.fromEntries(PLACE.map((key) => [key, undefined])) };
}
