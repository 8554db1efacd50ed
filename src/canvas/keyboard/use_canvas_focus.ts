/*
 * Follows the focus and blur events of the upper canvas element and gives the result as React
 * state.
 */
import { useEffect, useState } from "react";
import type { SceneCanvas } from "../scene/scene_canvas";

/** Whether the canvas itself has the focus. */
export function useCanvasFocus(scene: SceneCanvas): boolean {
  const [isFocused, setFocused] = useState(false);
  useEffect(() => {
    const { upperCanvasEl } = scene.canvas;
    const listeners = new AbortController();
    const { signal } = listeners;
    upperCanvasEl.addEventListener("focus", () => setFocused(true), { signal });
    upperCanvasEl.addEventListener("blur", () => setFocused(false), { signal });
    // One abort removes both listeners, on unmount and before another scene is listened to.
    return () => listeners.abort();
  }, [scene]);
  return isFocused;
}
