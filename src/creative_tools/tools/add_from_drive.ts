import { isMobileWebviewApp } from "../../core/environment/environment";
import { ImageAssets } from "../../design/pictures/image_assets";
import {
  convertDriveFiles,
  isGoogleDriveAvailable,
  openGoogleDrivePicker,
  showGoogleErrorAlert,
} from "../../media";
import type { EditorAction } from "../actions/editor_action";
import { alertFileTooLarge, maxFileBytes } from "../assets/file_size_limit";
import { placeAssets } from "../assets/place_assets";
import { alertUnsupportedFile } from "../assets/unsupported_file_alert";

export const addFromDrive: EditorAction = {
  label: "Google Drive",
  testID: ":add-gdrive",
  icon: ImageAssets.Icons.google_drive,
  instrument: "CreativeTools:AddGDrive",
  isShown: ({ featureFlags }) =>
    Boolean(featureFlags.googleDrivePickerInCreativeTools) &&
    !isMobileWebviewApp() &&
    isGoogleDriveAvailable(),
  async run(editor) {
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
  },
};
