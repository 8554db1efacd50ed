/*
 * Chooses what to tell about a file that Google Drive didn't deliver, going by the status in its
 * error. A 403 and the general case are logged as well, while a 500 is only told, with a way round
 * by downloading the file first.
 */
import { HELP_CENTER_URLS } from "../../../console/constants/links";
import { accountStore } from "../../../core/account/account_store";
import { loggingService } from "../../../core/logging/logging_service";
import { tell } from "../../../design/dialogs/ask";
import type { DrivePickedFile } from "../../../media";

/** Says why a file from Google Drive came without its content. */
export function alertDriveFailure({ mimeType, err }: DrivePickedFile): void {
  // Without an error, or with one that has no status, this is undefined and the general message at
  // the end applies.
  const { status } = (err ?? {}) as { status?: number };
  // The report carries the file's type and the person's id, but not the file's name.
  const report = (message: string) =>
    loggingService.error(message, { file_type: mimeType, user_id: accountStore.personId });
  if (status === 500) {
    void tell({
      message:
        "Error adding file from Google Drive.  If this is a large file, please go to Google Drive, download the file as PDF to your computer, then choose Upload from Computer.",
    });
  } else if (status === 403) {
    report("Access Denied when Uploading a Google Drive File");
    void tell({
      title: "Kivora Cannot Access Google Drive",
      isWide: true,
      message: `Usually this occurs because your domain has restrictions against third party apps from accessing Drive. Please share this FAQ with your domain administrator to allow Kivora to access Drive: ${HELP_CENTER_URLS.helpCenter}`,
    });
  } else {
    report("Error Uploading a Google Drive File");
    void tell({ message: "Error uploading the file.  Please try again." });
  }
}
