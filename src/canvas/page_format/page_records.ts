import type { FabricObject, Group, StaticCanvas } from "fabric";
import { compareStructural } from "mobx";
import { isDrawingLayer } from "../objects/object_types";
import { isRecord, type CanvasSceneData, type SavedFill, type SavedObject } from "./canvas_scene_data";
import { KnownStrokes } from "./drawing_layers";
import { MissingObject } from "./missing_object";
import { savePage, type BuiltPage, type KnownObjects } from "./page_builder";

/**
 * Remembers which saved records the objects of a canvas, and the filling of its background, are like. So an undo builds
 * only what it changes, and the steps of the history share the records of all that stayed as it was.
 */
export class PageRecords {
  /** What saving the object gave last, then the record that it was built from if that still says the same. */
  readonly #records = new WeakMap<object, readonly object[]>();
  readonly #strokes = new KnownStrokes();

  constructor(private readonly canvas: StaticCanvas) {}

  /** The page in its saved form. To save a thousand objects for one of them takes long: `changed` names these. */
  save(changed?: ReadonlySet<FabricObject>): CanvasSceneData {
    const { canvas } = this;
    const page = savePage(canvas, (object) => {
      const known = changed && !changed.has(object) && this.#records.get(object)?.[0];
      return (known || this.#keep(object, object.toObject())) as SavedObject;
    });
    if (typeof canvas.backgroundColor === "object") {
      const background = this.#keep(canvas.backgroundColor, page.background as object) as SavedFill;
      page.background = page.backgroundColor = background;
    }
    return page;
  }

  /** To be called when a page is ready: from now on, what saving its objects gives is compared with what it gives now. */
  noteShown({ objects, background, layerChanges }: BuiltPage, saved: CanvasSceneData): void {
    for (const { layer } of layerChanges) this.#records.delete(layer);
    const records = saved.objects.filter(isRecord);
    objects.forEach((object, index) => this.#noteBuilt(object, records[index]));
    if (typeof background === "object") {
      this.#noteBuilt(background, (saved.background ?? saved.backgroundColor) as object);
    }
  }

  #noteBuilt(object: { toObject(): object }, source: object): void {
    if (this.#records.has(object)) return;
    this.#set(object, source);
    const saved = this.#keep(object, object.toObject());
    if (saved !== source) this.#records.set(object, [saved, source]);
  }

  #keep(object: object, saved: object): object {
    const last = this.#records.get(object)?.[0];
    if (last && compareStructural(last, saved)) return last;
    this.#set(object, saved);
    return saved;
  }

  #set(object: object, record: object): void {
    this.#records.set(object, [record]);
    if (isDrawingLayer(object)) this.#strokes.note(object as Group, record as SavedObject);
  }

  /** A picture that couldn't be loaded is tried again. */
  get known(): KnownObjects {
    const { canvas } = this;
    const objects: object[] = canvas.getObjects().filter((object) => !(object instanceof MissingObject));
    if (typeof canvas.backgroundColor === "object") objects.push(canvas.backgroundColor);
    const byRecord = new Map(
      objects.flatMap((object) => (this.#records.get(object) ?? []).map((record) => [record, object])),
    );
    return {
      find: (record) => byRecord.get(record),
      findLayer: (record) => this.#strokes.findChange(record, (layer) => this.#records.get(layer)?.[0]),
    };
  }
}
