import type { AssetData } from "../../core/assets/asset_data";
import { loggingService } from "../../core/logging/logging_service";
import { Dialogs } from "../../design/dialogs/dialogs";
import type { EditorStore } from "../editor_store";

/** Tells so when the file may not go up. */
export function isTooLarge({ featureFlags }: EditorStore, asset: AssetData, origin: string): boolean {
  const limit = Number(featureFlags.maxVideoSizeCreativeTools) || Infinity;
  if (asset.fileSize <= limit) return false;
  logMaxFileSizeExceeded(asset, limit, origin);
  const values = { maxFileMB: limit / 1_000_000 };
  void Dialogs.ok(
    { i18nKey: "fileUpload:fileTooLarge.title" },
    { i18nKey: "fileUpload:fileTooLarge.message", values },
  );
  return true;
}

export function logMaxFileSizeExceeded(
  { fileSize, mimeType }: AssetData,
  limit: number,
  origin: string,
): void {
  loggingService.info("Video file size limit: blocked upload", {
    category: "creative_tools",
    file_size_bytes: fileSize,
    max_video_bytes: limit,
    file_type: mimeType,
    origin,
  });
}
