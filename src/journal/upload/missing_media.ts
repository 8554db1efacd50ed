import { AssetOrigin, convertFileToAssetData, createAssetFileName } from "../../core/assets/asset_data";
import { getBlobFromDataUrl } from "../../core/assets/data_urls";
import { assetUploader } from "../../core/assets/asset_uploader";
import { isDataUrl } from "../../core/assets/file_types";
import { isMobileAssetURL } from "../../core/utils/mobile_asset_url";
import type { CanvasSceneData, SavedObject } from "../../canvas";
import type { CanvasUploadData, PageUploadData } from "../../creative_tools";

/** A picture, film or sound of a page that the service can't have. */
interface MissingMedia {
  url: string;
  /** From 1. */
  pageNumber: number;
}

type Medium = [url: string | null | undefined, storageId: string | null | undefined];

/**
 * The service gets media by their storage ids alone, so what has none would be gone from the post. An id alone proves
 * nothing for files of this page: it exists before their bytes have arrived. When the post was deleted, all its files went
 * with it.
 */
export function findMissingMedia(
  { sortedPageIds, pages }: CanvasUploadData,
  stored: Readonly<Record<string, unknown>>,
  isPostDeleted = false,
): MissingMedia[] {
  return sortedPageIds.flatMap((pageId, index) => {
    const page = pages[pageId];
    if (!page || page.action === "keep") return [];
    const missing = mediaOf(page).filter(
      ([url, id]) => url && (isPostDeleted || isLocalUrl(url) ? !(url in stored) : !id),
    );
    return missing.map(([url]) => ({ url: url!, pageNumber: index + 1 }));
  });
}

/** Only this page, or this device, can read it. */
export function isLocalUrl(url: string): boolean {
  return url.startsWith("blob:") || url.startsWith("data:") || isMobileAssetURL(url);
}

/** Failures show in what the uploader holds afterwards. */
export async function uploadAgain(media: readonly MissingMedia[]): Promise<void> {
  await Promise.all(assetUploader.retryUnsuccessfulUploads());
  const known = assetUploader.getS3Ids();
  await Promise.all(media.filter(({ url }) => !known[url]).map(({ url }) => upload(url)));
}

async function upload(url: string): Promise<void> {
  const file = await readLocalFile(url);
  if (!file) return;
  const fileName = createAssetFileName(AssetOrigin.FileUpload, file.type);
  await assetUploader.upload({ ...convertFileToAssetData(file, fileName), assetUrl: url });
}

/**
 * Players ask for a voice in parts, and the browser keeps none of them. Once it was read whole, it can still go up again when
 * somebody deletes its post.
 */
export function keepVoicesAtHand(pages: readonly Pick<PageUploadData, "fabricData" | "captionData">[]): void {
  for (const { fabricData, captionData } of pages) {
    const voices = [captionData.audio?.audioUrl, ...allObjects(fabricData).map(({ audioSrc }) => audioSrc)];
    for (const url of voices) if (url && !isLocalUrl(url)) void readLocalFile(url);
  }
}

/** Nothing for what only the phone app can read. */
export async function readLocalFile(url: string): Promise<Blob | undefined> {
  try {
    if (isDataUrl(url)) return getBlobFromDataUrl(url);
    // What the page shows lies in the browser's cache, also when the service has deleted it.
    const reply = await fetch(url, { cache: "force-cache" });
    return reply.ok ? await reply.blob() : undefined;
  } catch {
    return undefined;
  }
}

export function mediaOf({
  fabricData,
  videoData,
  captionData,
}: Pick<PageUploadData, "fabricData" | "videoData" | "captionData">): Medium[] {
  return [
    ...allObjects(fabricData).flatMap(mediaOfObject),
    [videoData?.videoUrl, videoData?.videoId],
    [captionData.audio?.audioUrl, captionData.audioId],
  ];
}

function allObjects({ objects }: Pick<CanvasSceneData, "objects">): SavedObject[] {
  return objects.flatMap((object) => [object, ...allObjects({ objects: object.objects ?? [] })]);
}

function mediaOfObject(object: SavedObject): Medium[] {
  const isVideo = object.type === "kivoraVideo";
  return [
    [object.audioSrc, object.audioSrc_S3id],
    ...(object.type === "image" || isVideo ? ([[object.src, object.src_S3id]] as Medium[]) : []),
    ...(isVideo ? ([[object.videoSrc, object.videoSrc_S3id]] as Medium[]) : []),
  ];
}
