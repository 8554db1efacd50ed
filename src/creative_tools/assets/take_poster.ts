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

/** The picture that stands for a video. Fails when the browser can't play it. */
export async function takePoster(videoUrl: string, second: number): Promise<AssetData> {
  const video = document.createElement("video");
  Object.assign(video, { muted: true, playsInline: true, preload: "auto" });
  try {
    const isLoaded = eventOf(video, "loadeddata");
    video.src = videoUrl;
    await isLoaded;
    if (second && video.duration > second) {
      const isThere = eventOf(video, "seeked");
      video.currentTime = second;
      await isThere;
    }
    const frame = getBlobFromDataUrl((await captureVideoFrame(video)).assetUrl);
    return convertFileToAssetData(frame, createAssetFileName(AssetOrigin.VideoUploadThumbnail, frame.type));
  } finally {
    video.removeAttribute("src");
    video.load();
  }
}

function eventOf(video: HTMLVideoElement, name: "loadeddata" | "seeked"): Promise<unknown> {
  return new Promise((resolve, reject) => {
    video.addEventListener(name, resolve, { once: true });
    video.addEventListener("error", () => reject(new Error(video.error?.message)), { once: true });
    setTimeout(() => reject(new Error(`No "${name}" in time`)), LONGEST_WAIT_MS);
  });
}
