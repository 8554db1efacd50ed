import type { ErrorDict } from "../../core/records/errors";
import { t } from "../../strings";
import type { OpenDialog } from "../dialogs/dialog_list";
import { alertService } from "./alert_service";
import { serviceText } from "./service_text";

/** Those on show, by their words. */
const open = new Map<string, OpenDialog>();

const keyOf = ({ error_title, error_message }: ErrorDict) => [error_title, error_message].join("\n").trim();

/** The requests of a screen often fail alike: one alert tells it. A record without any words opens nothing. */
export function openFailureAlert(error: ErrorDict): OpenDialog | undefined {
  const key = keyOf(error);
  if (!key || open.has(key)) return open.get(key);
  const alert = openAlert(error);
  open.set(key, alert);
  void alert.closed.then(() => open.delete(key));
  return alert;
}

/** The service may add a button with its own words. Either closes the alert. */
function openAlert({ error_title, error_message, error_alert_button }: ErrorDict): OpenDialog {
  const title = serviceText(error_title);
  const message = serviceText(error_message);
  if (!error_alert_button) return alertService.openAlertModal(title, message)!;
  return alertService.openMultiOptionAdjacentModal(title, message, [
    { text: "OK", status: "CANCEL", id: "ok" },
    { text: error_alert_button.title, status: "NEUTRAL", id: "error-alert" },
  ]);
}

export function offlineWords(): ErrorDict {
  return {
    error_title: t("common:offlineErrorAlertTitle"),
    error_message: t("common:offlineErrorAlertMessage"),
  };
}

export function closeOfflineAlert(): void {
  open.get(keyOf(offlineWords()))?.close();
}

/** For what somebody has opened, and what can't be loaded or drawn. */
export function tellFailure(): OpenDialog | undefined {
  return openFailureAlert(
    navigator.onLine ? { error_message: t("common:genericErrorTitle") } : offlineWords(),
  );
}
