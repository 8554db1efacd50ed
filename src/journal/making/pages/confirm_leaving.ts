/*
 * Asks in a modal whether to cancel editing, and turns its two callbacks into one promise: true to
 * leave, false to stay.
 */
import { alertService } from "../../../console/alerts/alert_service";

/** Whether somebody gives their changes up. */
export function confirmLeaving(): Promise<boolean> {
  return new Promise((resolve) => {
    alertService.openAlertModal(
      null,
      "Are you sure you want to cancel editing? Your changes won't be saved.",
      true,
      () => resolve(true),
      () => resolve(false),
    );
  });
}
