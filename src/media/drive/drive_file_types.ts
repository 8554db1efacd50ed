import { GOOGLE_DRIVE_FILE_MIME_TYPES } from "../../core/assets/file_types";

export type DriveMediaKind = "pdf" | "image" | "video" | "audio";

/** Google's own documents have no bytes of their own: Drive makes a PDF of them. */
const EXPORTED_TYPES = [...GOOGLE_DRIVE_FILE_MIME_TYPES, "application/vnd.google-apps.photo"];

/** What one may pick, by kind. */
export const DRIVE_PICKER_MIME_TYPES: Record<DriveMediaKind, readonly string[]> = {
  pdf: [...EXPORTED_TYPES, "application/pdf"],
  image: ["image/jpeg", "image/jpg", "image/png"],
  video: ["video/webm", "video/quicktime", "video/mp4"],
  audio: ["audio/mpeg", "audio/mp3", "audio/mp4", "audio/wav", "audio/x-wav", "audio/x-m4a"],
};

const ALL_TYPES = Object.values(DRIVE_PICKER_MIME_TYPES).flat();

/** How to get at a file's content. Nothing for types that Kivora can't use. */
export function getDriveAction(mimeType: string): "export" | "download" | undefined {
  if (EXPORTED_TYPES.includes(mimeType)) return "export";
  return ALL_TYPES.includes(mimeType) ? "download" : undefined;
}
