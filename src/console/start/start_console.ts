/*
 * Brings up the console's parts in a fixed order and gathers their endings into one function.
 * beginConsole opens the lifetime, and the parts add their clean-up through onConsoleEnd, either
 * here or inside the helper that is called. The router is connected early but starts near the end,
 * when policies, error handlers and listeners are in place for the first screen. A step that
 * throws ends whatever had begun before it.
 */
import { autorun, onReactionError } from "mobx";
import { notifyFinishedLoadingTranslations } from "../../core/host/native_texts";
import { loggingService } from "../../core/logging/logging_service";
import { UTIL_SERVICE_HANDLE_REQUEST_ERROR, type ErrorDict } from "../../core/records/errors";
import { PageTitle } from "../../core/routing/document_title";
import { captureException } from "../../core/tracking/error_reporting";
import { dialogStack } from "../../design/dialogs/open_dialog";
import { closeLayersByBack } from "../../design/overlays/layers";
import { tellFailuresWith } from "../alerts/or_tell";
import { handleRequestError } from "../alerts/request_errors";
import { bringClassOnShow, followFlagsOfClass } from "../data/class_on_show";
import { features } from "../features";
import { beginConsole, onConsoleEnd } from "../lifetime";
import { browserExtensionService } from "../navigation/browser_extension_service";
import { setChatbotButtonVisible } from "../navigation/chat_button";
import { answerOtherTabs } from "../navigation/instance_connector";
import type { RouteTable } from "../router/console_route";
import { router } from "../router/console_router";
import { moveSearchIntoRoute } from "../router/page_search";
import { startWebAnalytics } from "../tracking/web_analytics";
import { clearLtiError } from "../alerts/lti_error";
import { getWindowTitle } from "../frame/window_title";
import { askForDialogs } from "../navigation/leave_question";
import { navService } from "../navigation/nav_service";
import { takeSignInsOfHost } from "./provider_sign_in";
import { setRequestPolicies } from "./request_policies";
import { FrameHooks } from "./router_hooks";

/** Starts the console, readable from top to bottom; answers the function that ends it. */
export function startConsole(routeTable: RouteTable): () => void {
  moveSearchIntoRoute();
  // Has to come before the first onConsoleEnd, which the constructor of FrameHooks calls already.
  const end = beginConsole();
  try {
    router.connect(routeTable, new FrameHooks());
    clearLtiError();
    // The flag lives in a module and outlives a console: a second start would find what
    // FrameHooks.locationChanged set during the first.
    navService.hasNavigated = false;
    reportReactions();
    showWindowTitle();
    setRequestPolicies();
    // tellFailuresWith runs now, and the function it returns is kept for the end. Other lines of
    // this shape below work the same way.
    onConsoleEnd(tellFailuresWith(handleRequestError));
    showErrorsOfOthers();
    takeSignInsOfHost();
    onConsoleEnd(answerOtherTabs());
    // Whether there is a step back to offer is read from router.location when the callback is
    // called, not at the start.
    onConsoleEnd(
      closeLayersByBack(() => (router.location.holdsWork ? () => router.location.goBack() : undefined)),
    );
    onConsoleEnd(askForDialogs());
    browserExtensionService.registerCanvasLoadedListeners();
    onConsoleEnd(followFlagsOfClass());
    onConsoleEnd(bringClassOnShow());
    features.unfinishedPosts.watchAccounts();
    // Not awaited, so the first screen doesn't wait until the visitor's country is known.
    void startWebAnalytics();
    onConsoleEnd(() => {
      dialogStack.takeAllAway();
      setChatbotButtonVisible(false);
    });
    router.start();
    onConsoleEnd(() => router.dispose());
    // Without an await, a rejection wouldn't reach the catch below, so it is logged here and the
    // console stays up.
    notifyFinishedLoadingTranslations().catch((error: unknown) => console.error(error));
  } catch (error) {
    // The clean-ups registered so far must run, or listeners of a console that never started would
    // stay on the window. The caller still gets the error.
    end();
    throw error;
  }
  return end;
}

/** Errors of computed values and reactions reach nobody otherwise. */
function reportReactions(): void {
  onConsoleEnd(
    onReactionError((error: unknown) => {
      captureException(error);
      // Anything can be thrown: a bare "x" becomes an Error with the message "x". The three fields
      // are copied by hand because JSON leaves them out of an Error.
      const { name, message, stack } = error instanceof Error ? error : new Error(String(error));
      loggingService.error(message, { name, message, stack });
    }),
  );
}

function showWindowTitle(): void {
  const title = new PageTitle();
  // Shows the title at once, and again whenever something observable that getWindowTitle has read
  // changes.
  onConsoleEnd(autorun(() => title.show(getWindowTitle())));
  onConsoleEnd(() => title.close());
}

function showErrorsOfOthers(): void {
  // Kept in a constant because removeEventListener needs the very function that was added.
  const showError = ({ detail }: Event & { detail?: ErrorDict }) => {
    if (detail) void handleRequestError(detail);
  };
  window.addEventListener(UTIL_SERVICE_HANDLE_REQUEST_ERROR, showError);
  onConsoleEnd(() => window.removeEventListener(UTIL_SERVICE_HANDLE_REQUEST_ERROR, showError));
}
