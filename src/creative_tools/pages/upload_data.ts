import { when } from "mobx";
import { readFileAsDataUrl } from "../../core/assets/asset_data";
import { withCors } from "../../core/assets/with_cors";
import { isDataUrl } from "../../core/assets/file_types";
import { deviceInfo } from "../../core/environment/device_info";
import { loggingService } from "../../core/logging/logging_service";
import { whenIdle } from "../../core/utils/when_idle";
import {
  getFontFamiliesFromPages,
  loadCanvasFonts,
  renderSavedPage,
  type CanvasSceneData,
  type SavedObject,
} from "../../canvas";
import type { EditorStore } from "../editor_store";
import type { CanvasUploadData, PageUploadData, StorageIds } from "../host";
import { compositeImageMapOf } from "./composite_image_map";

/**
 * Makes the pictures that are missing of pages that go up: a page that was only linked to or changed by undo was never
 * left, photos that fill a page are still known by their address, and a font may have come too late for its words.
 */
export async function completePictures(editor: EditorStore): Promise<void> {
  const { pages } = editor;
  pages.keepShownPage();
  const fonts = getFontFamiliesFromPages(
    pages.pageIdList.map((pageId) => ({ canvas_json: pages.drawingState!.currentFabricData(pageId) })),
  );
  if (fonts.length) await loadCanvasFonts(fonts);
  for (const pageId of pages.drawingState?.pageIdList ?? []) {
    if (!pages.isSent(pageId)) continue;
    const picture = pages.pictureOf(pageId);
    const { compositeImageDataUrl: photoUrl = "", lacksFonts } = picture ?? {};
    const url = lacksFonts ? undefined : await asDataUrl(photoUrl);
    // Only iPhones can show a photo in their own form.
    if (!picture || !url || url.startsWith("data:image/heic")) await drawPicture(editor, pageId);
    else if (url !== photoUrl) pages.setPicture(pageId, { ...picture, compositeImageDataUrl: url, photoUrl });
  }
}

async function drawPicture({ pages, canvas }: EditorStore, pageId: string): Promise<void> {
  const fabricData = pages.drawingState!.currentFabricData(pageId);
  const { canvasData, width, height, scale } = await renderSavedPage(
    fabricData,
    canvas.pageSizeOf(fabricData),
  );
  pages.setPicture(pageId, { compositeImageDataUrl: canvasData, width, height, scale, fabricData });
}

/**
 * Pages that come back after an interruption may have lost their pictures. In the drawer they would look empty, or as they were
 * before, so one after another is drawn while nobody waits for it.
 */
export async function drawLostPictures(editor: EditorStore): Promise<void> {
  const { pages, closing, host } = editor;
  if (!host.recoveredAutosaveData) return;
  await when(() => editor.isCanvasReady);
  for (const pageId of pages.pageIdList) {
    await new Promise<void>(whenIdle);
    if (closing.aborted) return;
    // The one on screen gets its picture there.
    if (pageId === pages.currentPageId || !pages.pageIdList.includes(pageId)) continue;
    const isShown = pages.isSent(pageId) ? pages.pictureOf(pageId) : pages.pageIdToThumbnailUrl[pageId];
    if (!isShown) await drawPicture(editor, pageId).catch(() => {});
  }
}

async function asDataUrl(address: string): Promise<string | undefined> {
  if (!address || isDataUrl(address)) return address;
  try {
    const reply = await fetch(withCors(address));
    return reply.ok ? await readFileAsDataUrl(await reply.blob()) : undefined;
  } catch {
    return undefined;
  }
}

/** While the editor is open its host may ask for the post, and whether anything would be lost without it. */
export function serveHost(editor: EditorStore): () => void {
  const { host } = editor;
  host.onGetItemUploadData?.((s3IdsByAssetUrl) => ({
    canvasItemData: getUploadData(editor, s3IdsByAssetUrl),
    canvasCachedDrawingState: editor.pages.drawingState,
  }));
  host.onIsDrawingStateEmpty?.(() => editor.isEmpty);
  host.onTellLatest?.(editor.tellLatest);
  return () => {
    host.onGetItemUploadData?.();
    host.onIsDrawingStateEmpty?.();
    host.onTellLatest?.();
  };
}

