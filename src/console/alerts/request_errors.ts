import { getLtiContinueUrl, isLtiSession } from "../../core/account/lti_launch";
import { isMobileWebviewApp } from "../../core/environment/environment";
import {
  DONE_LONG_AGO,
  INVALID_SESSION_CODES,
  NEEDS_OTHER_ACCOUNT,
  type ErrorDict,
} from "../../core/records/errors";
import { type Choice, choose } from "../../design/dialogs/ask";
import { tellFailure } from "../../design/dialogs/tell_failure";
import { isSignInPath } from "../constants/routes";
import { router } from "../router/console_router";
import { endInvalidSession } from "../start/end_session";
import { showLtiError, toLtiError } from "./lti_error";

/** The next request would fail alike: one alert a screen is enough. */
const TELL_ONCE = 705;
let toldScreen: unknown;
/** The class has changed what its members may see. */
const PAGE_IS_STALE = 1031;

/**
 * Tells what went wrong in the service's own words, and does what its code asks for. Resolves when the person has
 * closed the alert, however.
 */
export async function handleRequestError(error: ErrorDict): Promise<void> {
  // The person is being moved away already.
  if (error.status_code === 403) return;
  // Within a learning platform the page of the error leads to the sign-in. It would take along what somebody has made.
  if (isLtiSession() && needsSignIn(error) && !router.location.holdsWork) {
    showLtiError(toLtiError(error));
    return;
  }
  // The phone app tells of a lost connection itself.
  if (isMobileWebviewApp() && error.status_code === -1) return;
  if (error.error_code === PAGE_IS_STALE) {
    window.location.reload();
    return;
  }
  // Whoever is on the way to the sign-in is told there.
  const isSessionOver = INVALID_SESSION_CODES.includes(error.error_code);
  if (isSessionOver && isSignInPath(router.location.path)) return;
  const isTold = error.error_code === TELL_ONCE && router.screen === toldScreen;
  const told = isTold ? undefined : tellFailure(error);
  if (told || isTold) react(error, told);
  await told;
}

function needsSignIn({ error_code }: ErrorDict): boolean {
  if (INVALID_SESSION_CODES.includes(error_code)) return true;
  return NEEDS_OTHER_ACCOUNT.includes(error_code) && getLtiContinueUrl() !== null;
}

/** The last alert with which a screen was made anew: one that is stale again at once would begin for ever. */
let renewal: unknown;

function react({ error_code }: ErrorDict, told: unknown): void {
  if (INVALID_SESSION_CODES.includes(error_code)) endInvalidSession();
  if (error_code === DONE_LONG_AGO && told !== renewal) {
    renewal = told;
    router.location.reload();
  }
  if (error_code === TELL_ONCE) toldScreen = router.screen;
}

/** For an error with `is_warning`: whoever goes on has the same request sent again, which then passes. */
export async function handleRequestWarning(error: ErrorDict): Promise<boolean> {
  const { error_title, error_message, error_alert_button: button } = error;
  const goOn: Choice = { text: button?.title, tone: button?.is_destructive ? "DANGER" : "NEUTRAL" };
  const answer = await choose(
    { title: error_title, message: error_message },
    {
      cancel: { text: { i18nKey: "common:cancelButtonTitle" }, tone: "CANCEL" },
      ...(button?.action === "continue" && { goOn }),
    },
  );
  return answer === "goOn";
}
