/*
 * Joins a pen's fixed options with its current settings, which come last and so win. Only the hand
 * selects; others draw.
 */
import { PEN_DEFINITIONS, type SceneInputs } from "../../canvas";
import type { CanvasStore } from "./canvas_store";

/** The tool in hand. */
export function penInputs({ selectedPen, pens }: CanvasStore): Pick<SceneInputs, "drawingMode" | "pen"> {
  const { mode, options } = PEN_DEFINITIONS[selectedPen];
  return {
    drawingMode: selectedPen === "hand" ? "select" : "draw",
    pen: { mode, ...options, ...pens[selectedPen] },
  };
}
