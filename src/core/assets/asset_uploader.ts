import { isLineLost } from "../api/api_error";
import { toErrorDict } from "../api/error_dict";
import { postAsUser } from "../api/request_as_user";
import { isMobileWebviewApp } from "../environment/environment";
import { getAssetUploadLoggingKey } from "../logging/log_keys";
import { loggingService } from "../logging/logging_service";
import { UTIL_SERVICE_HANDLE_REQUEST_ERROR } from "../records/errors";
import type { AssetUploadGrant } from "../records/uploads";
import type { AssetData } from "./asset_data";
import { hostUploads, transferAsset, type UploadAttempts } from "./asset_uploader_transfer";
import { getFileExtensionFromMimeType, getMimeTypeFromUrl, SUPPORTED_VIDEO_TYPES } from "./file_types";

/** One file on its way, from the request for its grant until it is up. */
interface UploadTask {
  assetData: AssetData;
  assetUrl: string;
  mimeType: string;
  tags?: string[];
  isUploaded: boolean;
  cancellation: AbortController;
  /** From here on known once the file has its grant. */
  s3id?: string;
  signedS3URL?: string;
  fileName?: string;
  fileSize?: number;
  loaded?: number;
  /** Resolves when the upload has ended, well or not. */
  promise?: Promise<void>;
}

export interface FailedUploadTask extends Partial<UploadTask> {
  assetData: AssetData;
  /** The grant, when the file got that far: a retry uses it again. */
  permissionResponse?: AssetUploadGrant;
  wasCancelled: boolean;
}

interface AssetUploadPermission {
  s3id?: string;
  /** The file waits until a class is chosen. */
  deferred: boolean;
  proceed(): Promise<void>;
}

const REQUIRED_FIELDS = ["assetUrl", "mimeType", "fileName", "fileSize"] as const;

/**
 * Uploads the media of a post while the student still works on it. Every file is known by its `assetUrl`. Uploads
 * resolve however they end; read the signed addresses and the failed tasks to learn how.
 */
class AssetUploader {
  /** For which class grants are asked. */
  classId: string | undefined;
  /** While true, new uploads wait. */
  deferAssetUploads = false;

  readonly #active = new Map<string, UploadTask>();
  readonly #failed = new Map<string, FailedUploadTask>();
  readonly #deferred = new Map<string, AssetData>();
  readonly #attempts: UploadAttempts = new Map();
  /** Of recordings. Whatever sends them waits for it, also long after the first try. */
  readonly #conversions = new WeakMap<AssetData, Promise<void>>();
  /** Where the page holds the files of the post before. They may still be on show, or on the clipboard. */
  #lastFiles: string[] = [];

  /** For a new post. Running and failed uploads stay. */
  refresh(): void {
    this.classId = undefined;
    this.deferAssetUploads = false;
    this.#deferred.clear();
  }

  async upload(asset: AssetData): Promise<void> {
    let permission: AssetUploadPermission;
    try {
      validateAssetData(asset);
      const active = this.#active.get(asset.assetUrl);
      if (active) return await active.promise;
      permission = await this.requestAssetPermission(asset);
    } catch (error) {
      this.#fail(asset, "Failed at assetUploader.upload", { error });
      return;
    }
    await this.#conversions.get(asset);
    await permission.proceed();
  }

  /** Asks for the grant while the file is being converted. The asset then holds the new file, even if no grant has come. */
  async transcodeAndUpload(asset: AssetData, transcode: (file: Blob) => Promise<Blob>): Promise<void> {
    let permission: AssetUploadPermission | undefined;
    try {
      validateAssetData(asset);
      if (!asset.file) throw new Error("Error transcoding file");
      this.#conversions.set(asset, transcodeAsset(asset, asset.file, transcode));
      permission = await this.requestAssetPermission(asset);
    } catch (error) {
      this.#fail(asset, "Failed at assetUploader.transcodeAndUpload", { error });
    }
    await this.#conversions.get(asset);
    await permission?.proceed();
  }