/** As it is at this moment. */
function getUploadData(editor: EditorStore, s3IdsByAssetUrl: StorageIds): CanvasUploadData | undefined {
  const { pages, canvas, host } = editor;
  if (!pages.drawingState) return undefined;
  canvas.scene?.view.zoomFullyOut();
  pages.keepShownPage();
  const state = pages.drawingState;
  const sortedPageIds = [...state.pageIdList];
  const storedIds = pages.storedPages.flatMap(({ item_page_id }) => item_page_id ?? []);
  const deletedPages = storedIds.filter((pageId) => !sortedPageIds.includes(pageId));
  const sent = sortedPageIds.filter((pageId) => pages.isSent(pageId));
  loggingService.info("Blank post debug", {
    num_blank_pages: sent.filter((pageId) => isBlankPage(state.currentFabricData(pageId))).length,
    num_deleted_pages: deletedPages.length,
    item_id: host.editedItem?.item_id,
    promptId: host.editedItem?.in_response_to_prompt_id,
    history_len: state.lengthOfHistoryStack,
  });
  const uploads = sortedPageIds.map((pageId) => [
    pageId,
    sent.includes(pageId)
      ? pageUploadData(editor, pageId, s3IdsByAssetUrl, !storedIds.includes(pageId))
      : { action: "keep" as const },
  ]);
  return { sortedPageIds, pages: Object.fromEntries(uploads), deletedPages };
}

function pageUploadData(
  { pages, host }: EditorStore,
  pageId: string,
  s3Ids: StorageIds,
  isNewPage: boolean,
): PageUploadData {
  const state = pages.drawingState!;
  const picture = pages.pictureOf(pageId);
  const { width = 0, height = 0, scale } = picture ?? {};
  const logData = {
    page_id: pageId,
    page_state: isNewPage ? "new_page" : "exisiting_page",
    item_id: host.editedItem?.item_id,
  };
  const page = state.currentFabricData(pageId);
  const hasUploads = Object.keys(s3Ids).length > 0;
  const fabricData = hasUploads
    ? { ...page, objects: page.objects.map((object) => withStorageIds(object, s3Ids, logData)) }
    : page;
  const videoData = state.currentVideoData(pageId);
  const captionData = state.currentCaptionData(pageId);
  return {
    action: "update",
    compositeImageDataUrl: picture?.compositeImageDataUrl,
    photoId: s3Ids[picture?.photoUrl ?? ""],
    width,
    height,
    linkRefId: state.currentLinkRefId(pageId),
    compositeImageMap: scale
      ? compositeImageMapOf(fabricData, { width, height }, scale)
      : (picture?.compositeImageMap ?? []),
    fabricData,
    videoData: videoData && { ...videoData, videoId: s3Ids[videoData.videoUrl ?? ""] ?? videoData.videoId },
    captionData: {
      ...captionData,
      audioId: s3Ids[captionData.audio?.audioUrl ?? ""] ?? captionData.audioId,
    },
  };
}

/** Names the media of an object by their ids in the storage, as the service knows them. */
function withStorageIds(object: SavedObject, s3Ids: StorageIds, logData: object): SavedObject {
  const { type, src, videoSrc, audioSrc } = object;
  const isVideo = type === "kivoraVideo";
  const media: [needed: boolean, url: string | null | undefined, field: keyof SavedObject, name: string][] = [
    [type === "image" || isVideo, src, "src_S3id", type],
    [Boolean(audioSrc), audioSrc, "audioSrc_S3id", "audio"],
    [isVideo, videoSrc, "videoSrc_S3id", type],
  ];
  const named = { ...object };
  for (const [isNeeded, url, field, name] of media) {
    if (!isNeeded) continue;
    const id = s3Ids[url ?? ""];
    if (id) named[field] = id;
    else if (!named[field]) {
      loggingService.error("Uploading Asset Missing S3 ID", {
        type: name,
        platform: deviceInfo.platform,
        ...logData,
      });
    }
  }
  return named;
}

/** White, with nothing on it. The invisible marker of the page's area is no content. */
export function isBlankPage({ backgroundColor, objects }: CanvasSceneData): boolean {
  const [first, ...others] = objects;
  return (
    backgroundColor === "#ffffff" && others.length === 0 && (!first || first.kivoraImplicitBounds === true)
  );
}
