import { buildSettings } from "../build_settings";

/** The service resizes its pictures on request: ask for twice the size that is shown. */
export function getResizedImageUrlFromResizableUrl(
  width: number,
  height: number,
  url: string,
  noClip = false,
): string {
  if (!url) return url;
  return `${url}${url.includes("?") ? "&" : "?"}w=${width}&h=${height}${noClip ? "" : "&mode=clip"}`;
}

/** The address of a stored picture in another size. `picture` is its address or its key at the service. */
export function getAdjustedImageUrl(
  picture: string,
  width?: number,
  height?: number,
  noClip = false,
): string {
  return [
    `${buildSettings.filesOrigin}/files/resize?url=${encodeURIComponent(picture)}`,
    !noClip && "mode=clip",
    width && `w=${width}`,
    height && `h=${height}`,
  ]
    .filter(Boolean)
    .join("&");
}
