import { classRegistry } from "fabric";
import { buildSettings } from "../../core/build_settings";
import { isDataUrl } from "../../core/assets/file_types";
import { isMobileAssetURL } from "../../core/utils/mobile_asset_url";
import { canvasLinkUtils, webHref, type CanvasSceneData, type SavedObject } from "../../canvas";

// Any web page can fill the clipboard in our name.

/** Reads what a copy has written; nothing when it is no record. */
export function parsePasted<Copy extends object>(text: string): Partial<Copy> | undefined {
  try {
    const copy = JSON.parse(text) as unknown;
    return typeof copy === "object" && copy !== null ? copy : undefined;
  } catch {
    return undefined;
  }
}

/** The object with its media and link, if all of them may be here. */
export function cleanPastedObject(object: SavedObject): SavedObject | undefined {
  if (typeof object?.type !== "string" || !classRegistry.has(object.type)) return undefined;
  const { src, videoSrc, audioSrc, kivoraLink, objects } = object;
  if (![src, videoSrc, audioSrc].every((url) => !url || isOwnMedia(url))) return undefined;
  return {
    ...object,
    kivoraLink: isGoodLink(kivoraLink) ? kivoraLink : null,
    ...(Array.isArray(objects) && { objects: objects.flatMap((part) => cleanPastedObject(part) ?? []) }),
  };
}

export function cleanPastedPage(page: CanvasSceneData | undefined): CanvasSceneData | undefined {
  if (!Array.isArray(page?.objects)) return undefined;
  const hasOwnPaper = [page.background, page.backgroundColor].every(
    (paper) =>
      !paper || typeof paper !== "object" || typeof paper.source !== "string" || isOwnMedia(paper.source),
  );
  return {
    ...page,
    ...(!hasOwnPaper && { background: "#ffffff", backgroundColor: "#ffffff" }),
    objects: page.objects.flatMap((object) => cleanPastedObject(object) ?? []),
  };
}

/** Files of this page, of the device and of Kivora, and pictures that bring their bytes along. */
export function isOwnMedia(url: unknown): boolean {
  if (typeof url !== "string") return false;
  if (isDataUrl(url)) return /^data:(image\/(png|jpe?g)|audio\/|video\/)/i.test(url.slice(0, 100));
  if (isMobileAssetURL(url)) return true;
  const address = URL.canParse(url, location.origin) ? new URL(url, location.origin) : undefined;
  return address !== undefined && [location.origin, buildSettings.filesOrigin].includes(address.origin);
}

function isGoodLink(link: SavedObject["kivoraLink"]): boolean {
  const { LINK_TYPE } = canvasLinkUtils;
  if (!link || !Object.values(LINK_TYPE).includes(link.type)) return false;
  return link.type !== LINK_TYPE.EXTERNAL || webHref(link.destination) !== undefined;
}
