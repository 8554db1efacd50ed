/*
 * Places a video by way of its poster: the poster is what gets loaded onto the scene, with the
 * video's address in its metadata, and both files are answered for upload. A chosen file has to
 * pass the limits for number, size and length, while a camera recording replaces the earlier one.
 * `isAddingVideo` on the canvas covers the time until the object is there.
 */
import type { AssetOptions } from "../../canvas";
import { convertFileToAssetData, type AssetData } from "../../core/assets/asset_data";
import { AssetType } from "../../core/assets/file_types";
import { imageResizeMaxDimension, resizeImageAsset } from "../../core/assets/resize_image";
import { getHubkitAssetFileData } from "../../core/host/hubkit_asset";
import { tell } from "../../design/dialogs/ask";
import { VideoOrigin } from "../../media";
import type { CanvasStore } from "../drawing/canvas_store";
import { alertVideoTooLarge, isVideoTooLarge } from "./file_size_limit";
import { loadCanvasAsset } from "./load_canvas_asset";
import { findVideoRecording, hasVideo, showVideoLimit } from "./media_limits";
import { Refusal, type Placer } from "./placer";
import { replaceShortcut } from "./replace_shortcut";
import { takePoster, type Poster } from "./take_poster";

/** For a video that the camera has taken. */
export const recordingOptions: AssetOptions = { metadata: { origin: VideoOrigin.VIDEO_RECORDING } };

/** What somebody has recorded is never refused: it takes the place of the recording before. */
export const placeVideo: Placer = async (canvas, video, options) => {
  // A video without an origin counts as a chosen file, so the limits hold for it.
  const { origin = VideoOrigin.FILE_UPLOAD, ...metadata } = video.options?.metadata ?? {};
  const isChosen = origin === VideoOrigin.FILE_UPLOAD;
  // Has to come before `isAddingVideo` is set: `hasVideo` reads that too, and the video would
  // refuse itself.
  if (isChosen && hasVideo(canvas)) throw new Refusal(showVideoLimit);
  // Looked up before the new recording is on the page, or the search could find that one.
  const earlier = origin === VideoOrigin.VIDEO_RECORDING && findVideoRecording(canvas);
  canvas.isAddingVideo = true;
  try {
    // A browser knows how long a file is only once it has opened it.
    const { poster, duration = video.duration } = await posterOf(canvas, video);
    if (isChosen && isVideoTooLarge(canvas, { ...video, duration }, "Upload button on the canvas")) {
      throw new Refusal(alertVideoTooLarge);
    }
    // The video's own options win over those of the placement: a `scale` of 1 from the camera
    // beats the 0.5 for several files.
    await loadCanvasAsset(canvas, "kivoraVideo", poster.assetUrl, {
      ...options,
      ...video.options,
      metadata: { ...metadata, origin, videoId: crypto.randomUUID(), videoSrc: video.assetUrl },
      // The earlier recording goes only now, so it stays if the new one fails to load. If its
      // removal gives back a response frame, the new one fills it.
      onPlaced(object) {
        const scene = canvas.scene!;
        const frame = earlier && scene.editing.removeVideo(VideoOrigin.VIDEO_RECORDING, earlier.videoId!);
        if (frame) replaceShortcut(scene, frame, object);
      },
    });
    return [video, poster];
  } finally {
    // Also after a refusal, or `hasVideo` would stay true and block the next chosen file.
    canvas.isAddingVideo = false;
  }
};

async function posterOf({ flags }: CanvasStore, video: AssetData): Promise<Poster> {
  // Wherever the phone app has it from, it may need us to send it up.
  const thumbnail = video.thumbnail && (await getHubkitAssetFileData(video.thumbnail, AssetType.Image));
  // Without a file there is nothing to resize, so the thumbnail is used as it is.
  if (thumbnail && !thumbnail.file) return { poster: thumbnail };
  // Only `takePoster` measures a duration; with a thumbnail, `placeVideo` keeps the one that the
  // video came with.
  const taken = thumbnail?.file
    ? { poster: convertFileToAssetData(thumbnail.file, thumbnail.fileName) }
    : await takePoster(video.assetUrl, flags.number("video-upload-poster-timestamp", 0)).catch(() => {
        throw new Refusal(alertUnplayable);
      });
  const largest = imageResizeMaxDimension(flags.value("image-resize-max-dimension"));
  return { ...taken, poster: await resizeImageAsset(taken.poster, largest) };
}

function alertUnplayable(): Promise<unknown> {
  return tell({
    title: "Error Loading Video",
    message: "This video is not supported on your browser",
    isOverWork: true,
  });
}
