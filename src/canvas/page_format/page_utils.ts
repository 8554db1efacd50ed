import { isDataUrl } from "../../core/assets/file_types";
import { isMobileAssetURL } from "../../core/utils/mobile_asset_url";
import { getResizedImageUrlFromResizableUrl } from "../../core/utils/resizable_image_url";
import type { CanvasSceneData, PageSettings } from "./canvas_scene_data";

/** How large a page is shown in the page navigator. */
export const THUMBNAIL_WIDTH = 80;
export const THUMBNAIL_HEIGHT = 60;

/** Its picture is made for sharp screens. */
export const THUMBNAIL_IMAGE = { width: 4 * THUMBNAIL_WIDTH, height: 4 * THUMBNAIL_HEIGHT };

interface CaptionWithAudio {
  audio?: { audioUrl?: string | null } | null;
}

export function getPageSettings(page: CanvasSceneData | null | undefined): PageSettings {
  return page?.kivoraPageSettings ?? {};
}

/** The page's media that exist only on this device. An address may come up twice. */
export function getOutstandingAssetUploads(
  page: CanvasSceneData,
  caption: CaptionWithAudio | null | undefined,
): string[] {
  const media = page.objects.flatMap(({ audioSrc, videoSrc, src }) => [audioSrc, videoSrc, src]);
  return [...media, caption?.audio?.audioUrl].filter((url) => Boolean(url) && isLocalUrl(url!)) as string[];
}

export function getThumbnailResizedUrl(url: string): string {
  return getResizedImageUrlFromResizableUrl(THUMBNAIL_IMAGE.width, THUMBNAIL_IMAGE.height, url, true);
}

function isLocalUrl(url: string): boolean {
  return url.startsWith("blob:") || isDataUrl(url) || isMobileAssetURL(url);
}
