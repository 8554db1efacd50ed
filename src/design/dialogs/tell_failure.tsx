import { observable } from "mobx";
import type { ErrorDict } from "../../core/records/errors";
import { isPageOutdated } from "../../core/utils/newer_build";
import { OneAtATime } from "../../core/utils/one_at_a_time";
import { t } from "../../strings";
import { leadingOn } from "./alert_box";
import { ask, openAlert } from "./ask";
import type { OpenDialog } from "./open_dialog";

/** Those on show, by their words. */
const open = observable.map<string, OpenDialog<string>>({}, { deep: false });

const keyOf = ({ error_title, error_message }: ErrorDict) => [error_title, error_message].join("\n").trim();

/**
 * Tells what went wrong in the service's own words; without any for what somebody has opened, and what can't be loaded
 * or drawn. The requests of a screen often fail alike: one alert tells it, and all get the same promise, which ends with
 * it. A record without words opens nothing.
 */
export function tellFailure(error?: ErrorDict): Promise<void> | undefined {
  if (!error && isPageOutdated()) return refreshing.run(offerToRefresh);
  return tellWords(error ?? unknownFailure());
}

const refreshing = new OneAtATime();

async function offerToRefresh(): Promise<void> {
  const isWanted = await ask({
    title: { i18nKey: "common:newerBuildTitle" },
    message: { i18nKey: "common:newerBuildMessage" },
    ok: { i18nKey: "common:refresh" },
  });
  if (isWanted) window.location.reload();
}

function tellWords(error: ErrorDict): Promise<void> | undefined {
  const key = keyOf(error);
  if (!key) return undefined;
  const alert = open.get(key) ?? openFailure(error);
  if (!open.has(key)) {
    open.set(key, alert);
    void alert.closed.then(() => open.delete(key));
    if (key === keyOf(offlineWords())) closeWithLine(alert);
  }
  return alert.closed;
}

/**
 * It is no longer true once the line is back. Where the device itself has no network it may tell of something that people
 * have sent, which must be read: on a line that is lost elsewhere that waits.
 */
function closeWithLine(alert: OpenDialog<string>): void {
  if (!navigator.onLine) return;
  const close = () => alert.dismiss();
  window.addEventListener("online", close);
  void alert.closed.then(() => window.removeEventListener("online", close));
}

/** The service may add a button with its own words. Either closes the alert. */
function openFailure({ error_title, error_message, error_alert_button }: ErrorDict): OpenDialog<string> {
  const words = { title: error_title, message: error_message };
  const testId = ":alert-confirm-button";
  if (!error_alert_button) {
    return openAlert<string>(words, {
      ok: { text: t("common:okButtonTitle"), tone: "NEUTRAL", testId, autoFocus: true },
    });
  }
  return openAlert<string>(
    { ...words, title: leadingOn(words.title, words.message) },
    {
      ok: { text: t("common:okButtonTitle"), tone: "CANCEL" },
      other: { text: error_alert_button.title, tone: "NEUTRAL" },
    },
    null,
  );
}

/** Whether an alert over the page says the same at this moment. */
export function isTold(words: string): boolean {
  return [...open.keys()].some((told) => told.includes(words));
}

function unknownFailure(): ErrorDict {
  return navigator.onLine ? { error_message: t("common:genericErrorTitle") } : offlineWords();
}

export function offlineWords(): ErrorDict {
  return {
    error_title: t("common:offlineErrorAlertTitle"),
    error_message: t("common:offlineErrorAlertMessage"),
  };
}

export function closeOfflineAlert(): void {
  open.get(keyOf(offlineWords()))?.dismiss();
}
