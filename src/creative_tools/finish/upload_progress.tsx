/*
 * Shows a progress dialog while a batch of uploads runs, and logs how long that took. The waiting
 * function opens the dialog, awaits the uploads and closes the dialog in a finally block, so it
 * goes on failure too. Progress comes from the uploader's tracker, not from the promises.
 */
import { assetUploader } from "../../core/assets/asset_uploader";
import { loggingService } from "../../core/logging/logging_service";
import { appendToDOM } from "../../design/overlays/dom_overlay";
import type { EditorStore } from "../editor_store";
import { CancellableProgressDialog } from "./cancellable_progress_dialog";

const TIMER = "Upload Progress Alert";

/** Waits for uploads and shows how far they are. Cancelling breaks off all that still run. */
export async function waitForUploads(editor: EditorStore, uploads: readonly Promise<void>[]): Promise<void> {
  const close = showUploadProgress(editor);
  try {
    // Rejects on the first upload that fails, so the dialog can close while others are still
    // running.
    await Promise.all(uploads);
  } finally {
    close(false);
  }
}

function showUploadProgress({ closing, flags }: EditorStore): (isCancelled: boolean) => void {
  const readTasks = assetUploader.getProgressTrackerForCurrentUploads();
  const readProgress = () => {
    const { loaded, total } = readTasks();
    // With 30 of 120 loaded this gives 0.25. A total of 0 gives 0 instead of NaN.
    return total ? Math.min(loaded / total, 1) : 0;
  };
  const { fileCount } = readTasks();
  // Everything is up already, and a dialog would only flash.
  if (!fileCount) return () => {};

  const initialProgress = readProgress();
  loggingService.time(TIMER);
  let isOpen = true;
  const close = (cancelledEarly: boolean) => {
    // The end of the wait, the cancel button and the closing editor can each get here. The first
    // call wins, and its cancelledEarly is the one logged.
    if (!isOpen) return;
    isOpen = false;
    loggingService.timeEnd(TIMER, {
      initialProgress,
      uploadItemCount: fileCount,
      finalProgress: readProgress(),
      cancelledEarly,
    });
    remove();
  };
  const cancel = () => {
    assetUploader.cancelRemainingUploads();
    close(true);
  };
  const remove = appendToDOM(
    <CancellableProgressDialog
      title="Uploading..."
      readProgress={readProgress}
      showCancelAfterMs={flags.number("cancellable-progress-dialog-show-cancel-after-duration", 0)}
      onCancel={flags.isOn("cancellable-progress-dialog-cancel-visible") ? cancel : undefined}
    />,
  );
  closing.addEventListener("abort", () => close(true));
  return close;
}
