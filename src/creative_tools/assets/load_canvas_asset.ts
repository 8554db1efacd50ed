import type { FabricObject } from "fabric";
import type { AssetOptions, KivoraShortcut } from "../../canvas";
import type { EditorStore } from "../editor_store";
import { replaceShortcut } from "./replace_shortcut";

export interface PlacementOptions extends AssetOptions {
  /** The response frame that the new object fills. */
  shortcutToReplace?: KivoraShortcut;
  onPlaced?(object: FabricObject): void;
}

/** Puts a picture, or the poster of a video, onto the page. */
export async function loadCanvasAsset(
  { canvas }: EditorStore,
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
