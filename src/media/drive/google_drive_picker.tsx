import { useState } from "react";
import { alertService } from "../../console/alerts/alert_service";
import { locationService } from "../../console/data/location_service";
import { TextButton } from "../../console/elements/text_button";
import { featureFlagsService } from "../../console/flags/feature_flags_service";
import { trackingService } from "../../console/tracking/tracking_service";
import { buildSettings } from "../../core/build_settings";
import { FEATURE_FLAGS } from "../../core/flags/feature_flags";
import { googleApiClient } from "../../core/google/google_api_client";
import type { GoogleAuthError } from "../../core/google/google_auth_error";
import { loggingService } from "../../core/logging/logging_service";
import { CircularProgress } from "../../design/core/circular_progress";
import { GoogleDrive } from "../../design/icons/google_drive";
import { t } from "../../strings";
import type { DrivePickedFile } from "./drive_picked_file";
import styles from "./google_drive_picker.module.css";
import { getGoogleErrorWords } from "./google_error_alert";
import { isGoogleDriveAvailable } from "./google_picker";
import { openGoogleDrivePicker } from "./open_google_drive_picker";

export interface GoogleDrivePickerProps {
  /** Files were picked, and are on their way. */
  isProcessingFn: () => void;
  setupUploadedFilesFn: (picked: { files: DrivePickedFile[] }) => void;
  /** Files of several kinds were picked. May answer a promise that waits for an alert. */
  invalidSetOfFileUploadsFn: () => unknown;
}

/** The button that takes files for a new post from Google Drive. */
export function GoogleDrivePicker(props: GoogleDrivePickerProps) {
  const [isLoading, setLoading] = useState(false);
  if (!isGoogleDriveAvailable()) return null;

  const open = async () => {
    if (locationService.isCountryAGoogleBlockedCountries()) {
      alertBlockedCountry();
      return;
    }
    trackingService.trackGenericEvent("creative_tools_picker", "creative_tools_upload_google_drive");
    setLoading(true);
    try {
      await openGoogleDrivePicker({
        allowedMediaTypes: ["image", "pdf", "audio", "video"],
        maxFileBytes:
          Number(featureFlagsService.variation(FEATURE_FLAGS.MAX_VIDEO_SIZE_CREATIVE_TOOLS)) || Infinity,
        loadSuccessFn: () => setLoading(false),
        isProcessingFileFn: props.isProcessingFn,
        filesSelectedFn: (files) => props.setupUploadedFilesFn({ files }),
        invalidSetOfFileUploadsFn: props.invalidSetOfFileUploadsFn,
        maxFileSizeExceededFn: alertTooLarge,
      });
    } catch (error) {
      setLoading(false);
      alertGoogleError(error);
    }
  };

  return (
    <TextButton
      id="google-picker-button"
      fullWidth
      disabled={isLoading}
      startIcon={isLoading ? <CircularProgress size={24} color="inherit" /> : <GoogleDrive />}
      onClick={() => void open()}
    >
      <span className={styles.words}>Select from Google Drive</span>
    </TextButton>
  );
}

function alertBlockedCountry(): void {
  alertService.openAlertModal(
    "Google Drive Unavailable",
    <>
      Google Drive is unavailable in your location. Please contact{" "}
      <a href={buildSettings.supportRequestUrl} target="_blank" rel="noopener noreferrer">
        Kivora Support
      </a>{" "}
      if you think this is a mistake.
    </>,
  );
}

function alertTooLarge(limit: number, size: number, type: string): Promise<void> {
  loggingService.info("Video file size limit: blocked upload", {
    category: "creative_tools",
    file_size_bytes: size,
    max_video_bytes: limit,
    file_type: type,
    origin: "Upload shortcut from the create screen",
  });
  return new Promise((resolve) => {
    alertService.openAlertModal(
      t("fileUpload:fileTooLarge.title"),
      t("fileUpload:fileTooLarge.message", { maxFileMB: limit / 1_000_000 }),
      false,
      resolve,
    );
  });
}

function alertGoogleError(error: unknown): void {
  const words = getGoogleErrorWords(error);
  if (!words) return;
  const { title, message } = words;
  if ((error as GoogleAuthError | undefined)?.thirdPartyCookiesBlockedByUser) {
    const buttons = googleApiClient.getThirdPartyCookiesWarningButtons();
    alertService.openMultiOptionAdjacentModal(title, message, buttons);
  } else {
    alertService.openAlertModal(title, message);
  }
}
