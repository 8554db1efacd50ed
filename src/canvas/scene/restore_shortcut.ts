import type { FabricObject } from "fabric";
import { KivoraShortcut } from "../frames/kivora_shortcut";
import type { ToolType } from "../frames/tool_types";
import { isLabel } from "../objects/object_types";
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
  // A long answer begins where its frame did.
  if (isLabel(object))
    frame.setPositionByOrigin(object.getPositionByOrigin("center", "top"), "center", "top");
  return frame;
}
