import type { FabricObject, Textbox, XY } from "fabric";
import { objectTypes, type KivoraShortcut, type SceneCanvas } from "../../canvas";

/**
 * Where a new label for a frame begins, in pixels of the canvas: on a worksheet it has the letters of its place. Nowhere if
 * the first of several files has taken that.
 */
export const placeOf = (frame: KivoraShortcut | undefined): XY | undefined =>
  frame?.canvas && frame.getCenterPoint().transform(frame.getViewportTransform());

/** Lets an object take the place of the response frame that it answers. It remembers the frame, for its deletion. */
export function replaceShortcut(scene: SceneCanvas, { guid }: KivoraShortcut, object: FabricObject): void {
  const frame = scene.editing.removeShortcut({ guid });
  if (frame) {
    const start = frame.getPositionByOrigin("center", "top");
    const { left, top, angle, width, height } = frame;
    object.set({
      originX: "center",
      originY: "center",
      left,
      top,
      angle,
      createdFromShortcutToolTypes: frame.toolTypes,
      stylePreset: frame.stylePreset,
      shortcutColor: frame.shortcutColor,
      originalWidth: width,
      originalHeight: height,
    });
    if (objectTypes.isLabel(object)) {
      const label = object as Textbox;
      const scale = label.ownScale ?? 1 / scene.view.scale;
      const size = { width: width / scale, minHeight: height / scale };
      label.set({ ...size, height: size.minHeight, scaleX: scale, scaleY: scale });
      if (label.ownScale) label.ownWidth = label.getScaledWidth();
      // One that is too long for the frame leaves the question above it alone.
      label.setPositionByOrigin(start, "center", "top");
      scene.events.labels.onPlaced(label);
    } else {
      object.scale(Math.min(width / object.width, height / object.height));
    }
    object.setCoords();
  }
  scene.page.onFabricDataChanged();
}
