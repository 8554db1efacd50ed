/*
 * Decides by size, and for videos also by length, whether a file may go up, and tells people when
 * it may not. The checks only log and answer true; `placeAudio` and `placeVideo` then throw a
 * `Refusal` that carries the matching alert. Checks and alerts read the same flags, so the numbers
 * people see are those that blocked the file.
 */
import type { AssetData } from "../../core/assets/asset_data";
import type { Flags } from "../../core/flags/flags";
import { loggingService } from "../../core/logging/logging_service";
import { tell } from "../../design/dialogs/ask";

/** The editor, as far as it matters here. */
interface Limited {
  flags: Flags;
}

const MEGABYTE = 1_000_000;

export function maxFileBytes({ flags }: Limited): number {
  return flags.number("max-video-size-creative-tools", Infinity);
}

export function isTooLarge(editor: Limited, sound: AssetData, origin: string): boolean {
  const limit = maxFileBytes(editor);
  if (sound.fileSize <= limit) return false;
  logBlocked(sound, limit, origin);
  return true;
}

/** Long videos may be large when they are short, and long when they are small. */
export function isVideoTooLarge(editor: Limited, video: AssetData, origin: string): boolean {
  // Both limits must be reached: with 100,000,000 bytes and 300 seconds, a file of 150 MB passes
  // at 120 seconds and is blocked at 300. An unknown length counts as 0.
  const limit = maxFileBytes(editor);
  if (video.fileSize < limit || (video.duration ?? 0) < maxVideoSeconds(editor)) return false;
  logBlocked(video, limit, origin);
  return true;
}

function maxVideoSeconds({ flags }: Limited): number {
  return flags.number("max-uploadable-video-duration", Infinity);
}

function logBlocked({ fileSize, mimeType }: AssetData, limit: number, origin: string): void {
  loggingService.info("Video file size limit: blocked upload", {
    category: "creative_tools",
    file_size_bytes: fileSize,
    max_video_bytes: limit,
    file_type: mimeType,
    origin,
  });
}

export function alertFileTooLarge(editor: Limited): Promise<unknown> {
  const values = { maxFileMB: maxFileBytes(editor) / MEGABYTE };
  return tell({
    title: { i18nKey: "fileUpload:fileTooLarge.title" },
    message: { i18nKey: "fileUpload:fileTooLarge.message", values },
    isOverWork: true,
  });
}

export function alertVideoTooLarge(editor: Limited): Promise<unknown> {
  // The flag counts in seconds, the message in minutes: 300 becomes 5.
  const values = {
    maxFileMB: maxFileBytes(editor) / MEGABYTE,
    maxVideoDuration: maxVideoSeconds(editor) / 60,
  };
  return tell({
    title: { i18nKey: "fileUpload:videoFileTooLargeAndLong.title" },
    message: { i18nKey: "fileUpload:videoFileTooLargeAndLong.message", values },
    isOverWork: true,
  });
}
