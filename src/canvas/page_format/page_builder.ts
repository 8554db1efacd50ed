import { Rect, classRegistry, type FabricObject, type StaticCanvas, type TFiller } from "fabric";
import type { CanvasSceneData, PageSettings, SavedFill, SavedObject } from "./canvas_scene_data";
import { deserializeKivoraProperties } from "./custom_properties";
import { MissingObject, canBeDrawn, isWithinReach } from "./missing_object";
import { safeCopy, safeRecord, safeRecords, storedRecordOf } from "./safe_record";

/** A page whose objects exist and whose pictures are there, ready to be shown. */
export interface BuiltPage {
  objects: FabricObject[];
  background: TFiller | string;
  settings: PageSettings;
}

interface BuildOptions {
  signal?: AbortSignal;
  /** Told of each object of the page whether it could be built. */
  onObject?: (record: SavedObject, isBuilt: boolean) => void;
}

const WHITE = "#ffffff";

/** Touches no canvas: a page that another one replaces while it loads leaves nothing behind. */
export async function buildPage(data: CanvasSceneData, options: BuildOptions = {}): Promise<BuiltPage> {
  const [objects, background] = await Promise.all([
    Promise.all(safeRecords(data.objects).map((record) => buildObjectOfPage(record, options))),
    buildBackground(data.background ?? data.backgroundColor, options.signal),
  ]);
  return { objects, background, settings: data.kivoraPageSettings ?? {} };
}

/** Builds an object from its saved record; fails when that can't be done. */
export async function buildObject(record: SavedObject): Promise<FabricObject> {
  const object = await fromRecord<FabricObject>(safeRecord(record));
  if (object instanceof MissingObject) throw new Error(`A saved "${record.type}" could not be built`);
  deserializeKivoraProperties(record, object);
  return object;
}

/** Replaces what the canvas shows, in one go: no blank page is seen in between. */
export function showPage(canvas: StaticCanvas, { objects, background, settings }: BuiltPage): void {
  const { renderOnAddRemove } = canvas;
  canvas.renderOnAddRemove = false;
  // First they stop listening: leaving the canvas means something to a question, a change of the page doesn't.
  canvas.forEachObject((object) => object.dispose());
  canvas.clear();
  canvas.kivoraPageSettings = settings;
  canvas.backgroundColor = background;
  canvas.add(...objects);
  canvas.renderOnAddRemove = renderOnAddRemove;
}

/** The page in its saved form, whatever part of it is in view. */
export function savePage(canvas: StaticCanvas): CanvasSceneData {
  const zoom = canvas.getZoom() || 1;
  const { background = "", ...record } = canvas.toObject() as CanvasSceneData;
  return {
    ...record,
    kivoraPageSettings: canvas.kivoraPageSettings ?? {},
    background,
    backgroundColor: background,
    width: canvas.width / zoom,
    height: canvas.height / zoom,
  };
}

async function buildObjectOfPage(
  record: SavedObject,
  { signal, onObject }: BuildOptions,
): Promise<FabricObject> {
  const built = await fromRecord<FabricObject>(record, signal).catch(() => undefined);
  const object = built && isWithinReach(built) && canBeDrawn(built) ? built : new MissingObject(record);
  const isBuilt = !(object instanceof MissingObject);
  if (!signal?.aborted) {
    deserializeKivoraProperties(record, isBuilt ? object : undefined);
    onObject?.(storedRecordOf(record), isBuilt);
  }
  return object;
}

async function buildBackground(
  saved: SavedFill | undefined,
  signal: AbortSignal | undefined,
): Promise<TFiller | string> {
  if (typeof saved !== "object") return saved || WHITE;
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
