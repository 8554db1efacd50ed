import { googleApiClient } from "../../core/google/google_api_client";
import {
  createAssetFileName,
  getFileChooserOrigin,
  getFileFromBlob,
  type AssetData,
} from "../../core/assets/asset_data";
import { getAssetTypeFromMimeType } from "../../core/assets/file_types";
import { showGoogleErrorAlert } from "./google_error_alert";

/** A file as it comes from Google Drive. */
export interface DrivePickedFile {
  /** One character for each byte. Null when it couldn't be fetched. */
  body: string | null;
  name: string;
  /** Opens it in Drive. */
  url: string;
  /** Of the content: "application/pdf" for Google's own documents. */
  mimeType: string;
  /** As Drive calls it. */
  originalMimeType: string;
  /** By how much Drive turns a photo, clockwise. */
  rotationDegree?: number;
  /** Why there is no content. */
  err?: unknown;
}

interface DriveAsset extends AssetData {
  /** Opens it in Drive. */
  url: string;
  originalMimeType: string;
  /** By how much a photo is still to be turned, clockwise. */
  rotationDegree?: number;
}

/** Makes files of what was fetched, for pages and uploads. An alert tells when something is missing. */
export function convertDriveFiles(files: readonly DrivePickedFile[]): DriveAsset[] {
  const failed = files.find(({ err }) => err);
  if (failed) void showGoogleErrorAlert(googleApiClient.errorFromResponse(failed.err, "Drive file"));
  return files.flatMap(({ body, mimeType, url, originalMimeType, rotationDegree }) => {
    if (body === null) return [];
    const bytes = Uint8Array.from(body, (character) => character.charCodeAt(0));
    const fileName = createAssetFileName(getFileChooserOrigin(getAssetTypeFromMimeType(mimeType)), mimeType);
    const file = getFileFromBlob(new Blob([bytes], { type: mimeType }), fileName);
    const assetUrl = URL.createObjectURL(file);
    return { assetUrl, file, mimeType, fileName, fileSize: file.size, url, originalMimeType, rotationDegree };
  });
}

/** How a post tells that its files are from Drive. */
export function getDriveUploadTags(files: readonly { originalMimeType: string }[]): Set<string> {
  const types = files.map(({ originalMimeType }) => `original-type_${originalMimeType}`);
  return new Set(["source_webapp-google-drive-picker", ...types]);
}
