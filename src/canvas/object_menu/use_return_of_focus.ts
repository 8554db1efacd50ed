import { useEffect } from "react";
import type { SceneCanvas } from "../scene/scene_canvas";

/** When what had the focus is taken away, the keyboard goes on from the canvas. */
export function useReturnOfFocus({ _canvas: canvas }: SceneCanvas): void {
  useEffect(
    () => () => {
      // The canvas may be gone as well.
      const element = canvas.upperCanvasEl as HTMLElement | undefined;
      if (document.activeElement === document.body) element?.focus({ preventScroll: true });
    },
    [canvas],
  );
}
