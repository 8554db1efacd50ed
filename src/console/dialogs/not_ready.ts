import { alertService } from "../alerts/alert_service";
import { MODAL_DISMISS_REASONS } from "./dialog_list";

/** What callers may do with a dialog whose feature they don't know. */
export interface Opened<Result = unknown> {
  /** Rejects when the dialog is dismissed. */
  readonly result: Promise<Result>;
  dismiss(reason?: unknown): void;
}

/** For a dialog whose feature is still to come. Nobody decides anything in it: it ends as when the page is left. */
export function notReady(): Opened<never> {
  const alert = alertService.openAlertModal("This page isn't ready yet.")!;
  const result = alert.closed.then(() => Promise.reject<never>(MODAL_DISMISS_REASONS.page_left));
  result.catch(() => {});
  return { result, dismiss: () => alert.dismiss() };
}
