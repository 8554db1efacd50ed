import {
  Rect,
  Textbox,
  classRegistry,
  version,
  type FabricObject,
  type StaticCanvas,
  type TFiller,
} from "fabric";
import { putClipGroupBack } from "../scene/clip_group";
import {
  isRecord,
  type CanvasSceneData,
  type PageSettings,
  type SavedFill,
  type SavedObject,
} from "./canvas_scene_data";
import { deserializeKivoraProperties } from "./custom_properties";
import type { LayerChange } from "./drawing_layers";
import { MissingObject, canBeDrawn, isWithinReach } from "./missing_object";
import { safeCopy, safeRecord, storedRecordOf } from "./safe_record";

/** What the next page can take over from the canvas. */
export interface KnownObjects {
  /** The object, or filling of the background, that is just what the record says. */
  find(record: object): object | undefined;
  findLayer(record: SavedObject): LayerChange | undefined;
}

/** A page whose objects exist and whose pictures are there, ready to be shown. */
export interface BuiltPage {
  objects: FabricObject[];
  background: TFiller | string;
  settings: PageSettings;
  /** Still to be made. */
  layerChanges: readonly LayerChange[];
}

interface BuildOptions {
  signal?: AbortSignal;
  /** What needn't be built. */
  known?: KnownObjects;
  /** Told of each object of the page whether it could be built. */
  onObject?: (record: SavedObject, isBuilt: boolean) => void;
}

const WHITE = "#ffffff";

/**
 * Touches no canvas: a page that another one replaces while it loads leaves nothing behind. Answers at once if the page
 * needs nothing but what is known.
 */
export function buildPage(data: CanvasSceneData, options: BuildOptions = {}): BuiltPage | Promise<BuiltPage> {
  const { known, signal } = options;
  const layerChanges: LayerChange[] = [];
  const settings = data.kivoraPageSettings ?? {};
  const objects = data.objects.filter(isRecord).map((stored): FabricObject | Promise<FabricObject> => {
    const same = known?.find(stored);
    if (same) return same as FabricObject;
    const change = known?.findLayer(stored);
    if (change) layerChanges.push(change);
    return change?.layer ?? buildObjectOfPage(safeRecord(stored), options);
  });
  const saved = (data.background ?? data.backgroundColor) || WHITE;
  const background =
    typeof saved === "string"
      ? saved
      : ((known?.find(saved) as TFiller | undefined) ?? buildBackground(saved, signal));
  if (known && ![background, ...objects].some((part) => part instanceof Promise)) {
    return { objects: objects as FabricObject[], background: background as TFiller, settings, layerChanges };
  }
  return Promise.all([Promise.all(objects.map((object) => Promise.resolve(object))), background]).then(
    ([builtObjects, builtBackground]) => ({
      objects: builtObjects,
      background: builtBackground,
      settings,
      layerChanges,
    }),
  );
}

/** Builds an object from its saved record; fails when that can't be done. */
export async function buildObject(record: SavedObject): Promise<FabricObject> {
  const object = await fromRecord<FabricObject>(safeRecord(record));
  if (object instanceof MissingObject) throw new Error(`A saved "${record.type}" could not be built`);
  deserializeKivoraProperties(record, object);
  return object;
}

/** Replaces what the canvas shows, in one go: no blank page is seen in between. What is on both pages stays. */
export function showPage(canvas: StaticCanvas, { objects, background, settings }: BuiltPage): void {
  const { renderOnAddRemove } = canvas;
  canvas.renderOnAddRemove = false;
  const staying = new Set(objects);
  const leaving = canvas.getObjects().filter((object) => !staying.has(object));
  // First they stop listening: leaving the canvas means something to a question, a change of the page doesn't.
  for (const object of leaving) object.dispose();
  canvas.remove(...leaving);
  canvas.kivoraPageSettings = settings;
  canvas.backgroundColor = background;
  objects.forEach((object, index) => {
    if (object.canvas === canvas) canvas.moveObjectTo(object, index);
    else canvas.insertAt(index, object);
  });
  canvas.renderOnAddRemove = renderOnAddRemove;
}

/** The page in its saved form, whatever part of it is in view. */
export function savePage(
  canvas: StaticCanvas,
  save: (object: FabricObject) => SavedObject = (object) => object.toObject(),
): CanvasSceneData {
  const zoom = canvas.getZoom() || 1;
  const { backgroundColor: fill } = canvas;
  const background: SavedFill = typeof fill === "string" ? fill : fill.toObject();
  return {
    version,
    objects: canvas.getObjects().map((object) => save(unansweredFrame(object) ?? object)),
    kivoraPageSettings: canvas.kivoraPageSettings ?? {},
    background,
    backgroundColor: background,
    width: canvas.width / zoom,
    height: canvas.height / zoom,
  };
}

/** Whoever has only touched a frame, and takes that back or loses the page, still has it. */
function unansweredFrame(object: FabricObject): FabricObject | undefined {
  const isEmpty = object instanceof Textbox && object.kivoraGetAllowsMovingWhileEditing();
  return isEmpty ? object.replacedFrame : undefined;
}

async function buildObjectOfPage(
  record: SavedObject,
  { signal, onObject }: BuildOptions,
): Promise<FabricObject> {
  const built = await fromRecord<FabricObject>(record, signal).catch(() => undefined);
  const object = built && isWithinReach(built) && canBeDrawn(built) ? built : new MissingObject(record);
  const isBuilt = !(object instanceof MissingObject);
  putClipGroupBack(object.clipPath as FabricObject | undefined);
  if (!signal?.aborted) {
    deserializeKivoraProperties(record, isBuilt ? object : undefined);
    onObject?.(storedRecordOf(record), isBuilt);
  }
  return object;
}

async function buildBackground(
  saved: Exclude<SavedFill, string>,
  signal: AbortSignal | undefined,
): Promise<TFiller> {
  try {
    const fill = await fromRecord<TFiller>(safeCopy(saved) as SavedObject, signal);
    if (!canBeDrawn(new Rect({ fill }))) throw new Error("The background can't be drawn");
    return fill;
  } catch {
    // White for now; the page keeps what it was given.
    return { toLive: () => WHITE, toObject: () => saved } as unknown as TFiller;
  }
}

async function fromRecord<T>(record: SavedObject, signal?: AbortSignal): Promise<T> {
  const savedClass = classRegistry.getClass<{ fromObject(record: object, options: object): Promise<T> }>(
    record.type,
  );
  // Only a download is worth breaking off.
  return savedClass.fromObject(record, record.src ? { signal } : {});
}
