import { accountStore } from "../../core/account/account_store";
import { ApiError } from "../../core/api/api_error";
import { isOnline } from "../../core/network/lost_line";
import { dialogStack } from "../../design/dialogs/open_dialog";
import { closeOfflineAlert, offlineWords, tellFailure } from "../../design/dialogs/tell_failure";
import { errorWords } from "../alerts/or_tell";
import { INDEXABLE_ROUTES, isSignInPath } from "../constants/routes";
import { onConsoleEnd } from "../lifetime";
import { navService } from "../navigation/nav_service";
import { closeMenu } from "../navigation/side_menu_state";
import { updateSupportChat } from "../navigation/support_chat";
import type { Move } from "../router/console_location";
import { type CurrentRoute, type RouterHooks, router } from "../router/console_router";
import { trackingService } from "../tracking/tracking_service";
import { clearLtiError } from "../alerts/lti_error";
import { clearPageNotices } from "../alerts/page_notices";
import { nameWindow } from "../frame/window_title";

/** What the console does around each move. */
export class FrameHooks implements RouterHooks {
  #tryAgain?: () => void;
  /** Closing its alert has already tried the current move once more. */
  #hasTriedAgain = false;

  constructor() {
    window.addEventListener("online", this.#goOn);
    onConsoleEnd(() => window.removeEventListener("online", this.#goOn));
  }

  locationChanged({ isByBrowser, isReplace }: Move): void {
    this.#hasTriedAgain = false;
    if (isByBrowser) {
      dialogStack.leave();
      // The way back leads past an error that fills the page.
      clearLtiError();
    }
    clearPageNotices();
    closeMenu();
    if (accountStore.isLoggedIn() && router.screen && !isReplace) navService.hasNavigated = true;
  }

  routeSucceeded({ pattern }: CurrentRoute): void {
    document
      .getElementById("kv-meta-robots")
      ?.setAttribute("content", INDEXABLE_ROUTES.includes(pattern) ? "all" : "noindex");
    nameWindow();
  }

  arrived(): void {
    trackingService.trackRouteChange();
    updateSupportChat();
  }

  /** A guard that refuses has moved the person on itself. What the service didn't answer has words, and a next try. */
  routeFailed(error: unknown, tryAgain: () => void): void {
    const failure = error instanceof ApiError ? errorWords(error) : {};
    if (isOnline() && !failure.error_message) return;
    this.#tryAgain = tryAgain;
    const told = tellFailure(failure.error_message ? failure : offlineWords());
    // The network is there, only our service didn't answer: an empty page would help nobody, nor a finished sign-in.
    const { current } = router;
    const isStuck = !current || isSignInPath(current.pattern);
    void told!.then(() => {
      // When the connection came back, the next try is under way already.
      if (!this.#tryAgain || !isOnline() || !isStuck) return;
      // The start page opens without the service: from there one can try again, or sign out.
      if (this.#hasTriedAgain) navService.goToPath("/", true);
      else this.#goOn();
      this.#hasTriedAgain = true;
    });
  }

  #goOn = (): void => {
    // What it says of something that somebody has sent must be read.
    if (!this.#tryAgain) return;
    closeOfflineAlert();
    this.#tryAgain();
    this.#tryAgain = undefined;
  };
}
