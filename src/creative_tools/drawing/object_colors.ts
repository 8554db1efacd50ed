import { runInAction } from "mobx";
import { isQuestionWidget, objectIsActionable, objectTypes, type StylePreset } from "../../canvas";
import { penInputs } from "./pen_inputs";
import type { CanvasStore } from "./canvas_store";

/** The slider takes the colour of what is selected, and the next label or shape will look like it. */
export function onObjectSelectionChanged(
  canvas: CanvasStore,
  event?: { selected?: { type: string; shortcutColor?: string }[] },
  preset?: StylePreset | null,
): void {
  const { scene } = canvas;
  const object = scene?.selection.getActiveObject();
  const selected = event?.selected?.[0];
  if (selected && preset) {
    // A label that has answered a frame remembers the colour of that frame, and has one of its own.
    const frameColor = objectTypes.isResponseFrame(selected) ? selected.shortcutColor : undefined;
    canvas.setPen("hand", { color: frameColor ?? preset.getColor() });
    setPreset(canvas, preset);
  }
  const isColorable =
    object !== undefined &&
    !objectTypes.isPictureOrVideo(object) &&
    !isQuestionWidget(object) &&
    objectIsActionable(object);
  canvas.activeObjectIsColorable = isColorable;
}

/** While a finger moves along the slider. */
export function previewColor(canvas: CanvasStore, color: string): void {
  if (canvas.isHandOnColors) return;
  if (!canvas.showCenterPreview) canvas.colorBefore = canvas.pens[canvas.selectedPen].color;
  canvas.setPen(canvas.selectedPen, { color });
  const preset = presetOfSelection(canvas);
  if (canvas.selectedPen === "hand" && preset) setPreset(canvas, preset.withColor(color, true));
  canvas.showCenterPreview = true;
}

/** Answers what was coloured, for the statistics. */
export function selectColor(canvas: CanvasStore, color: string): string {
  const { scene } = canvas;
  const object = scene?.selection.getActiveObject();
  const preset = presetOfSelection(canvas);
  if (preset) setPreset(canvas, preset.withColor(color));
  stopColorPreview(canvas);
  if (!object) return canvas.selectedPen;
  return scene!.selection.getActiveShape() ? `shape:${object.kivoraShapeId}` : object.type;
}

/** Somebody draws while a hand rests on the colours: it doesn't mean to choose one. */
export function dropRestingHand(canvas: CanvasStore): void {
  const { selectedPen, scene } = canvas;
  if (!canvas.showCenterPreview || selectedPen === "hand") return;
  stopColorPreview(canvas);
  canvas.isHandOnColors = true;
  canvas.setPen(selectedPen, { color: canvas.colorBefore });
  // The stroke begins at this very moment.
  scene?.update({ ...scene.inputs, ...penInputs(canvas) });
}

/** The finger has left the slider. Answers whether it was there to choose. */
export function endColorChoice(canvas: CanvasStore): boolean {
  const wasChoosing = !canvas.isHandOnColors;
  canvas.isHandOnColors = false;
  stopColorPreview(canvas);
  return wasChoosing;
}

function stopColorPreview(canvas: CanvasStore): void {
  canvas.showCenterPreview = false;
}

function presetOfSelection({
  scene,
  labelStylePreset,
  shapeStylePreset,
}: CanvasStore): StylePreset | undefined {
  if (scene?.selection.getActiveLabel()) return labelStylePreset;
  return scene?.selection.getActiveShape() ? shapeStylePreset : undefined;
}

function setPreset(canvas: CanvasStore, preset: StylePreset): void {
  runInAction(() => {
    if (canvas.scene?.selection.getActiveLabel()) canvas.labelStylePreset = preset;
    else canvas.shapeStylePreset = preset;
  });
}
