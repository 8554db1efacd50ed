import { getMimeTypeFromUrl } from "../../core/assets/file_types";
import type { CaptionData, PageRecord, SavedObject, VideoData } from "../../canvas";
import { isLocalUrl } from "../upload/missing_media";
import type { UnsavedObject } from "./unfinished_post";

/** Files that are up, or kept together with the pages, by the address that they have on this page. */
type StoredFiles = Readonly<Record<string, { s3id?: string; signedS3URL: string } | undefined>>;

/**
 * Pages that still hold when this page is gone: the addresses of local files give way to those in the storage. What isn't
 * up yet can't be kept, and is listed.
 */
export function preparePages(pages: readonly PageRecord[], files: StoredFiles) {
  const unSavedObjects: UnsavedObject[] = [];
  const pageData = pages.map((page): PageRecord => {
    const { fabricData, videoData, captionData } = page;
    const objects = fabricData.objects.flatMap((object) => keepObject(object, files, unSavedObjects) ?? []);
    return {
      ...page,
      fabricData: { ...fabricData, objects },
      videoData: keepVideo(videoData, files, unSavedObjects),
      captionData: keepVoice(captionData, files, unSavedObjects),
    };
  });
  return { pageData, unSavedObjects };
}

/** Nothing for a picture or film that would be empty. An object whose voice is lost stays without it. */
function keepObject(object: SavedObject, files: StoredFiles, lost: UnsavedObject[]): SavedObject | undefined {
  const unfinished = { ...object };
  const { type, src, videoSrc, audioSrc } = object;
  if (audioSrc && isLocalUrl(audioSrc) && !renew(unfinished, "audioSrc", files)) {
    lost.push({ type: "audioOnObject", size: sizeOf(audioSrc), url: audioSrc });
    delete unfinished.audioSrc;
    delete unfinished.audioSrc_S3id;
  }
  const isVideo = type === "kivoraVideo";
  if (!isVideo && type !== "image") return unfinished;
  if (videoSrc && isLocalUrl(videoSrc) && !renew(unfinished, "videoSrc", files)) {
    lost.push({ type: getMimeTypeFromUrl(videoSrc) ?? "video", size: sizeOf(videoSrc), url: videoSrc });
    return undefined;
  }
  if (src && isLocalUrl(src) && !renew(unfinished, "src", files)) {
    const kind = isVideo ? "videoPoster" : (getMimeTypeFromUrl(src) ?? "image");
    lost.push({ type: kind, size: sizeOf(src), url: src });
    return undefined;
  }
  return unfinished;
}

function renew(object: SavedObject, field: "src" | "videoSrc" | "audioSrc", files: StoredFiles): boolean {
  const file = files[object[field]!];
  if (!file) return false;
  object[field] = file.signedS3URL;
  object[`${field}_S3id`] = file.s3id;
  return true;
}

/** Of a file that is written out in its address. */
const sizeOf = (url: string) => (3 / 4) * url.length;

function keepVideo(video: VideoData | null, files: StoredFiles, lost: UnsavedObject[]): VideoData | null {
  if (!video?.videoUrl) return video;
  const { thumbnailUrl, videoId, videoUrl, videoDuration, mimeType } = video;
  if (!isLocalUrl(videoUrl)) return { thumbnailUrl, videoId, videoUrl, videoDuration };
  const file = files[videoUrl];
  if (file) return { thumbnailUrl, videoId: file.s3id, videoUrl: file.signedS3URL, videoDuration };
  lost.push({ type: mimeType ?? "video", url: videoUrl });
  return null;
}

function keepVoice(caption: CaptionData, files: StoredFiles, lost: UnsavedObject[]): CaptionData {
  const { audio } = caption;
  if (!audio?.audioUrl || !isLocalUrl(audio.audioUrl)) return caption;
  const file = files[audio.audioUrl];
  if (file) return { ...caption, audio: { audioUrl: file.signedS3URL }, audioId: file.s3id };
  const { size } = (audio.blob ?? audio.file ?? {}) as Partial<Blob>;
  lost.push({ type: (audio.mimeType as string | undefined) ?? "audio", size, url: audio.audioUrl });
  return { ...caption, audio: null, audioId: null, audioCaptionDuration: null };
}
