/*
 * Takes one chosen file through checks of its kind, its size and the limit, and hands it on in the
 * shape of a recording. Whatever stops it on the way is told to the user here, so callers need
 * only handle undefined.
 */
import type { AssetData } from "../../core/assets/asset_data";
import { ANDROID_AUDIO_MIME_TYPES, AUDIO_MIME_TYPES } from "../../core/assets/file_types";
import { isAndroidWebviewApp } from "../../core/environment/environment";
import { loggingService } from "../../core/logging/logging_service";
import { tell } from "../../design/dialogs/ask";
import { chooseFiles, type VoiceRecording } from "../../media";
import type { EditorStore } from "../editor_store";
import { alertFileTooLarge, isTooLarge } from "./file_size_limit";
import { showFailure } from "./show_failure";

/** Lets people choose a sound file instead of recording one. Nothing when they don't, or when it can't be used. */
export async function chooseAudioFile(editor: EditorStore): Promise<VoiceRecording | undefined> {
  const asset = await choose();
  if (!asset) return undefined;
  const { mimeType, fileSize } = asset;
  // Both lists count on every device, though the chooser is given just one of them.
  if (![...AUDIO_MIME_TYPES, ...ANDROID_AUDIO_MIME_TYPES].includes(mimeType)) {
    await tell({
      title: "Unsupported File Type",
      message: "Please use a mp3, m4a, or wav.",
      isOverWork: true,
    });
    return undefined;
  }
  // Zero and a missing size both end here, before the limit is checked, so that check has a real
  // number to work with.
  if (!fileSize) {
    loggingService.error("Audio file reader error", {
      category: "creative_tools",
      file_size_bytes: fileSize,
      file_type: mimeType,
    });
    await tell({
      title: "File Error",
      message: "Something went wrong reading your file, please try again.",
      isOverWork: true,
    });
    return undefined;
  }
  if (isTooLarge(editor, asset, "Upload Audio button")) {
    await alertFileTooLarge(editor);
    return undefined;
  }
  // The sound's address is given under both names, `assetUrl` and `audioUrl`.
  return { ...asset, audioUrl: asset.assetUrl };
}

/**
 * A failure is shown here and then looks like no choice, so the caller stops without a second
 * message.
 */
async function choose(): Promise<AssetData | undefined> {
  try {
    // Android's chooser knows fewer kinds than its player.
    const types = isAndroidWebviewApp() ? ANDROID_AUDIO_MIME_TYPES : AUDIO_MIME_TYPES;
    // An empty list leaves `file` undefined.
    const [file] = await chooseFiles(types, false, "browse");
    return file;
  } catch (error) {
    await showFailure("Upload Audio", error);
    return undefined;
  }
}
