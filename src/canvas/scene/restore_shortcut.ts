import type { FabricObject, Textbox } from "fabric";
import { KivoraShortcut } from "../frames/kivora_shortcut";
import type { ToolType } from "../frames/tool_types";
import type { FramePresetIdentifier } from "../styles/style_preset";

/** The response frame that an object had replaced, in its place, size and style. */
export function restoreShortcut(object: FabricObject): KivoraShortcut {
  const { left, top, angle, originalWidth, originalHeight, stylePreset, shortcutColor } = object;
  const frame = new KivoraShortcut({
    toolTypes: [...(object.createdFromShortcutToolTypes ?? [])] as ToolType[],
    originX: "center",
    originY: "center",
    left,
    top,
    angle,
    width: originalWidth ?? object.width * object.scaleX,
    height: originalHeight ?? object.height * object.scaleY,
    stylePreset: stylePreset as FramePresetIdentifier | undefined,
    shortcutColor,
  });
  // A long answer has left its place.
  const { beforeGrowth } = object as Textbox;
  if (beforeGrowth) {
    const start = object.getPositionByOrigin("center", "top").subtract(beforeGrowth.moved);
    frame.setPositionByOrigin(start, "center", "top");
  }
  return frame;
}
