import type { XY } from "fabric";
import { when } from "mobx";
import type { AssetData } from "../../core/assets/asset_data";
import { assetUploader } from "../../core/assets/asset_uploader";
import { AssetType, getAssetTypeFromMimeType } from "../../core/assets/file_types";
import { loggingService } from "../../core/logging/logging_service";
import { alertFileFailed } from "../../media";
import type { CanvasStore } from "../drawing/canvas_store";
import { placeAudio } from "./place_audio";
import { placeImage } from "./place_image";
import { placeVideo } from "./place_video";
import { Refusal, type PlaceableAsset, type PlacementOptions, type Placer } from "./placer";
import { alertUnsupportedFile } from "./unsupported_file_alert";

interface PlaceOptions extends Pick<
  PlacementOptions,
  "shortcutToReplace" | "avoidOverlap" | "setAsActiveObject" | "animation" | "metadata" | "onPlaced"
> {
  /** A point of the canvas, in pixels. */
  dropPoint?: XY;
}

const PLACERS: { [type in AssetType]?: Placer } = {
  [AssetType.Image]: placeImage,
  [AssetType.Video]: placeVideo,
  [AssetType.Audio]: placeAudio,
};

/** Page units between files that come together. */
const OFFSET = 15;

/**
 * The one road by which files come onto a page, wherever they are from: a camera, a chooser, the clipboard, a drop.
 * Resolves when they are there; they go up while the work goes on. Whatever can't be placed is told once, after the others.
 */
export async function placeAssets(
  canvas: CanvasStore,
  assets: readonly PlaceableAsset[],
  options: PlaceOptions = {},
): Promise<void> {
  if (!assets.length) return;
  const { pages } = canvas;
  const uploads: Promise<void>[] = [];
  const alerts = new Set<Refusal["tell"]>();
  await when(() => !pages.isLoadingPage);
  const scene = canvas.scene!;
  await canvas.whileLoadingFiles(async () => {
    let endStep: (() => void) | undefined;
    let placed = 0;
    try {
      for (const asset of assets) {
        const placement = {
          ...options,
          setAsActiveObject: options.setAsActiveObject ?? true,
          coords: options.dropPoint,
          offset: OFFSET * placed,
          scale: assets.length > 1 ? 0.5 : undefined,
          // Together they are one step back, without what people have done until the first was there.
          onReady() {
            if (endStep) return;
            scene.page.tellWords();
            scene.page.flushThrottledChanges();
            endStep = scene.page.beginStep();
          },
        };
        try {
          const files = await placerOf(asset)(canvas, asset, placement);
          uploads.push(...files.map((file) => assetUploader.upload(file)));
          placed++;
          // What somebody writes until the next one comes is no part of it.
          if (scene.selection.activeLabelIsEditing()) {
            endStep?.();
            endStep = undefined;
          }
        } catch (error) {
          alerts.add(error instanceof Refusal ? error.tell : alertFileFailed);
          if (error instanceof Refusal) continue;
          const { mimeType, fileSize } = asset;
          loggingService.error("A file could not be placed on the page", { error, mimeType, fileSize });
        }
      }
    } finally {
      endStep?.();
    }
  });
  void Promise.all(uploads).then(pages.editor.autosave);
  for (const tell of alerts) await tell(canvas);
}

/** What a chooser offers is only a hint: the file itself decides. */
function placerOf({ mimeType }: AssetData): Placer {
  const place = PLACERS[getAssetTypeFromMimeType(mimeType)];
  if (!place) throw new Refusal(alertUnsupportedFile);
  return place;
}
