import type { FabricObject, Group } from "fabric";
import { isDrawingLayer } from "../objects/object_types";
import { changeLayer } from "../page_format/drawing_layers";
import { showPage, type BuiltPage } from "../page_format/page_builder";
import { isQuestionDropZone, isQuestionWidget } from "../questions/question_object_types";
import { releaseCache } from "./caching";
import type { KivoraCanvas } from "./kivora_canvas";
import { handlesBox, paintedBox } from "./object_geometry";

/**
 * Shows a page in the place of another one. When most objects stay, as after an undo, only the places where something
 * changes are drawn: the rest of a full page would take too long. `prepare` gets the new objects once they are there.
 */
export function swapPage(
  canvas: KivoraCanvas,
  page: BuiltPage,
  prepare: (newObjects: FabricObject[]) => void,
): void {
  const previous = [...canvas.getObjects()];
  const view = viewOf(canvas);
  const isDrawnWhole = canvas.isRenderRequested || canvas.backgroundColor !== page.background;
  const staying = new Set(page.objects.filter((object) => object.canvas === canvas));
  const leaving = previous.filter((object) => !staying.has(object));
  const arriving = page.objects.filter((object) => !staying.has(object));
  const selected = canvas.getActiveObject();
  const changed = leaving.flatMap(paintedBox);
  if (selected) changed.push(handlesBox(selected));
  const leavingLayers = leaving.filter((object): object is Group => isDrawingLayer(object));
  const leavingStrokes = leavingLayers.flatMap((layer) => layer.getObjects());
  const seen = [...leaving, ...arriving].filter(({ opacity }) => opacity);
  const areOnlyDrawings = !selected && seen.length === leavingLayers.length;

  leaving.forEach(releaseCache);
  canvas.discardActiveObject();
  if (canvas.contextTopDirty) canvas.clearContext(canvas.contextTop);
  showPage(canvas, page);
  const strokes = page.layerChanges.flatMap(changeLayer);
  prepare(arriving);

  if (isDrawnWhole || view !== viewOf(canvas) || !isInOrder(previous, page.objects, staying)) {
    canvas.renderAll();
    return;
  }
  // Questions are drawn from their store, which may have changed.
  const questions = [...staying].filter((object) => isQuestionWidget(object) || isQuestionDropZone(object));
  const areTakenBack = areOnlyDrawings && !questions.length && strokes.every(({ group }) => !group);
  if (areTakenBack && canvas.uncover([...strokes, ...leavingStrokes])) return;
  canvas.renderParts([...changed, ...[...arriving, ...strokes, ...questions].flatMap(paintedBox)]);
}

function viewOf({ width, height, viewportTransform }: KivoraCanvas): string {
  return String([width, height, ...viewportTransform]);
}

function isInOrder(before: FabricObject[], after: FabricObject[], staying: Set<FabricObject>): boolean {
  const order = after.filter((object) => staying.has(object));
  return before.filter((object) => staying.has(object)).every((object, index) => object === order[index]);
}
