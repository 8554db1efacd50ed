import {
  createAssetFileName,
  readFileAsDataUrl,
  type AssetData,
  type AssetOrigin,
} from "../../core/assets/asset_data";
import { AssetType } from "../../core/assets/file_types";
import { getHubkitAssetFileData } from "../../core/host/hubkit_asset";
import { NativeBridge, NativeNamespace } from "../../core/host/native_bridge";

/** Keeps a sound with the phone app, where it survives the page; else in the page. */
export async function getAudioFileData(
  blob: Blob,
  mimeType: string,
  origin: AssetOrigin,
): Promise<AssetData> {
  const message = { namespace: NativeNamespace.File, action: "saveAsset" };
  if (NativeBridge.canSendMessage(message)) {
    try {
      const parameters = { asset: await readFileAsDataUrl(blob), origin };
      const saved = await NativeBridge.sendMessage<AssetData>({ ...message, parameters });
      return await getHubkitAssetFileData(saved, AssetType.Audio);
    } catch {
      // The page has it all the same.
    }
  }
  return {
    assetUrl: URL.createObjectURL(blob),
    file: blob,
    fileName: createAssetFileName(origin, mimeType),
    fileSize: blob.size,
    mimeType,
  };
}
