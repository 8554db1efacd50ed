import { isRecord, type CanvasSceneData, type SavedObject } from "./canvas_scene_data";

/** The font families of saved pages, each once, in the order in which they appear. */
export function getFontFamiliesFromPages(pages: { canvas_json?: CanvasSceneData | null }[]): string[] {
  return [...new Set(pages.flatMap(({ canvas_json }) => familiesOf(canvas_json?.objects)))];
}

function familiesOf(objects: SavedObject[] = []): string[] {
  return objects
    .filter(isRecord)
    .flatMap((object) => [
      ...(object.type === "group" ? familiesOf(object.objects) : []),
      ...(object.fontFamily ? [object.fontFamily] : []),
    ]);
}
