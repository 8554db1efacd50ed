import { accountStore } from "../../core/account/account_store";
import { isLtiSession } from "../../core/account/lti_launch";
import { isLineLost, OutdatedError } from "../../core/api/api_error";
import { post } from "../../core/api/request";
import { loggingService } from "../../core/logging/logging_service";
import type { TokenValidity } from "../../core/records/account";
import { dialogStack } from "../../design/dialogs/open_dialog";
import { tellFailure } from "../../design/dialogs/tell_failure";
import { t } from "../../strings";
import { isDashboardLoaded } from "../account/dashboard";
import { ltiErrorTexts, showLtiError } from "../alerts/lti_error";
import { navService } from "../navigation/nav_service";
import { router } from "../router/console_router";

/**
 * Finds out why the service refuses what the page needs, and moves the person to where they may be. A screen often
 * sends several requests that are refused together; they are answered once.
 */
export class AccessErrors {
  #answeredVisit?: number;

  handle(): void {
    const { visit = 0 } = router.screen ?? {};
    if (visit === this.#answeredVisit) return;
    this.#answeredVisit = visit;
    if (isLtiSession() && this.#isWriting) void this.#tellOnly();
    else if (isLtiSession()) {
      loggingService.error("LTI Authorization Error", { category: "lti_error" });
      showLtiError(ltiErrorTexts("unauthorized"));
    } else if (accountStore.authToken) {
      void this.#checkToken(router.current?.params.classId ?? "");
    } else {
      navService.logoutUserWithoutAccess();
    }
  }

  async #checkToken(classId: string): Promise<void> {
    let validity: TokenValidity;
    try {
      validity = await post("/api/auth/is_token_valid", null, { movesNobody: true, onlyNow: true });
    } catch (error) {
      // A connection that is lost, or a page that begins anew, says nothing about the token.
      if (isLineLost(error)) {
        this.#answeredVisit = undefined;
      } else if (!(error instanceof OutdatedError)) {
        loggingService.info("Auth Error: Error requesting token validity", {});
        navService.logoutUserWithoutAccess();
      }
      return;
    }
    this.#answer(validity, classId);
  }

  #answer({ auth_user_id, auth_class_id }: TokenValidity, classId: string): void {
    const isPerson = accountStore.status === "AUTHED_USER";
    if (!auth_user_id && !auth_class_id) {
      loggingService.info("Auth Error: Invalid Auth Token", {});
      navService.logoutUserWithoutAccess();
      return;
    }
    if (isPerson ? !auth_user_id : !auth_class_id) {
      const mismatch = isPerson ? "Auth User has class auth token" : "Non-Auth user has auth user token";
      loggingService.info(`Auth Error: ${mismatch}`, {});
      navService.logoutUserWithoutAccess();
    }
    // Without a dashboard no home opens either, and the way there would never end.
    if (!isDashboardLoaded()) navService.logoutUserWithoutAccess();
    else if (this.#isWriting) void this.#tellOnly();
    else void navService.goToAccountHomeWithoutAccess(classId);
  }

  get #isWriting(): boolean {
    return dialogStack.hasForm || router.location.holdsWork;
  }

  /** What stands in a form isn't lost for one refusal. */
  async #tellOnly(): Promise<void> {
    await tellFailure({ error_title: t("common:notAuthorizedErrorTitle") });
    this.#answeredVisit = undefined;
  }
}
