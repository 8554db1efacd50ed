/*
 * Turns a stored post into the partial page records from which a drawing state is made. Each page
 * is mapped in its stored order, and its scene loses the pictures and videos that lack a storage
 * id. A post without pages gives an empty list.
 */
import { loggingService } from "../../core/logging/logging_service";
import {
  isRecord,
  type CanvasSceneData,
  type CaptionData,
  type PageRecord,
  type SavedObject,
  type VideoData,
} from "../../canvas";
import type { EditedItem, EditedPage } from "../host";

/** New posts have an id too, made by this page. */
export function isExistingItem(item: EditedItem | null | undefined): boolean {
  // Only the beginning counts: "item.5" and "post5" pass, while a missing id is tested as an empty
  // text and fails.
  return /^(item\.|post)/.test(item?.item_id ?? "");
}

/** The pages of a stored post as the drawing state reads them. */
export function pagesOfItem(item: EditedItem): Partial<PageRecord>[] {
  return (item.pages?.objects ?? []).map((page) => ({
    id: page.item_page_id,
    fabricData: page.canvas_json && usablePage(page.canvas_json, item.item_id),
    videoData: videoOf(page),
    captionData: captionOf(page),
    linkRefId: page.link_ref_id,
  }));
}

function videoOf(page: EditedPage): VideoData | null {
  if (!page.video_url) return null;
  return {
    videoId: page.video_id,
    videoUrl: page.video_url,
    videoDuration: page.video_duration,
    thumbnailUrl: page.composite_image_url,
  };
}

function captionOf(page: EditedPage): CaptionData {
  const { caption, audio_caption_url: audioUrl, audio_caption_id: audioId } = page;
  // One of the three is enough for an `audio` object, so a page with just a text has one whose
  // `audioUrl` is empty.
  if (!caption && !audioUrl && !audioId) {
    return { text: null, audio: null, audioCaptionDuration: null, audioId: null };
  }
  return {
    text: caption ?? null,
    audio: { audioUrl },
    audioCaptionDuration: page.audio_caption_duration ?? null,
    audioId,
  };
}

/** A picture or video that never reached the storage can't be shown, and couldn't be sent again. */
function usablePage(page: CanvasSceneData, itemId: string | undefined): CanvasSceneData {
  if (!Array.isArray(page.objects)) return page;
  const records = page.objects.filter(isRecord);
  const objects = records.filter((object) => !isLost(object));
  // Entries that fail `isRecord` are dropped as well, but without a log line, so this compares
  // with `records` and the return below with the full list.
  if (objects.length < records.length) {
    loggingService.info("Missing S3id: Tried to load an asset without an S3id. ", { item_id: itemId });
  }
  return objects.length < page.objects.length ? { ...page, objects } : page;
}

/**
 * A video needs both ids, an image just `src_S3id`, and other types are kept whatever they lack.
 */
function isLost({ type, src_S3id, videoSrc_S3id }: SavedObject): boolean {
  if (type === "image") return !src_S3id;
  return type === "kivoraVideo" && !(src_S3id && videoSrc_S3id);
}
