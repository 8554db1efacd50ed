import { isMobileAssetURL } from "../../core/utils/mobile_asset_url";

const PROTOCOLS = ["http:", "https:", "blob:"];

/** The address of a sound or film if a player may open it, else nothing. */
export function trustedMediaUrl(url: string | null | undefined): string | undefined {
  if (!url || !URL.canParse(url, document.baseURI)) return undefined;
  const { protocol, pathname } = new URL(url, document.baseURI);
  const isTrusted =
    protocol === "data:"
      ? /^(audio|video)\//i.test(pathname)
      : PROTOCOLS.includes(protocol) || (protocol !== "javascript:" && isMobileAssetURL(url));
  return isTrusted ? url : undefined;
}

/** For the element itself: what can't be trusted fails like any other file that can't be played. */
export function playableUrl(url: string | null | undefined): string {
  return trustedMediaUrl(url) ?? "data:,";
}
