/*
 * Uploads a zipped post behind a spinner that shows progress and can cancel, and turns the result
 * into an outcome. `sendPost` runs each attempt through `afterWarning` and sorts the errors;
 * `send` makes the request, repeats it once if need be, logs the timing and clears cached lists
 * after a success.
 */
import { observable } from "mobx";
import { afterWarning } from "../../console/alerts/after_warning";
import { tellError } from "../../console/alerts/or_tell";
import { leftLists } from "../../console/data/left_lists";
import { reset } from "../../console/feed_cache/feed_response_cache";
import type { ApiError } from "../../core/api/api_error";
import { watchVisit } from "../../core/api/exchange";
import { post, type RequestOptions } from "../../core/api/request";
import { AssetTags } from "../../core/assets/asset_data";
import { isIOSWebviewApp } from "../../core/environment/environment";
import { flagStore } from "../../core/flags/flag_store";
import { NativeBridge, NativeNamespace } from "../../core/host/native_bridge";
import { ITEM_POST_LOGGING_KEY } from "../../core/logging/log_keys";
import { loggingService } from "../../core/logging/logging_service";
import type { ItemRecord } from "../../core/records/item";
import { withSpinner } from "../../design/dialogs/ask";
import type { PostUpload, UploadOutcome } from "../making/post_attributes";

/**
 * Sends a packed post. Sending the same once more is safe. Somebody else may have changed the post meanwhile: then one
 * can keep both. Nothing comes back where the post hasn't arrived, or nobody would wait for that, as the person knows then.
 */
export async function sendPost(upload: PostUpload, message: string): Promise<UploadOutcome> {
  // Taken before anything is sent, because the catch has to compare with the visit in which
  // sending began.
  const isSameVisit = watchVisit();
  try {
    // The first attempt goes without `keep_both`; one where `isFirst` is false asks for it. Each
    // gets its own progress and controller, so cancelling one doesn't abort the next.
    return await afterWarning((isFirst) => {
      const progress = observable.box(0);
      const ending = new AbortController();
      const request = send(upload, !isFirst, {
        signal: ending.signal,
        // A fraction from 0 to 1: 50 of 200 bytes gives 0.25.
        onProgress: ({ loaded, total }) => progress.set(loaded / total),
      });
      return withSpinner(message, request, {
        progress: () => progress.get(),
        onCancel: () => ending.abort(),
      });
    });
  } catch (error) {
    // Only an edit can find its post deleted; the same error for a new post is handled like the
    // others below.
    const isDeleted = upload.params.type === "update_item" && (error as ApiError).isGone;
    if (isDeleted && isSameVisit()) return "deleted";
    // Returned even when the visit has changed, unlike the other outcomes, which depend on it.
    if ((error as ApiError).movesPerson) return "no access";
    if (isSameVisit()) void tellError(error);
    return undefined;
  }
}

async function send(
  { params, zipFile }: PostUpload,
  keepBoth: boolean,
  options: RequestOptions,
): Promise<ItemRecord> {
  const { is_draft: _, ...fields } = params;
  // Only undefined means that there is no prompt; a null would take the other path too.
  const isTryIt = params.prompt_id !== undefined;
  const timer = params.type === "new_item" ? "Upload create item zip" : "Upload edit item zip";
  loggingService.time(timer);
  const path = isTryIt ? "/api/item/add_zip_try_prompt" : "/api/item/add_zip";
  const sendOnce = () =>
    post<ItemRecord | { item: ItemRecord }>(path, null, {
      query: keepBoth ? { ...fields, keep_both: true } : fields,
      body: zipFile,
      headers: { "content-type": "application/zip" },
      outlivesAccount: true,
      ...options,
    });
  // It has arrived, but the answer is forgotten: to send the same once more only brings that.
  const orAgain = (error: ApiError) => (error.isDone ? sendOnce() : Promise.reject(error));
  // The first catch repeats the request at most once. The second sees both a first error that was
  // passed on and a failed repeat, logs it under both timers and throws it on to `sendPost`.
  const reply = await sendOnce()
    .catch(orAgain)
    .catch((error: unknown) => {
      loggingService.timeError(timer, { error });
      const status = "add_zip error";
      loggingService.timeError(ITEM_POST_LOGGING_KEY, { status, error, tags: getUploadTags() });
      throw error;
    });
  loggingService.timeEnd(timer, { size: zipFile.size });
  loggingService.timeEnd(ITEM_POST_LOGGING_KEY, { status: "Success", tags: getUploadTags() });
  // Reached only after a success, so a failed upload leaves the cached feeds and lists alone.
  reset();
  leftLists.forget();
  // The answer is either the record itself or an object that wraps it.
  return "item" in reply ? reply.item : reply;
}

function getUploadTags(): string {
  // Tags that don't apply are false and get filtered out, so the result has no stray commas.
  const hostUploads = NativeBridge.canSendMessage({ namespace: NativeNamespace.File, action: "upload" });
  const keepsFiles = isIOSWebviewApp() && flagStore.isOn("asset-upload-improvements");
  return [hostUploads && AssetTags.NativeDeviceUpload, keepsFiles && AssetTags.NoAssetDownloads]
    .filter(Boolean)
    .join(",");
}
