import { when } from "mobx";
import { getOutstandingAssetUploads } from "../../canvas";
import { AssetTags } from "../../core/assets/asset_data";
import { assetUploader, type FailedUploadTask } from "../../core/assets/asset_uploader";
import { isIOSWebviewApp } from "../../core/environment/environment";
import { NativeBridge, NativeNamespace } from "../../core/host/native_bridge";
import { ITEM_POST_LOGGING_KEY } from "../../core/logging/log_keys";
import { loggingService } from "../../core/logging/logging_service";
import { ask, tell } from "../../design/dialogs/ask";
import type { EditorStore } from "../editor_store";
import { completePictures } from "../pages/upload_data";
import { waitForUploads } from "./upload_progress";

const STILL_UPLOADING = {
  title: "We're uploading your post, this can take a few minutes.",
  message:
    "If you keep seeing this message, check your internet connection to make sure you're still online.",
  isOverWork: true,
};
const UPLOAD_FAILED = "Upload Failed - Check Your Internet Connection";

/** Children press twice, and mean it once. */
const FAST_PRESSES_MS = 500;

/** Failures that somebody has read about. */
const told = new WeakSet<object>();

/** Why a post isn't finished. Whoever pressed the button has been told. */
class NotReady extends Error {}

/**
 * Hands the post to the host once all that is on its pages has reached the storage. Until then it stays open as it is,
 * and another press tries again. A second press while the first still waits does nothing.
 */
export function finishPost(editor: EditorStore, handOver: "onDone" | "onSaveDraft"): Promise<void> {
  return editor.finishing.run(async () => {
    const fastPresses = new Promise((resolve) => setTimeout(resolve, FAST_PRESSES_MS));
    try {
      // A copy may still be on its way to the page.
      await when(() => !editor.canvas.isDeserializing);
      editor.pages.flush();
      editor.canvas.scene?.selection.exitAudioPlayback();
      if (!(await isReadyForUpload(editor)) || !(await validateUploadReady(editor))) return;
      await completePictures(editor);
      // The host may have taken the editor away meanwhile.
      if (!editor.closing.aborted) await editor.host[handOver]?.();
    } catch (reason) {
      loggingService.error("Validating asset uploads did not complete", { reason });
      if (!(reason instanceof NotReady))
        void tell({ title: { i18nKey: "common:genericErrorTitle" }, isOverWork: true });
    } finally {
      await fastPresses;
    }
  });
}

async function isReadyForUpload({ canvas, drawAndRecord, isOnline }: EditorStore): Promise<boolean> {
  if (canvas.isLoadingMedia || drawAndRecord.isPlacing) {
    await tell(STILL_UPLOADING);
    return false;
  }
  if (isOnline) return true;
  loggingService.info(
    "[NetworkStatusMonitor][drawing_tool_screen._isReadyForUpload()]: Tried to upload item but device is in OFFLINE state!",
    {},
  );
  await tell({
    title: "No Internet Connection",
    message:
      "Please make sure you are connected to the internet to use Kivora. If you have internet, make sure your firewall is not blocking Kivora.",
    isOverWork: true,
  });
  return false;
}

/** False when the host has stopped it and said why. */
async function validateUploadReady(editor: EditorStore): Promise<boolean> {
  loggingService.time(ITEM_POST_LOGGING_KEY);
  if ((await editor.host.validateItem?.()) === false) return false;

  const assets = getAssetsAttachedToCanvas(editor);
  // What was taken off the pages holds nothing up: without addresses the uploader would tell of all files.
  if (!assets.length) return true;
  const deferred = assetUploader.getDeferredUploads(assets);
  if (deferred.length)
    await waitForUploads(
      editor,
      deferred.map((asset) => assetUploader.upload(asset)),
    );
  await retryUnsuccessfulUploads(editor, assets);

  const failures = assetUploader.getFailedUploadTasks(assets);
  if (failures.length) {
    alertFailedUpload(editor, failures);
    throw new NotReady(
      "There are prexisting failed uploads.  Requires user acknowledgement before reattempting.",
    );
  }
  const uploads = assetUploader.getActiveUploads(assets);
  if (uploads.some((upload) => !upload)) {
    await tell(STILL_UPLOADING);
    throw new NotReady("Waiting for S3 asset uploads to start.");
  }
  await waitForUploads(editor, uploads as Promise<void>[]);
  if (assetUploader.getUnsuccessfulUploadTasks(assets).length) {
    const lateFailures = assetUploader.getFailedUploadTasks(assets);
    if (lateFailures.length) alertFailedUpload(editor, lateFailures);
    throw new NotReady("One or more assets failed to upload or were cancelled");
  }
  return true;
}

/** The files on the pages that are known only here. */
function getAssetsAttachedToCanvas({ pages }: EditorStore): string[] {
  return (pages.drawingState?.toPages() ?? []).flatMap(({ fabricData, captionData }) =>
    getOutstandingAssetUploads(fabricData, captionData),
  );
}

/** What somebody cancelled goes up again without a question, and what they press the button again for. */
async function retryUnsuccessfulUploads(editor: EditorStore, assets: string[]): Promise<void> {
  const unsuccessful = assetUploader.getUnsuccessfulUploadTasks(assets);
  if (!unsuccessful.length) return;
  const isWanted =
    unsuccessful.every((task) => task.wasCancelled || told.has(task)) ||
    (await ask({
      title: UPLOAD_FAILED,
      message: "Please make sure you're connected to the internet and then try to upload this post again.",
      ok: "Retry",
      isOverWork: true,
    }));
  if (isWanted) await waitForUploads(editor, assetUploader.retryUnsuccessfulUploads());
}

function alertFailedUpload({ flags }: EditorStore, failures: FailedUploadTask[]): void {
  for (const task of failures) told.add(task);
  const hostUploads = NativeBridge.canSendMessage({ namespace: NativeNamespace.File, action: "upload" });
  const tags = [
    hostUploads && AssetTags.NativeDeviceUpload,
    isIOSWebviewApp() && flags.isOn("asset-upload-improvements") && AssetTags.NoAssetDownloads,
  ];
  loggingService.timeError(ITEM_POST_LOGGING_KEY, {
    status: "Failed asset upload",
    tags: tags.filter(Boolean).join(","),
  });
  void tell({
    title: UPLOAD_FAILED,
    message:
      "One of your photos or videos failed to upload. Please make sure you're connected to the internet and then try again.",
    isOverWork: true,
  });
}
