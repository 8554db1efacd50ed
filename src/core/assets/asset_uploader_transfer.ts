/*
 * Sends the bytes of one asset under a grant, through the phone app where that can send the file
 * and by a request from the page otherwise. Each try is counted, timed and logged, and a failed
 * one may go on to the grant nested in `retry_dict`. The caller owns the map of attempts and the
 * abort signal, and learns through callbacks which grant is in use and how much has gone up. An
 * error reaches it when no further grant is left, or at once after a cancellation or a silent
 * connection.
 */
import { ApiError, type HttpError } from "../api/api_error";
import { SilenceError, type TransferProgress } from "../api/transfer";
import { getS3UploadUrlProxy, uploadXHR } from "../api/upload";
import { isNativeError, NativeBridge, NativeNamespace } from "../host/native_bridge";
import { loggingService } from "../logging/logging_service";
import type { AssetUploadGrant } from "../records/uploads";
import { isMobileAssetURL } from "../utils/mobile_asset_url";
import type { AssetData } from "./asset_data";

interface TransferOptions {
  /**
   * One signal covers all grants, so an abort also rules out the next one.
   */
  signal: AbortSignal;
  /** Called for each grant that is tried, the first one included. */
  onStart(grant: AssetUploadGrant): void;
  /**
   * `loaded` starts over with another grant; `onStart` comes before that, so the caller can reset
   * its own count.
   */
  onProgress(progress: TransferProgress): void;
}

/** How often and since when each stored file has been tried, over all retries. */
export type UploadAttempts = Map<string, { numAttempts: number; firstAttemptTime: number }>;

/** Sends the bytes of an asset where its grant says, and once more to the second grant if there is one. */
export async function transferAsset(
  asset: AssetData,
  grant: AssetUploadGrant,
  attempts: UploadAttempts,
  options: TransferOptions,
): Promise<void> {
  const { signal, onStart, onProgress } = options;
  onStart(grant);
  // Counted by stored file: a first try reads 0 and is logged as attempt 1, a retry with the same
  // grant reads 1 and is logged as 2, with the time of the first kept. A second grant with another
  // id starts its own count.
  const { numAttempts, firstAttemptTime } = attempts.get(grant.asset_s3_id) ?? {
    numAttempts: 0,
    firstAttemptTime: Date.now(),
  };
  attempts.set(grant.asset_s3_id, { numAttempts: numAttempts + 1, firstAttemptTime });

  const timer = `itemService.uploadFileToS3 ${grant.asset_s3_id}`;
  let loaded = 0;
  // A function, so that `loaded` and the elapsed time are those at the end of the try and not at
  // its start.
  const describe = () => ({
    asset_s3_id: grant.asset_s3_id,
    bucket: grant.bucket,
    file_name: asset.fileName,
    file_size: asset.fileSize,
    file_type: asset.mimeType,
    loaded,
    ...describeConnection(),
    attempt_number: numAttempts + 1,
    hostname: grant.hostname,
    data_url_shorten: asset.assetUrl.slice(0, 100),
    time_since_first_attempt: Date.now() - firstAttemptTime,
  });
  const track = (progress: TransferProgress) => {
    loaded = progress.loaded;
    onProgress(progress);
  };
  loggingService.time(timer);
  try {
    if (hostUploads(asset)) await sendThroughHost(asset, grant, signal, track);
    else await sendFromPage(asset, grant, signal, track);
    loggingService.timeEnd(timer, describe());
  } catch (error) {
    const cancelled = signal.aborted || undefined;
    loggingService.timeError(timer, { ...describe(), cancelled, error, status: statusOf(error) });
    const hangs = error instanceof ApiError && error.underlyingError instanceof SilenceError;
    // The nested grant is tried only for other failures than these. As the call below is
    // recursive, a grant nested deeper would be tried too.
    if (cancelled || hangs || !grant.retry_dict) throw error;
    await transferAsset(asset, grant.retry_dict, attempts, options);
  }
}

/** The phone app sends its own files, which never come to the page. */
export function hostUploads(asset: AssetData): boolean {
  return (
    isMobileAssetURL(asset.assetUrl) &&
    NativeBridge.canSendMessage({ namespace: NativeNamespace.File, action: "upload" })
  );
}

async function sendThroughHost(
  { assetUrl, mimeType }: AssetData,
  { upload_request: { url, method, headers } }: AssetUploadGrant,
  signal: AbortSignal,
  onProgress: (progress: TransferProgress) => void,
): Promise<void> {
  const cancelMessage = {
    namespace: NativeNamespace.File,
    action: "cancelUpload",
    parameters: { uploadUrl: url },
  };
  const cancel = () => {
    // The upload's own failure tells how this ended.
    if (NativeBridge.canSendMessage(cancelMessage)) NativeBridge.sendMessage(cancelMessage).catch(() => {});
  };
  const channel = `nativeUploadProgress:${url}`;
  // Subscribed before the upload is sent, so that no early progress is missed.
  const token = NativeBridge.subscribeToChannel(channel, onProgress);
  signal.addEventListener("abort", cancel);
  try {
    // A signal that is already aborted fires no event any more, so `cancel` would not run.
    // Throwing inside the try still cleans up.
    signal.throwIfAborted();
    // The asset's own type comes last and replaces a `Content-Type` from the grant.
    const uploadHeaders = { ...headers, "Content-Type": mimeType };
    await NativeBridge.sendMessage({
      namespace: NativeNamespace.File,
      action: "upload",
      parameters: { uploadUrl: url, uploadMethod: method, uploadHeaders, assetUrl },
    });
  } finally {
    // Otherwise a later abort would send a cancellation for an upload that has ended.
    signal.removeEventListener("abort", cancel);
    NativeBridge.unsubscribeFromChannel(channel, token);
  }
}

async function sendFromPage(
  { file, mimeType }: AssetData,
  { upload_request: { url, method, headers } }: AssetUploadGrant,
  signal: AbortSignal,
  onProgress: (progress: TransferProgress) => void,
): Promise<void> {
  // Nothing here checks `file`; the caller must make sure that the page holds it whenever
  // `hostUploads` is false.
  await uploadXHR(getS3UploadUrlProxy(url), method, file!, {
    headers: { ...headers, "Content-Type": mimeType },
    signal,
    onProgress,
  });
}

function describeConnection() {
  // Not every browser has `connection`; both fields are then undefined.
  const { connection } = navigator as Navigator & {
    connection?: { effectiveType?: string; downlink?: number };
  };
  return { connection_type: connection?.effectiveType, connection_speed: connection?.downlink };
}

/**
 * Errors from the host carry the status in their parameters, those of the page's request in
 * `code`.
 */
function statusOf(error: unknown): unknown {
  return isNativeError(error) ? error.parameters?.status : (error as HttpError).code;
}
