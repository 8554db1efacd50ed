import { convertDriveFiles, openGoogleDrivePicker, showGoogleErrorAlert } from "../../media";
import { alertFileTooLarge, maxFileBytes } from "../assets/file_size_limit";
import { placeAssets } from "../assets/place_assets";
import { alertUnsupportedFile } from "../assets/unsupported_file_alert";
import type { EditorStore } from "../editor_store";

/** Lets somebody choose pictures in Google's window, and puts them on the page. */
export async function pickFromDrive(editor: EditorStore): Promise<void> {
  const { canvas } = editor;
  let endLoading = canvas.beginLoadingFiles();
  try {
    await openGoogleDrivePicker({
      allowedMediaTypes: ["image"],
      maxFileBytes: maxFileBytes(editor),
      // Google's window may stay open behind this one for ever. The post must not wait for it.
      loadSuccessFn: () => endLoading(),
      isProcessingFileFn: () => (endLoading = canvas.beginLoadingFiles()),
      filesSelectedFn: (files) => void placeAssets(editor, convertDriveFiles(files)).finally(endLoading),
      invalidSetOfFileUploadsFn: alertUnsupportedFile,
      maxFileSizeExceededFn: () => alertFileTooLarge(editor),
    });
  } catch (error) {
    endLoading();
    await showGoogleErrorAlert(error);
  }
}
