import { convertFileToAssetData, type AssetData } from "../../core/assets/asset_data";
import {
  ANDROID_AUDIO_MIME_TYPES,
  AssetType,
  AUDIO_MIME_TYPES,
  getFileExtensionFromMimeType,
} from "../../core/assets/file_types";
import { isIOSWebviewApp } from "../../core/environment/environment";
import { getHubkitAssetFileData } from "../../core/host/hubkit_asset";
import { NativeBridge, NativeNamespace } from "../../core/host/native_bridge";
import { loggingService } from "../../core/logging/logging_service";
import { Dialogs } from "../../design/dialogs/dialogs";
import type { VoiceRecording } from "../../media";
import type { EditorStore } from "../editor_store";
import { chooseFiles } from "./choose_files";
import { isTooLarge } from "./file_size_limit";
import { showNativeError } from "./native_error_alert";

/** Lets people choose a sound file instead of recording one. Nothing when they don't, or when it can't be used. */
export async function chooseAudioFile(editor: EditorStore): Promise<VoiceRecording | undefined> {
  const asset = await choose();
  if (!asset) return undefined;
  const { mimeType, fileSize } = asset;
  if (![...AUDIO_MIME_TYPES, ...ANDROID_AUDIO_MIME_TYPES].includes(mimeType)) {
    await Dialogs.error("Unsupported File Type", "Please use a mp3, m4a, or wav.");
    return undefined;
  }
  if (!fileSize) {
    loggingService.error("Audio file reader error", {
      category: "creative_tools",
      file_size_bytes: fileSize,
      file_type: mimeType,
    });
    await Dialogs.error("File Error", "Something went wrong reading your file, please try again.");
    return undefined;
  }
  return isTooLarge(editor, asset, "Upload Audio button")
    ? undefined
    : { ...asset, audioUrl: asset.assetUrl };
}

async function choose(): Promise<AssetData | undefined> {
  const message = { namespace: NativeNamespace.File, action: "openChooser" };
  if (!NativeBridge.canSendMessage(message)) {
    const extensions = AUDIO_MIME_TYPES.map((type) => `.${getFileExtensionFromMimeType(type)}`);
    const [file] = await chooseFiles([...new Set(extensions)]);
    return file && convertFileToAssetData(file);
  }
  try {
    const mimeTypes = isIOSWebviewApp() ? AUDIO_MIME_TYPES : ANDROID_AUDIO_MIME_TYPES;
    const parameters = { mimeTypes, type: "browse", allowMultiple: false };
    const { assets } = await NativeBridge.sendMessage<{ assets?: AssetData[] }>({ ...message, parameters });
    return assets?.[0] && (await getHubkitAssetFileData(assets[0], AssetType.Audio));
  } catch (error) {
    await showNativeError(error);
    return undefined;
  }
}
