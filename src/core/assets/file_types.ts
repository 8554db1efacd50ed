/*
 * Sorts files by MIME type, extension or address into one kind of asset, and translates between
 * types and extensions. The exported lists are both what choosers may offer and what the lookups
 * below search, so a type added to a list also changes how files of that type are classed. The
 * lists are filled once, when the module loads; the functions keep no state. An address goes
 * through its extension to a type, unless it is a data URL, which names its type itself.
 */
import { isIOSWebviewApp } from "../environment/environment";

export const AssetType = {
  PDF: "pdf",
  Video: "video",
  Audio: "audio",
  Image: "image",
  File: "file",
} as const;
export type AssetType = (typeof AssetType)[keyof typeof AssetType];

/** Only iPhones and iPads open this kind of photo. */
const heic = (value: string) => (isIOSWebviewApp() ? [value] : []);

/**
 * Whether HEIC belongs here is settled when the module loads, from the user agent of that moment.
 * Outside the iOS app "image/heic" is therefore classed as a plain file.
 */
export const IMAGE_MIME_TYPES = ["image/jpeg", "image/jpg", "image/png", ...heic("image/heic")];
export const VIDEO_MIME_TYPES = ["video/webm", "video/mp4", "video/quicktime", "video/ogg"];
export const AUDIO_MIME_TYPES = [
  "audio/mpeg",
  "audio/mp3",
  "audio/mp4",
  "audio/wav",
  "audio/x-wav",
  "audio/wave",
  "audio/x-pn-wav",
  "audio/x-m4a",
  "audio/vnd.wave",
];
/** What the Android app's file chooser is offered. */
export const ANDROID_AUDIO_MIME_TYPES = [
  "audio/mpeg",
  "audio/mp3",
  "audio/wav",
  "audio/x-wav",
  "audio/wave",
  "audio/x-pn-wav",
];
export const PDF_MIME_TYPES = ["application/pdf"];
/** Drive exports its own documents as PDF. */
export const GOOGLE_DRIVE_FILE_MIME_TYPES = [
  "application/vnd.google-apps.document",
  "application/vnd.google-apps.drawing",
  "application/vnd.google-apps.file",
  "application/vnd.google-apps.presentation",
  "application/vnd.google-apps.spreadsheet",
];

/**
 * Several types share an extension, so this can't be had by reversing the map below: "audio/x-wav"
 * gives "wav", but "wav" gives "audio/wav".
 */
const MIME_TYPE_TO_FILE_EXTENSION: Record<string, string | undefined> = {
  "video/webm": "webm",
  "video/x-matroska": "mkv",
  "video/x-flv": "flv",
  "video/mp4": "mp4",
  "video/quicktime": "mov",
  "video/ogg": "ogv",
  "video/3gpp": "3gp",
  "audio/x-wav": "wav",
  "audio/wave": "wav",
  "audio/x-pn-wav": "wav",
  "audio/vnd.wave": "wav",
  "audio/mp4": "m4a",
  "audio/x-m4a": "m4a",
  "image/jpeg": "jpg",
  "image/jpg": "jpg",
  "image/png": "png",
  "image/heic": "heic",
  "application/pdf": "pdf",
};

/**
 * Keys are lower case and have no dot. Callers that don't come through getMimeTypeFromUrl must
 * bring them in that form.
 */
const FILE_EXTENSION_TO_MIME_TYPE_MAP: Record<string, string | undefined> = {
  webm: "video/webm",
  mkv: "video/x-matroska",
  flv: "video/x-flv",
  mp4: "video/mp4",
  mov: "video/quicktime",
  ogv: "video/ogg",
  "3gp": "video/3gpp",
  wav: "audio/wav",
  m4a: "audio/mp4",
  jpg: "image/jpeg",
  png: "image/png",
  heic: "image/heic",
  pdf: "application/pdf",
};

/** The extensions that the service turns into other formats when asked. */
export const SUPPORTED_VIDEO_TYPES = ["webm", "mp4", "mov", "ogv"];

/** Names for choosers and help texts. */
export const getSupportedImageFileTypeNames = () => ["jpg", "png", ...heic("heic")];
export const getSupportedVideoFileTypeNames = (leaveOutWebm = false) =>
  leaveOutWebm ? ["mp4", "mov"] : ["mp4", "mov", "webm"];
export const getSupportedAudioFileTypeNames = () => ["mp3", "m4a", "wav"];

/**
 * Types are compared exactly, in lower case and without parameters. One that has an extension
 * above can still be a plain file: "video/x-matroska" is in no list.
 */
export function getAssetTypeFromMimeType(mimeType?: string | null): AssetType {
  if (!mimeType) return AssetType.File;
  if (IMAGE_MIME_TYPES.includes(mimeType)) return AssetType.Image;
  if (VIDEO_MIME_TYPES.includes(mimeType)) return AssetType.Video;
  if (AUDIO_MIME_TYPES.includes(mimeType)) return AssetType.Audio;
  if (PDF_MIME_TYPES.includes(mimeType) || GOOGLE_DRIVE_FILE_MIME_TYPES.includes(mimeType))
    return AssetType.PDF;
  return AssetType.File;
}

export function getFileExtensionFromMimeType(mimeType?: string | null): string | null {
  if (!mimeType) return null;
  if (GOOGLE_DRIVE_FILE_MIME_TYPES.includes(mimeType)) return "pdf";
  // A type missing from the map gives what follows its slash: "image/gif" becomes "gif". Without a
  // slash indexOf answers -1, so the slice starts at 0 and the whole text comes back.
  return MIME_TYPE_TO_FILE_EXTENSION[mimeType] ?? mimeType.slice(mimeType.indexOf("/") + 1);
}

export function getMimeTypeFromFileExtension(extension: string): string | undefined {
  return FILE_EXTENSION_TO_MIME_TYPE_MAP[extension];
}

/**
 * Null means that there was no address or no extension in it, undefined that the extension or data
 * URL named no known type.
 */
export function getMimeTypeFromUrl(url?: string | null): string | null | undefined {
  if (!url) return null;
  if (isDataUrl(url)) return /^data:([a-z]+\/[a-z0-9\-+.]+)/i.exec(url.slice(0, 100))?.[1];
  // Takes what follows the last dot before the query: "a.b/photo.JPG?v=1.2" gives "JPG", which is
  // put in lower case for the lookup.
  const extension = /\.([^.?]+)(?:\?.*)?$/.exec(url)?.[1];
  return extension ? getMimeTypeFromFileExtension(extension.toLowerCase()) : null;
}

/**
 * The comma must come within the 100 characters tested, and what follows it there must be of the
 * allowed characters too, since the pattern reaches to the end of the text.
 */
const DATA_URL =
  /^data:([a-z]+\/[a-z0-9\-+.]+(;[a-z-]+=[a-z0-9-]+)?)?(;base64)?,[a-z0-9\s!$&'()*+,;=\-._~:@/?%]*$/i;

/** Looks at the beginning alone: a picture has millions of characters. */
export function isDataUrl(text?: string | null): boolean {
  return Boolean(text) && DATA_URL.test(text!.slice(0, 100));
}
