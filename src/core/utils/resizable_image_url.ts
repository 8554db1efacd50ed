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
