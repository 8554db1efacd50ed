/*
 * Loads a picture by its address onto the current scene, then settles what depends on the object.
 * `onPlaced` comes last, so its caller finds the object already in the place of the response
 * frame.
 */
import type { CanvasStore } from "../drawing/canvas_store";
import type { PlacementOptions } from "./placer";
import { replaceShortcut } from "./replace_shortcut";

/** Puts a picture, or the poster of a video, onto the page. */
export async function loadCanvasAsset(
  canvas: CanvasStore,
  type: "image" | "kivoraVideo",
  url: string,
  { shortcutToReplace, onPlaced, ...options }: PlacementOptions,
): Promise<void> {
  const scene = canvas.scene!;
  const object = await scene.adding.loadAssetData(type, url, options);
  if (options.setAsActiveObject) canvas.takePen("hand");
  if (shortcutToReplace) replaceShortcut(scene, shortcutToReplace, object);
  onPlaced?.(object);
}
