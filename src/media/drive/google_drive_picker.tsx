/*
 * Draws a button that opens Google's picker and passes the picked files to its parent. A press
 * first checks the country, then counts the use, then opens the picker with limits on kind and
 * size. The button is busy only until Google's scripts are there, not while somebody looks for
 * files. Errors are told here and don't reach the parent.
 */
import { useState } from "react";
import { locationService } from "../../console/data/location_service";
import { TextButton } from "../../console/elements/text_button";
import { trackingService } from "../../console/tracking/tracking_service";
import { buildSettings } from "../../core/build_settings";
import { flagStore } from "../../core/flags/flag_store";
import { loggingService } from "../../core/logging/logging_service";
import { tell } from "../../design/dialogs/ask";
import { GoogleDrive } from "../../design/icons/google_drive";
import { t } from "../../strings";
import type { DrivePickedFile } from "./drive_picked_file";
import styles from "./google_drive_picker.module.css";
import { tellGoogleError } from "./google_error_alert";
import { isGoogleDriveAvailable } from "./google_picker";
import { openGoogleDrivePicker } from "./open_google_drive_picker";

interface GoogleDrivePickerProps {
  /** Files were picked, and are on their way. */
  isProcessingFn: () => void;
  /**
   * Isn't called when the window is closed without a choice. The list can be empty, when each
   * picked file was too large, and a file in it can have a null `body`.
   */
  setupUploadedFilesFn: (picked: { files: DrivePickedFile[] }) => void;
  /** Files of several kinds were picked. May answer a promise that waits for an alert. */
  invalidSetOfFileUploadsFn: () => unknown;
}

/** The button that takes files for a new post from Google Drive. */
export function GoogleDrivePicker(props: GoogleDrivePickerProps) {
  const [isLoading, setLoading] = useState(false);
  // Has to stay below `useState`: React needs the same hooks in each render.
  if (!isGoogleDriveAvailable()) return null;

  const open = async () => {
    // Comes before tracking and the busy state, so a blocked press is not counted and leaves the
    // button as it was.
    if (locationService.isCountryAGoogleBlockedCountries()) {
      alertBlockedCountry();
      return;
    }
    trackingService.trackGenericEvent("creative_tools_picker", "creative_tools_upload_google_drive");
    setLoading(true);
    try {
      // Settles only after the choice was made and the files were fetched. The size limit falls
      // back to Infinity, with which no file is too large.
      const files = await openGoogleDrivePicker({
        allowedMediaTypes: ["image", "pdf", "audio", "video"],
        maxFileBytes: flagStore.number("max-video-size-creative-tools", Infinity),
        // Ends the busy state early; the `finally` below covers what fails before the scripts are
        // there.
        loadSuccessFn: () => setLoading(false),
        isProcessingFileFn: props.isProcessingFn,
        invalidSetOfFileUploadsFn: props.invalidSetOfFileUploadsFn,
        maxFileSizeExceededFn: alertTooLarge,
      });
      if (files) props.setupUploadedFilesFn({ files });
    } catch (error) {
      // Not awaited, so that the button is free again while the alert is still open. Stays silent
      // when somebody has closed Google's window themselves.
      void tellGoogleError(error);
    } finally {
      setLoading(false);
    }
  };

  return (
    <TextButton
      id="google-picker-button"
      fullWidth
      isBusy={isLoading}
      startIcon={<GoogleDrive />}
      onClick={() => void open()}
    >
      <span className={styles.words}>Select from Google Drive</span>
    </TextButton>
  );
}

function alertBlockedCountry(): void {
  void tell({
    title: "Google Drive Unavailable",
    message: (
      <>
        Google Drive is unavailable in your location. Please contact{" "}
        <a href={buildSettings.supportRequestUrl} target="_blank" rel="noopener noreferrer">
          Kivora Support
        </a>{" "}
        if you think this is a mistake.
      </>
    ),
  });
}

/**
 * Called once for each file above the limit. The picker waits for the returned promise before it
 * goes on, so several alerts come one after another. A limit of 100,000,000 bytes is told as 100
 * MB.
 */
function alertTooLarge(limit: number, size: number, type: string): Promise<unknown> {
  loggingService.info("Video file size limit: blocked upload", {
    category: "creative_tools",
    file_size_bytes: size,
    max_video_bytes: limit,
    file_type: type,
    origin: "Upload shortcut from the create screen",
  });
  return tell({
    title: t("fileUpload:fileTooLarge.title"),
    message: t("fileUpload:fileTooLarge.message", { maxFileMB: limit / 1_000_000 }),
  });
}
