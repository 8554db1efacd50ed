import { useEffect } from "react";
import type { SceneCanvas } from "../scene/scene_canvas";

/** When what had the focus is taken away, the keyboard goes on from the canvas. */
export function useReturnOfFocus({ _canvas: canvas }: SceneCanvas): void {
  useEffect(
    () => () => {
      if (document.activeElement === document.body) canvas.upperCanvasEl.focus({ preventScroll: true });
    },
    [canvas],
  );
}
