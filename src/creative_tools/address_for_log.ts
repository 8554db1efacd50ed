import { isDataUrl } from "../core/assets/file_types";

/** An address that can be logged: without its signature, and without the picture when it holds one. */
export function addressForLog(url: string | null | undefined): string | undefined {
  if (!url) return undefined;
  return isDataUrl(url) ? url.slice(0, url.indexOf(",")) : url.split("?", 1)[0];
}
