import { isAndroidWebviewApp, isIOSWebviewApp } from "../environment/environment";
import { madeOf } from "../storage/kept_files";
import { AssetType, getAssetTypeFromMimeType, getFileExtensionFromMimeType } from "./file_types";

/** Where an asset came from; the value stands in the names of generated files. */
export const AssetOrigin = {
  AudioRecording: "audio_recording",
  AudioUpload: "audio_upload",
  CameraPhoto: "camera_photo",
  ChromeExtensionImage: "chrome_extension_image",
  FabricPageData: "fabric_page_data",
  FileUpload: "file_upload",
  ImageUpload: "image_upload",
  LinkImage: "link_image",
  PdfUpload: "pdf_upload",
  PdfPageImage: "pdf_page_image",
  ScreenRecording: "screen_recording",
  ScreenRecordingThumbnail: "screen_recording_thumbnail",
  VideoRecording: "video_recording",
  VideoRecordingThumbnail: "video_recording_thumbnail",
  VideoUpload: "video_upload",
  VideoUploadThumbnail: "video_upload_thumbnail",
} as const;
export type AssetOrigin = (typeof AssetOrigin)[keyof typeof AssetOrigin];

/** Marks that the phone app puts on its files. */
export const AssetTags = {
  /** The phone app keeps the bytes and uploads them itself. */
  NoAssetDownloads: "no-asset-downloads",
  NativeDeviceUpload: "native-device-upload",
} as const;

/** A media file, however it was made: recorded, taken, chosen, pasted or drawn. */
export interface AssetData {
  /** Where the bytes are now: on the page, on the device or on a server. Tells assets apart while they go up. */
  assetUrl: string;
  mimeType: string;
  fileName: string;
  /** Bytes. */
  fileSize: number;
  /** Only when the page holds the bytes. */
  file?: File | Blob;
  /** Seconds. */
  duration?: number;
  videoInfo?: VideoInfo;
  /** The poster of a recorded video. */
  thumbnail?: AssetData;
  tags?: string[];
}

export interface VideoInfo {
  /** "unknown" when the recorder can't tell. */
  codecs: string;
  sizeInBytes: number;
  durationInSeconds: number;
  width: number;
  height: number;
}

const FILE_CHOOSER_ORIGINS: Record<AssetType, AssetOrigin> = {
  [AssetType.Audio]: AssetOrigin.AudioUpload,
  [AssetType.Image]: AssetOrigin.ImageUpload,
  [AssetType.Video]: AssetOrigin.VideoUpload,
  [AssetType.PDF]: AssetOrigin.PdfUpload,
  [AssetType.File]: AssetOrigin.FileUpload,
};

export function getFileChooserOrigin(type: AssetType): AssetOrigin {
  return FILE_CHOOSER_ORIGINS[type];
}

export function createAssetFileName(origin: AssetOrigin, mimeType?: string | null): string {
  const platform = isIOSWebviewApp() ? "ios" : isAndroidWebviewApp() ? "android" : "web";
  const extension = getFileExtensionFromMimeType(mimeType) ?? "";
  const ending = extension && !extension.startsWith(".") ? `.${extension}` : extension;
  return `${platform}_${origin}${ending}`;
}

/** The object URL lives until whoever asked for the asset revokes it. */
export function convertFileToAssetData(blob: File | Blob, name?: string): AssetData {
  const origin = getFileChooserOrigin(getAssetTypeFromMimeType(blob.type));
  const fileName = name || createAssetFileName(origin, blob.type);
  const file = blob instanceof File ? blob : getFileFromBlob(blob, fileName);
  return { assetUrl: URL.createObjectURL(file), file, mimeType: file.type, fileSize: file.size, fileName };
}

export function getFileFromBlob(content: Blob | BlobPart[], name: string, options?: FilePropertyBag): File {
  const blob = Array.isArray(content) ? new Blob(content) : content;
  return madeOf([blob], new File([blob], name, { ...options, type: blob.type }));
}

export function readFileAsDataUrl(file: Blob): Promise<string> {
  return new Promise((done, fail) => {
    const reader = new FileReader();
    reader.addEventListener("load", () => done(reader.result as string));
    reader.addEventListener("error", fail);
    reader.readAsDataURL(file);
  });
}
