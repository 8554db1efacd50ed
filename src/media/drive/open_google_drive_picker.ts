import { googleApiClient } from "../../core/google/google_api_client";
import { IMAGE_MIME_TYPES } from "../../core/assets/file_types";
import { getDriveAction, type DriveMediaKind } from "./drive_file_types";
import type { DrivePickedFile } from "./drive_picked_file";
import { showGooglePicker, type PickedDocument } from "./google_picker";

const READ_ONLY = "https://www.googleapis.com/auth/drive.readonly";
const DRIVE_API = "https://www.googleapis.com/discovery/v1/apis/drive/v3/rest";

interface DrivePickerOptions {
  allowedMediaTypes: readonly DriveMediaKind[];
  /** Google's scripts are there; it may now ask for access. */
  loadSuccessFn?(): void;
  /** Something was picked, and is now being fetched. */
  isProcessingFileFn?(): void;
  /** Files of several kinds were picked: only the images, else only the first one, come through. */
  invalidSetOfFileUploadsFn(): unknown;
  /** Larger files don't come through. */
  maxFileBytes: number;
  maxFileSizeExceededFn(maxFileBytes: number, sizeBytes: number, mimeType: string): unknown;
}

/**
 * Lets somebody pick files in Google Drive. Some may come without content: see `err`. Nothing when they close its window;
 * as long as that is open there is no answer. Rejects with a `GoogleAuthError`, for which there is `showGoogleErrorAlert`.
 */
export async function openGoogleDrivePicker(
  options: DrivePickerOptions,
): Promise<DrivePickedFile[] | undefined> {
  const { access_token } = await googleApiClient.grantAccess([READ_ONLY], [DRIVE_API], () =>
    options.loadSuccessFn?.(),
  );
  await googleApiClient.loadLibrary("picker");
  if (!access_token) return undefined;
  const picked = await new Promise<PickedDocument[] | undefined>((resolve) =>
    showGooglePicker(access_token, options.allowedMediaTypes, ({ action, docs = [] }) => {
      if (action === "cancel") resolve(undefined);
      if (action === "picked") resolve(docs);
    }),
  );
  return picked && fetchPicked(picked, options);
}

async function fetchPicked(
  documents: PickedDocument[],
  options: DrivePickerOptions,
): Promise<DrivePickedFile[]> {
  const { maxFileBytes } = options;
  options.isProcessingFileFn?.();
  const files: Promise<DrivePickedFile>[] = [];
  for (const document of await keepOneKind(documents, options)) {
    const size = Number(document.sizeBytes ?? 0);
    if (size > maxFileBytes) await options.maxFileSizeExceededFn(maxFileBytes, size, document.mimeType);
    else files.push(fetchFile(document));
  }
  return Promise.all(files);
}

async function keepOneKind(
  documents: PickedDocument[],
  { invalidSetOfFileUploadsFn }: DrivePickerOptions,
): Promise<PickedDocument[]> {
  const images = documents.filter(({ mimeType }) => IMAGE_MIME_TYPES.includes(mimeType));
  if (documents.length < 2 || images.length === documents.length) return documents;
  await invalidSetOfFileUploadsFn();
  return images.length ? images : documents.slice(0, 1);
}

interface DriveFiles {
  get(request: { fileId: string; alt: "media" }): PromiseLike<{ body: string }>;
  export(request: { fileId: string; mimeType: string }): PromiseLike<{ body: string }>;
}

/** Never rejects: what can't be fetched comes without content. */
async function fetchFile({
  id,
  name,
  url,
  mimeType: originalMimeType,
  rotationDegree,
}: PickedDocument): Promise<DrivePickedFile> {
  const { files } = (globalThis.gapi!.client as unknown as { drive: { files: DriveFiles } }).drive;
  const action = getDriveAction(originalMimeType);
  const mimeType = action === "export" ? "application/pdf" : originalMimeType;
  const file = { name, url, mimeType, originalMimeType, rotationDegree };
  if (!action) return { ...file, body: null };
  try {
    const { body } = await (action === "export"
      ? files.export({ fileId: id, mimeType })
      : files.get({ fileId: id, alt: "media" }));
    return { ...file, body };
  } catch (err) {
    return { ...file, body: null, err };
  }
}
