import { AssetTags, createAssetFileName, getFileChooserOrigin, getFileFromBlob } from "../assets/asset_data";
import type { AssetData } from "../assets/asset_data";
import { AssetType } from "../assets/file_types";
import { resizeImageAsset } from "../assets/resize_image";
import { getAssetUploadLoggingKey } from "../logging/log_keys";
import { loggingService } from "../logging/logging_service";
import { isMobileAssetURL } from "../utils/mobile_asset_url";
import { isAndroidWebviewApp, NativeBridge, NativeNamespace } from "./native_bridge";

/** Prepares a file that the host recorded, took or chose: fetches its bytes, unless the host uploads them itself. Photos get a form that all browsers show. */
export async function getHubkitAssetFileData(
  asset: AssetData,
  type: AssetType,
  forceDownload = false,
): Promise<AssetData> {
  const timer = getAssetUploadLoggingKey(asset);
  if (!loggingService.hasTimer(timer)) loggingService.time(timer);

  const isOnDevice = isMobileAssetURL(asset.assetUrl);
  const hostUploads = NativeBridge.canSendMessage({ namespace: NativeNamespace.File, action: "upload" });
  const staysOnDevice = isOnDevice && hostUploads && asset.tags?.includes(AssetTags.NoAssetDownloads);
  const isForIPhonesAlone = asset.mimeType === "image/heic";
  if (staysOnDevice && !forceDownload && !isForIPhonesAlone) return asset;

  let { file, assetUrl } = asset;
  if (!file) {
    const response = await fetch(asset.assetUrl, { mode: "cors" });
    // Else the words of the error would become the picture.
    if (response.status >= 400) throw new Error(`The media file could not be read: ${response.status}`);
    const name = asset.fileName || createAssetFileName(getFileChooserOrigin(type), asset.mimeType);
    file = getFileFromBlob(await response.blob(), name);
    if (isOnDevice) assetUrl = response.url;
  }
  // Android's player doesn't take the address that its own app gave.
  if (isOnDevice && type === AssetType.Audio && isAndroidWebviewApp()) assetUrl = URL.createObjectURL(file);
  if (isForIPhonesAlone) {
    return resizeImageAsset({ ...asset, assetUrl: URL.createObjectURL(file), file }, Infinity);
  }
  return { ...asset, assetUrl, file };
}
