import { accountService } from "../../console/account/account_service";
import { router } from "../../console/router/console_router";
import { defineScreen, ScreenController } from "../../console/screen";
import { updateAppConfig } from "../../console/start/app_config";
import { setLtiError } from "../../console/utils/request_errors";
import { accountStore } from "../../core/account/account_store";
import { getLtiLaunchId, getLtiRole, isLtiSession } from "../../core/account/lti_launch";
import { getMostRecentAccount } from "../../core/account/stored_accounts";
import { buildSettings } from "../../core/build_settings";
import { isTestEnvironment } from "../../core/environment/environment";
import { tell } from "../../design/dialogs/ask";
import { LoginContinueModal } from "../../lms";
import { loadi18nNamespaces, t } from "../../strings";
import { startState } from "../requests/oauth_state";
import { openContinuePath, readContinuePath } from "../shared/continue_path";
import { isInFrame } from "../../core/environment/is_in_frame";
import { PortalWaiting } from "./portal_page";

/** Leaves for ClassLink, which refuses to be shown in the frame of a learning platform: there it gets a window. */
class ClasslinkAuthRedirectController extends ScreenController {
  readonly #launchId = localStorage.getItem("ltiLaunchId") ?? getLtiLaunchId();
  readonly #continueUrl = localStorage.getItem("ltiContinueUrl");
  readonly isInFrame = isInFrame();

  override start(): void {
    updateAppConfig({ whiteBackground: true, showHeader: false, showUserMenu: false });
    const address = this.#getAuthorizeUrl();
    if (!this.isInFrame) window.location.replace(address);
    else if (!window.open(address)) void this.#tellBlocked();
  }

  #getAuthorizeUrl(): string {
    const { authorizeUrl, clientId, testClientId } = buildSettings.classlink;
    const { origin, pathname, host } = window.location;
    const launch = this.#launchId && (this.isInFrame || isLtiSession());
    const search = launch ? `?lti_launch_id=${encodeURIComponent(this.#launchId!)}` : "";
    const parameters = {
      scope: "full",
      redirect_uri: `${origin}${pathname}#/auth/classlink${search}`,
      client_id: isTestEnvironment(host) ? testClientId : clientId,
      response_type: "code",
      state: startState(this.isInFrame),
    };
    const query = Object.entries(parameters).map(([name, value]) => `${name}=${encodeURIComponent(value)}`);
    return `${authorizeUrl}?${query.join("&")}`;
  }

  async #tellBlocked(): Promise<void> {
    await loadi18nNamespaces().catch(() => {});
    const message = t("googleAuth:popupBlockerEnabledByUser.message", { featureName: "ClassLink" });
    void tell({ message });
  }

  /** The sign-in happened in the other window, which shares its accounts with this one. */
  handleContinueFn = async (): Promise<void> => {
    const account = accountStore.authToken ? null : await getMostRecentAccount();
    if (account?.authToken) {
      const { authPersonId, authClassId, currentRole } = account;
      await accountStore.setActiveAccount({
        personId: authPersonId,
        classId: authClassId,
        role: currentRole,
      });
    }
    const launch = { lti_launch_id: this.#launchId ?? undefined };
    if (!accountService.isLoggedIn()) {
      const role = getLtiRole();
      router.location.setPath(role === "student" ? "/student/login" : "/login").setSearch({
        ...launch,
        role: role === "student" ? undefined : role,
        continueUrl: this.#continueUrl,
      });
      return;
    }
    const path = readContinuePath(this.#continueUrl);
    if (path) openContinuePath(path, launch);
    else {
      setLtiError({
        error_title: t("ltiIntegration:errors.unexpectedError.title"),
        error_message: t("ltiIntegration:errors.unexpectedError.message"),
      });
    }
  };
}

export default defineScreen(ClasslinkAuthRedirectController, ({ controller }) =>
  controller.isInFrame ? (
    <LoginContinueModal continueHandler={() => void controller.handleContinueFn()} />
  ) : (
    <PortalWaiting />
  ),
);
