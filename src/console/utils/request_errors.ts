import { isLtiSession } from "../../core/account/lti_launch";
import { isMobileWebviewApp } from "../../core/environment/environment";
import { INVALID_SESSION_CODES, type ErrorDict } from "../../core/records/errors";
import type { AlertButton } from "../alerts/alert_box";
import { alertService } from "../alerts/alert_service";
import { openFailureAlert } from "../alerts/failure_alert";
import { serviceText } from "../alerts/service_text";
import { isSignInPath } from "../constants/routes";
import { SERVER_ERROR_CODES } from "../constants/server_error_codes";
import { router } from "../router/console_router";
import { appConfig, updateAppConfig } from "../start/app_config";
import { endInvalidSession } from "../start/end_session";

/** The next request would fail alike: one alert a screen is enough. */
const TELL_ONCE = 705;
const SCREEN_IS_STALE = 709;

/**
 * Tells what went wrong in the service's own words, and does what its code asks for. Resolves when the person has
 * closed the alert, however.
 */
export async function handleRequestError(error: ErrorDict): Promise<void> {
  // The person is being moved away already.
  if (error.status_code === 403) return;
  if (isLtiSession()) {
    setLtiError(error);
    return;
  }
  // The phone app tells of a lost connection itself.
  if (isMobileWebviewApp() && error.status_code === -1) return;
  if (error.error_code === SERVER_ERROR_CODES.approvedItemsVisibleToClass) {
    window.location.reload();
    return;
  }
  // Whoever is on the way to the sign-in is told there.
  const isSessionOver = INVALID_SESSION_CODES.includes(error.error_code);
  if (isSessionOver && isSignInPath(router.location.path)) return;
  const isTold = appConfig.blockErrorMessage && error.error_code === TELL_ONCE;
  const alert = isTold ? undefined : openFailureAlert(error);
  if (alert || isTold) react(error, alert);
  await alert?.closed;
}

/** The last alert with which a screen was made anew: one that is stale again at once would begin for ever. */
let renewal: unknown;

function react({ error_code }: ErrorDict, alert: unknown): void {
  if (INVALID_SESSION_CODES.includes(error_code)) endInvalidSession();
  if (error_code === SCREEN_IS_STALE && alert !== renewal) {
    renewal = alert;
    router.location.reload();
  }
  if (error_code === TELL_ONCE) updateAppConfig({ blockErrorMessage: true });
}

/** For failures that nobody needs to hear of. */
export function handleRequestErrorSilently(): void {}

/** For an error with `is_warning`: whoever continues has the same request sent again, which then passes. */
export function handleRequestWarning(error: ErrorDict, onContinue?: () => void, onCancel?: () => void): void {
  const { error_title, error_message, error_alert_button } = error;
  const buttons: AlertButton[] = [{ text: "Cancel", status: "CANCEL", id: "cancel", callback: onCancel }];
  if (error_alert_button?.action === "continue") {
    buttons.push({
      text: error_alert_button.title,
      status: error_alert_button.is_destructive ? "DANGER" : "NEUTRAL",
      id: "continue",
      callback: onContinue,
    });
  }
  alertService.openMultiOptionAdjacentModal(serviceText(error_title), serviceText(error_message), buttons);
}

/** Within a learning platform the page itself tells what went wrong. */
export function setLtiError({ error_title, error_message, error_code }: ErrorDict): void {
  updateAppConfig({ ltiError: { uiTitle: error_title, uiMessage: error_message, code: error_code } });
}
