/*
 * Opens a video in an element that is never attached to the document, moves to the wanted second
 * and turns that frame into an image file. Each step waits for an event of the element, and an
 * error or a timeout ends the wait.
 */
import {
  AssetOrigin,
  convertFileToAssetData,
  createAssetFileName,
  type AssetData,
} from "../../core/assets/asset_data";
import { getBlobFromDataUrl } from "../../core/assets/data_urls";
import { captureVideoFrame } from "../../media";

/** Some browsers neither play a film nor say so. */
const LONGEST_WAIT_MS = 20_000;

export interface Poster {
  poster: AssetData;
  /** Seconds of the video. Some don't tell. */
  duration?: number;
}

/** The picture that stands for a video. Fails when the browser can't play it. */
export async function takePoster(videoUrl: string, second: number): Promise<Poster> {
  const video = document.createElement("video");
  Object.assign(video, { muted: true, playsInline: true, preload: "auto" });
  try {
    // Listens before `src` is set, so that the event can't be missed.
    const isLoaded = eventOf(video, "loadeddata");
    video.src = videoUrl;
    await isLoaded;
    // In a video of 10 seconds, second 12 isn't sought and the frame at the start is taken.
    if (second && video.duration > second) {
      const isThere = eventOf(video, "seeked");
      video.currentTime = second;
      await isThere;
    }
    const frame = getBlobFromDataUrl((await captureVideoFrame(video)).assetUrl);
    const fileName = createAssetFileName(AssetOrigin.VideoUploadThumbnail, frame.type);
    // A length of `Infinity` or `NaN` becomes undefined, and `placeVideo` falls back to what the
    // file says.
    const duration = Number.isFinite(video.duration) ? video.duration : undefined;
    return { poster: convertFileToAssetData(frame, fileName), duration };
  } finally {
    // Lets go of the video's data, after success and failure alike.
    video.removeAttribute("src");
    video.load();
  }
}

/**
 * The first outcome settles the promise; a later error or timeout changes nothing.
 */
function eventOf(video: HTMLVideoElement, name: "loadeddata" | "seeked"): Promise<unknown> {
  return new Promise((resolve, reject) => {
    video.addEventListener(name, resolve, { once: true });
    video.addEventListener("error", () => reject(new Error(video.error?.message)), { once: true });
    setTimeout(() => reject(new Error(`No "${name}" in time`)), LONGEST_WAIT_MS);
  });
}
