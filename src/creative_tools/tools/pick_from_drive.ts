import { convertDriveFiles, openGoogleDrivePicker, showGoogleErrorAlert } from "../../media";
import { alertFileTooLarge, maxFileBytes } from "../assets/file_size_limit";
import { placeAssets } from "../assets/place_assets";
import { alertUnsupportedFile } from "../assets/unsupported_file_alert";
import type { CanvasStore } from "../drawing/canvas_store";

/** Lets somebody choose pictures in Google's window, and puts them on the page. */
export async function pickFromDrive(canvas: CanvasStore): Promise<void> {
  let endLoading = canvas.beginLoadingFiles();
  try {
    const files = await openGoogleDrivePicker({
      allowedMediaTypes: ["image"],
      maxFileBytes: maxFileBytes(canvas),
      // Google's window may stay open behind this one for ever. The post must not wait for it.
      loadSuccessFn: () => endLoading(),
      isProcessingFileFn: () => (endLoading = canvas.beginLoadingFiles()),
      invalidSetOfFileUploadsFn: alertUnsupportedFile,
      maxFileSizeExceededFn: () => alertFileTooLarge(canvas),
    });
    await placeAssets(canvas, convertDriveFiles(files ?? []));
  } catch (error) {
    await showGoogleErrorAlert(error);
  } finally {
    endLoading();
  }
}
