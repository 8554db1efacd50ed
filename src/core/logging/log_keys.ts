import type { AssetData } from "../assets/asset_data";
import { isMobileAssetURL } from "../utils/mobile_asset_url";

/** The timer of a post's whole way, from Done to the service's answer. */
export const ITEM_POST_LOGGING_KEY = "Hubkit Item Post End to End";

/** The timer of one asset's upload. */
export function getAssetUploadLoggingKey(asset?: Partial<AssetData> | null): string {
  return `Hubkit Asset Upload - ${asset ? shorten(asset.assetUrl || "missing assetUrl") : "missing fileData"}`;
}

function shorten(url: string): string {
  if (isMobileAssetURL(url)) return url.slice(url.lastIndexOf("/") + 1) || url;
  return url.slice(-100);
}
