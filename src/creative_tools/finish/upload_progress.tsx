import { assetUploader } from "../../core/assets/asset_uploader";
import { loggingService } from "../../core/logging/logging_service";
import { WebEvents } from "../../design/events/web_events";
import { appendToDOM } from "../../design/overlays/dom_overlay";
import type { EditorStore } from "../editor_store";
import { CancellableProgressDialog } from "./cancellable_progress_dialog";

const TIMER = "Upload Progress Alert";
const UPDATE_EVENT = "progressAlert:update";
const UPDATE_EVERY_MS = 1000;

/** Waits for uploads and shows how far they are. Cancelling breaks off all that still run. */
export async function waitForUploads(editor: EditorStore, uploads: readonly Promise<void>[]): Promise<void> {
  const close = showUploadProgress(editor);
  try {
    await Promise.all(uploads);
  } finally {
    close(false);
  }
}

function showUploadProgress({ closing, flags }: EditorStore): (isCancelled: boolean) => void {
  const readTasks = assetUploader.getProgressTrackerForCurrentUploads();
  const readProgress = () => {
    const { loaded, total } = readTasks();
    return total ? loaded / total : 0;
  };
  const { fileCount } = readTasks();
  // Everything is up already, and a dialog would only flash.
  if (!fileCount) return () => {};

  const initialProgress = readProgress();
  loggingService.time(TIMER);
  const update = setInterval(
    () => WebEvents.dispatch(UPDATE_EVENT, { progress: readProgress() }),
    UPDATE_EVERY_MS,
  );
  let isOpen = true;
  const close = (cancelledEarly: boolean) => {
    if (!isOpen) return;
    isOpen = false;
    loggingService.timeEnd(TIMER, {
      initialProgress,
      uploadItemCount: fileCount,
      finalProgress: readProgress(),
      cancelledEarly,
    });
    clearInterval(update);
    remove();
  };
  const remove = appendToDOM(
    <CancellableProgressDialog
      title="Uploading..."
      initialProgress={initialProgress}
      updateEventName={UPDATE_EVENT}
      isCancelVisible={flags.isOn("cancellable-progress-dialog-cancel-visible")}
      showCancelAfterMs={flags.number("cancellable-progress-dialog-show-cancel-after-duration", 0)}
      onCancel={() => {
        assetUploader.cancelRemainingUploads();
        close(true);
      }}
    />,
  );
  closing.addEventListener("abort", () => close(true));
  return close;
}