  /** Also while it waits, or after it has failed. Nothing for what the page itself doesn't hold. */
  getFile(assetUrl: string): Blob | undefined {
    const task = this.#active.get(assetUrl) ?? this.#failed.get(assetUrl);
    return (task?.assetData ?? this.#deferred.get(assetUrl))?.file;
  }

  getS3Ids(): Record<string, string | undefined> {
    return Object.fromEntries([...this.#active].map(([assetUrl, { s3id }]) => [assetUrl, s3id]));
  }

  /** Only of files that are up. */
  getSignedURLs(): Record<string, { signedS3URL: string; s3id: string }> {
    const uploaded = [...this.#active].filter(([, task]) => task.isUploaded);
    return Object.fromEntries(
      uploaded.map(([assetUrl, { signedS3URL, s3id }]) => [
        assetUrl,
        { signedS3URL: signedS3URL!, s3id: s3id! },
      ]),
    );
  }

  /** Files that still wait for their grant have no promise yet. Without addresses, this and the next three give all. */
  getActiveUploads(assetUrls: string[] = []): (Promise<void> | undefined)[] {
    return pick(this.#active, assetUrls).map(({ promise }) => promise);
  }

  getUnsuccessfulUploadTasks(assetUrls: string[] = []): FailedUploadTask[] {
    return pick(this.#failed, assetUrls);
  }

  /** Without those that somebody cancelled. */
  getFailedUploadTasks(assetUrls: string[] = []): FailedUploadTask[] {
    return pick(this.#failed, assetUrls).filter(({ wasCancelled }) => !wasCancelled);
  }

  getDeferredUploads(assetUrls: string[] = []): AssetData[] {
    return pick(this.#deferred, assetUrls);
  }

  retryUnsuccessfulUploads(onlyNotCancelled = false): Promise<void>[] {
    const failed = onlyNotCancelled ? this.getFailedUploadTasks() : this.getUnsuccessfulUploadTasks();
    return failed.map(async ({ assetData, permissionResponse }) => {
      this.#failed.delete(assetData.assetUrl);
      const task = this.#active.get(assetData.assetUrl);
      if (!task || !permissionResponse) return this.upload(assetData);
      task.cancellation = new AbortController();
      await this.#transfer(task, assetData, permissionResponse);
    });
  }

  /** The post is done or given up. What is cancelled here is forgotten, not kept for a retry. */
  clearFileUploadMap(): void {
    this.cancelRemainingUploads();
    this.#releaseFiles();
    for (const map of [this.#active, this.#failed, this.#deferred, this.#attempts]) map.clear();
  }

  /** Photos, films and voices would else stay in memory until the tab closes: on a tablet of a class, for days. */
  #releaseFiles(): void {
    const maps = [this.#active, this.#failed, this.#deferred];
    const files = maps.flatMap((map) => [...map.keys()]).filter((url) => url.startsWith("blob:"));
    if (!files.length) return;
    for (const url of this.#lastFiles) URL.revokeObjectURL(url);
    this.#lastFiles = files;
  }

  cancelRemainingUploads(): void {
    for (const task of this.#active.values()) if (!task.isUploaded) task.cancellation.abort();
  }

  /** Answers a function that tells, whenever asked, how far the uploads of this moment are. */
  getProgressTrackerForCurrentUploads(): () => { loaded: number; total: number; fileCount: number } {
    const tasks = [...this.#active.values()].filter(({ isUploaded }) => !isUploaded);
    const sum = (field: "loaded" | "fileSize") =>
      tasks.reduce((total, task) => total + (task[field] ?? 0), 0);
    return () => ({ loaded: sum("loaded"), total: sum("fileSize"), fileCount: tasks.length });
  }

  /** Gets the grant; `proceed` then sends the file. */
  async requestAssetPermission(asset: AssetData): Promise<AssetUploadPermission> {
    const { assetUrl, mimeType, tags } = asset;
    const nothingToDo = { deferred: this.deferAssetUploads, proceed: async () => {} };
    if (this.#active.has(assetUrl)) return nothingToDo;
    if (this.deferAssetUploads) {
      this.#deferred.set(assetUrl, asset);
      return nothingToDo;
    }
    const timer = getAssetUploadLoggingKey(asset);
    if (!loggingService.hasTimer(timer)) loggingService.time(timer);
    const cancellation = new AbortController();
    const task: UploadTask = {
      assetData: asset,
      assetUrl,
      mimeType,
      tags,
      isUploaded: false,
      cancellation,
    };
    this.#active.set(assetUrl, task);
    try {
      const grant = await requestAssetUpload(asset, this.classId);
      if (!this.#isCurrent(task)) return nothingToDo;
      task.s3id = grant.asset_s3_id;
      this.#deferred.delete(assetUrl);
      return { s3id: task.s3id, deferred: false, proceed: () => this.#proceed(task, asset, grant) };
    } catch (error) {
      if (!this.#isCurrent(task)) return nothingToDo;
      // The screens themselves show that the page is offline.
      if (!isLineLost(error)) {
        const detail = toErrorDict(error);
        window.dispatchEvent(new CustomEvent(UTIL_SERVICE_HANDLE_REQUEST_ERROR, { detail }));
      }
      this.#fail(asset, "Failed at Requesting Asset Upload", { error });
      this.#active.delete(assetUrl);
      throw error;
    }
  }

  /** Rejects only when the transfer can't even start. */
  async #proceed(task: UploadTask, asset: AssetData, grant: AssetUploadGrant): Promise<void> {
    if (!this.#isCurrent(task)) return;
    if (!asset.file && !hostUploads(asset)) {
      const error = new Error("Missing file property in AssetData for asset upload");
      this.#fail(asset, "Failed at Uploading To S3 in Proceed", { error, grant });
      this.#active.delete(asset.assetUrl);
      throw error;
    }
    await this.#transfer(task, asset, grant);
  }

  async #transfer(task: UploadTask, asset: AssetData, grant: AssetUploadGrant): Promise<void> {
    const { fileName, fileSize } = asset;
    const { signal } = task.cancellation;
    const transfer = transferAsset(asset, grant, this.#attempts, {
      signal,
      // A post names the file by the grant that it went up with.
      onStart: ({ asset_s3_id: s3id, signed_asset_url: signedS3URL }) =>
        Object.assign(task, { s3id, signedS3URL, fileName, fileSize, loaded: 0 }),
      onProgress: ({ loaded }) => {
        task.loaded = loaded;
      },
    });
    task.promise = transfer.then(
      () => {
        if (!this.#isCurrent(task)) return;
        task.isUploaded = true;
        this.#failed.delete(asset.assetUrl);
        logAssetUpload(task);
      },
      (error: unknown) => {
        if (!this.#isCurrent(task)) return;
        const location = signal.aborted
          ? "Failed due to forced cancellation of S3 upload"
          : "Failed at Explicit Upload to S3";
        this.#fail(asset, location, { error, grant, wasCancelled: signal.aborted });
      },
    );
    await task.promise;
  }

  /** Uploads of a post that was done or given up may still report; nobody wants to retry them. */
  #isCurrent(task: UploadTask): boolean {
    return this.#active.get(task.assetUrl) === task;
  }

  #fail(
    asset: AssetData,
    location: string,
    {
      error,
      grant,
      wasCancelled = false,
    }: { error: unknown; grant?: AssetUploadGrant; wasCancelled?: boolean },
  ): void {
    const task = this.#active.get(asset.assetUrl);
    this.#failed.set(asset.assetUrl, {
      ...task,
      s3id: grant?.asset_s3_id,
      promise: undefined,
      assetData: asset,
      permissionResponse: grant,
      wasCancelled,
    });
    loggingService.error("Asset upload failed with data:", {
      asset_s3_id: grant?.asset_s3_id,
      file_name: asset.fileName,
      file_size: asset.fileSize,
      file_type: asset.mimeType,
      fail_location: location,
      fail_queue_length: this.#failed.size,
      upload_queue_length: this.#active.size,
      deferred_queue_length: this.#deferred.size,
      error_message: error,
      wasCancelled,
    });
    if (task) logAssetUpload(task, location);
  }
}

/** No keys mean all. */
function pick<Value>(map: Map<string, Value>, keys: string[]): Value[] {
  return [...map].filter(([key]) => !keys.length || keys.includes(key)).map(([, value]) => value);
}

function validateAssetData(asset: AssetData): void {
  const missing = REQUIRED_FIELDS.find((field) => asset[field] === undefined || asset[field] === null);
  if (missing) throw new Error(`AssetData missing required property '${missing}': ${JSON.stringify(asset)}`);
}

/** Puts the new file into the same record, which may still be waiting elsewhere. A file that can't be converted stays. */
async function transcodeAsset(
  asset: AssetData,
  file: Blob,
  transcode: (file: Blob) => Promise<Blob>,
): Promise<void> {
  const timer = "Transcoding audio caption to mp3";
  const description = { fileName: asset.fileName, filetype: asset.mimeType, fileSize: asset.fileSize };
  loggingService.time(timer);
  try {
    const transcoded = await transcode(file);
    loggingService.timeEnd(timer, { ...description, transcodedSize: transcoded.size });
    asset.file = transcoded;
    asset.mimeType = transcoded.type;
    asset.fileSize = transcoded.size;
    if (transcoded instanceof File && transcoded.name) asset.fileName = transcoded.name;
  } catch (error) {
    loggingService.timeError(timer, { ...description, error });
  }
}

async function requestAssetUpload(asset: AssetData, classId?: string): Promise<AssetUploadGrant> {
  const { mimeType, assetUrl, file, videoInfo } = asset;
  const type = mimeType || file?.type || getMimeTypeFromUrl(assetUrl) || "application/octet-stream";
  const extension = getFileExtensionFromMimeType(type);
  const isVideo = SUPPORTED_VIDEO_TYPES.includes(extension ?? "");
  const params = {
    class_id: classId,
    // Whoever saves the sound later wants a name that players know.
    file_extension: type === "audio/mpeg" ? "mp3" : extension,
    // The post has none before it is sent.
    item_id: "null",
    // The phone app records in forms that need no other, but for this one.
    do_transcode: isVideo ? !isMobileWebviewApp() || extension === "webm" : undefined,
    video_info: videoInfo && JSON.stringify(videoInfo),
  };
  return postAsUser("/api/item/request_asset_upload", params, { outlivesAccount: true, onlyNow: true });
}

/** Ends the timer that began when the file was captured or its grant was asked for. */
function logAssetUpload(task: UploadTask, failLocation?: string): void {
  const description = {
    status: failLocation ?? "Success",
    mime_type: task.mimeType || getMimeTypeFromUrl(task.assetUrl) || "unknown",
    asset_s3_id: task.s3id,
    file_name: task.fileName,
    file_size: task.fileSize,
    tags: task.tags,
  };
  const timer = getAssetUploadLoggingKey(task);
  if (failLocation) loggingService.timeError(timer, description);
  else loggingService.timeEnd(timer, description);
}

export const assetUploader = new AssetUploader();
