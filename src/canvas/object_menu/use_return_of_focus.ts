import { useEffect } from "react";
import type { SceneCanvas } from "../scene/scene_canvas";

/** When what had the focus is taken away, the keyboard goes on from the label that is being written, or the canvas. */
export function useReturnOfFocus(scene: SceneCanvas): void {
  useEffect(() => {
    const { canvas } = scene;
    return () => {
      // The canvas may be gone as well.
      const element = canvas.upperCanvasEl as HTMLElement | undefined;
      const field = element && scene.selection.getActiveLabel()?.hiddenTextarea;
      if (document.activeElement === document.body) (field ?? element)?.focus({ preventScroll: true });
    };
  }, [scene]);
}
