import type { ErrorDict } from "../../core/records/errors";
import { t } from "../../strings";
import type { OpenDialog } from "../dialogs/dialog_list";
import { services } from "../services";
import { serviceText } from "./service_text";

/** Those on show, by their words. */
const open = new Map<string, OpenDialog>();

const keyOf = ({ error_title, error_message }: ErrorDict) => [error_title, error_message].join("\n").trim();

/** The requests of a screen often fail alike: one alert tells it. A record without any words opens nothing. */
export function openFailureAlert(error: ErrorDict): OpenDialog | undefined {
  const key = keyOf(error);
  if (!key || open.has(key)) return open.get(key);
  const alert = services.alertService.openAlertModal(
    serviceText(error.error_title),
    serviceText(error.error_message),
  )!;
  open.set(key, alert);
  void alert.closed.then(() => open.delete(key));
  return alert;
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
export function tellFailure(): void {
  openFailureAlert(navigator.onLine ? { error_message: t("common:genericErrorTitle") } : offlineWords());
}
