import type { AssetData } from "../../core/assets/asset_data";
import { AssetType } from "../../core/assets/file_types";
import { getHubkitAssetFileData } from "../../core/host/hubkit_asset";
import { NativeBridge, NativeNamespace } from "../../core/host/native_bridge";

type CameraAction = "takePhoto" | "takeVideo";

/** The phone app shows a camera of its own, over the page. */
export function canHostTake(action: CameraAction): boolean {
  return NativeBridge.canSendMessage(messageOf(action));
}

/** As the phone has it: it can be shown, and is prepared on its way up. */
export function takePhotoOnHost(): Promise<AssetData> {
  return NativeBridge.sendMessage<AssetData>(messageOf("takePhoto"));
}

export async function takeVideoOnHost(): Promise<AssetData> {
  const video = await NativeBridge.sendMessage<AssetData>(messageOf("takeVideo"));
  return getHubkitAssetFileData(video, AssetType.Video);
}

const messageOf = (action: CameraAction) => ({ namespace: NativeNamespace.Camera, action });
