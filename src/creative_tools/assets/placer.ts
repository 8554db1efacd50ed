import type { FabricObject } from "fabric";
import type { AssetOptions, KivoraShortcut } from "../../canvas";
import type { AssetData } from "../../core/assets/asset_data";
import type { CanvasStore } from "../drawing/canvas_store";

/** A file that has its own place on the page. */
export interface PlaceableAsset extends AssetData {
  options?: AssetOptions;
}

export interface PlacementOptions extends AssetOptions {
  /** The response frame that the new object fills. */
  shortcutToReplace?: KivoraShortcut;
  onPlaced?(object: FabricObject): void;
}

/**
 * Prepares a file, puts it onto the page and answers the files that go up for it. The object on the page and the upload
 * have the same `assetUrl`, by which they find each other when the post is finished. Throws a `Refusal` when the page
 * can't take it.
 */
export type Placer = (
  canvas: CanvasStore,
  asset: PlaceableAsset,
  options: PlacementOptions,
) => Promise<AssetData[]>;

/** A file that the page can't take, and how people hear of it. */
export class Refusal extends Error {
  constructor(readonly tell: (canvas: CanvasStore) => unknown) {
    super("The page can't take this file.");
  }
}
