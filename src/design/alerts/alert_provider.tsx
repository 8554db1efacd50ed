/*
 * Holds the one alert on show and gives the components below it the functions to present another.
 * Each of these ends in presentAlert, which swaps the state; AlertDialog draws it and reports back
 * to dismiss. The number that goes up with each alert is the dialog's key, so React mounts a new
 * dialog instead of changing the old one.
 */
import { useMemo, useState, type ReactNode } from "react";
import { useEventTracking } from "../../core/tracking/tracking_context";
import { isLocalizationKey } from "../../strings";
import type { AlertOptions, Displayable } from "./alert";
import { AlertDialog } from "./alert_dialog";
import { apiErrorAlert } from "./api_error_alert";
import { AlertContext, type Alerts, type ConfirmationAlertOptions } from "./use_alert";

/** Each alert has a dialog of its own: the next one is read out, and takes the focus. */
let lastNumber = 0;

export function AlertProvider({ children }: { children: ReactNode }) {
  const { trackEvent } = useEventTracking();
  const [shown, setShown] = useState<{ alert: AlertOptions; number: number }>();

  // Memoized so that showing or closing an alert doesn't change the context value and render its
  // consumers again.
  const alerts = useMemo<Alerts>(() => {
    // Wraps the options in a new object each time, so even the same options presented twice count
    // as two alerts in dismiss.
    const presentAlert = (alert?: AlertOptions) => setShown(alert && { alert, number: ++lastNumber });
    return {
      presentAlert,
      presentConfirmationAlert: (options) => presentAlert(confirmationAlert(options)),
      presentOfflineErrorAlert: () =>
        presentAlert({
          title: { i18nKey: "common:offlineErrorAlertTitle" },
          message: { i18nKey: "common:offlineErrorAlertMessage" },
        }),
      presentApiError(reason, error, options) {
        // A filtered error is neither shown nor tracked.
        if (options.suggestedActionFilter?.some((action) => action === error.suggestedAction)) return;
        presentAlert(apiErrorAlert(reason, error, options));
        trackEvent("apiErrorAlert", {
          title: keyOf(error.uiTitle),
          message: keyOf(error.uiMessage),
          error: isLocalizationKey(error.uiMessage) ? error.uiMessage.values?.error : undefined,
        });
      },
    };
  }, [trackEvent]);

  const dismiss = (buttonId?: string) => {
    // A button may have presented another alert, which stays.
    setShown((current) => (current === shown ? undefined : current));
    // Runs for the alert that was closed, even if another has taken its place by now.
    shown?.alert.onClose?.(buttonId);
  };

  return (
    <AlertContext value={alerts}>
      {children}
      {shown && <AlertDialog key={shown.number} {...shown.alert} onDismiss={dismiss} />}
    </AlertContext>
  );
}

function keyOf(text: Displayable) {
  return isLocalizationKey(text) ? text.i18nKey : text;
}

function confirmationAlert({
  confirmButtonProps,
  cancelButtonProps,
  ...options
}: ConfirmationAlertOptions): AlertOptions {
  // The order of the spreads decides what callers may change: label and testId can be replaced,
  // but both ids, and the focus on cancel, come after the spread and stay fixed.
  return {
    ...options,
    actionButtons: [
      {
        label: { i18nKey: "common:cancelButtonTitle" },
        testId: ":confirmation-alert-cancel-btn",
        ...cancelButtonProps,
        id: "cancel",
        autoFocus: true,
      },
      {
        label: { i18nKey: "common:confirmButtonTitle" },
        testId: ":confirmation-alert-confirm-btn",
        color: "primary",
        ...confirmButtonProps,
        id: "confirm",
      },
    ],
  };
}
