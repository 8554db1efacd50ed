import type { AssetData } from "../../core/assets/asset_data";
import { AssetType } from "../../core/assets/file_types";
import { getHubkitAssetFileData } from "../../core/host/hubkit_asset";
import { NativeBridge, NativeNamespace } from "../../core/host/native_bridge";

type CameraAction = "takePhoto" | "takeVideo";

/** The phone app shows a camera of its own, over the page. */
export function canHostTake(action: CameraAction): boolean {
  return NativeBridge.canSendMessage(messageOf(action));
}

export async function takePhotoOnHost(): Promise<AssetData> {
  return getHubkitAssetFileData(await take("takePhoto"), AssetType.Image);
}

export async function takeVideoOnHost(): Promise<AssetData> {
  const video = await take("takeVideo");
  const [thumbnail, film] = await Promise.all([
    video.thumbnail && getHubkitAssetFileData(video.thumbnail, AssetType.Image),
    getHubkitAssetFileData(video, AssetType.Video),
  ]);
  return { ...film, thumbnail };
}

const messageOf = (action: CameraAction) => ({ namespace: NativeNamespace.Camera, action });

const take = (action: CameraAction) => NativeBridge.sendMessage<AssetData>(messageOf(action));
