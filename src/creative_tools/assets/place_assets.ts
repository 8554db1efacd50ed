import type { XY } from "fabric";
import { runInAction } from "mobx";
import type { AssetData } from "../../core/assets/asset_data";
import { assetUploader } from "../../core/assets/asset_uploader";
import { AssetType, getAssetTypeFromMimeType } from "../../core/assets/file_types";
import { loggingService } from "../../core/logging/logging_service";
import { Dialogs } from "../../design/dialogs/dialogs";
import type { KivoraShortcut } from "../../canvas";
import type { EditorStore } from "../editor_store";
import type { PlacementOptions } from "./load_canvas_asset";
import { placeImage } from "./place_image";
import { alertUnsupportedFile } from "./unsupported_file_alert";

export interface PlaceOptions {
  /** A point of the canvas, in pixels. */
  dropPoint?: XY;
  /** The response frame that is answered. */
  shortcutToReplace?: KivoraShortcut;
  avoidOverlap?: boolean;
}

/**
 * Prepares a file, puts it onto the page and answers the file as it goes up; nothing when it was refused. The object on
 * the page and the upload have the same `assetUrl`, by which they find each other when the post is finished.
 */
export type Placer = (
  editor: EditorStore,
  asset: AssetData,
  options: PlacementOptions,
) => Promise<AssetData | undefined>;

const PLACERS: { [type in AssetType]?: Placer } = {
  [AssetType.Image]: placeImage,
};

/** Page units between files that come together. */
const OFFSET = 15;

/**
 * The one road by which files come onto a page, wherever they are from: a camera, a chooser, the clipboard, a drop. They
 * go up while the work goes on.
 */
export async function placeAssets(
  editor: EditorStore,
  assets: readonly AssetData[],
  { dropPoint, ...options }: PlaceOptions = {},
): Promise<void> {
  const { canvas } = editor;
  const scene = canvas.scene!;
  const uploads: Promise<void>[] = [];
  let hasUnsupported = false;
  let failure: unknown;
  runInAction(() => (canvas.isFileLoading = true));
  // All of them are one step back.
  scene.setDisableFabricUpdates(true);
  try {
    for (const asset of assets) {
      const place = PLACERS[getAssetTypeFromMimeType(asset.mimeType)];
      hasUnsupported ||= !place;
      try {
        const placed = await place?.(editor, asset, {
          ...options,
          setAsActiveObject: true,
          coords: dropPoint,
          offset: OFFSET * uploads.length,
          scale: assets.length > 1 ? 0.5 : undefined,
        });
        if (placed) uploads.push(assetUploader.upload(placed));
      } catch (error) {
        failure = error;
        const { mimeType, fileSize } = asset;
        loggingService.error("A file could not be placed on the page", { error, mimeType, fileSize });
      }
    }
  } finally {
    scene.setDisableFabricUpdates(false);
    scene.onFabricDataChanged();
    runInAction(() => (canvas.isFileLoading = false));
  }
  if (hasUnsupported) void alertUnsupportedFile();
  if (failure) {
    void Dialogs.error(
      { i18nKey: "fileUpload:fileUnexpectedError.title" },
      { i18nKey: "fileUpload:fileUnexpectedError.message" },
    );
  }
  await Promise.all(uploads);
  editor.autosave();
}
