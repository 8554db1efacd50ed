import { observable, observableRef, runInAction } from "mobx";
import { ScreenController } from "../../console/screen";
import type { SearchParams } from "../../console/router/search";
import { services } from "../../console/services";
import { updateAppConfig } from "../../console/start/app_config";
import {
  getLtiLaunchId,
  hasLtiRole,
  isLtiSession,
  setLtiContinueUrl,
  setLtiLaunchId,
} from "../../core/account/lti_launch";
import { getAccounts } from "../../core/account/stored_accounts";
import { callbacksService } from "../../core/callbacks/callbacks_service";
import { FEATURE_FLAGS } from "../../core/flags/feature_flags";
import { NativeBridge, NativeNamespace } from "../../core/host/native_bridge";
import { isMobileWebviewApp } from "../../core/environment/environment";
import type { ErrorDict } from "../../core/records/errors";
import { MAX_ACCOUNT_SWITCHER_ACCOUNTS } from "../../core/utils/constants";
import { authService, AuthServiceEvents } from "../requests/auth_service";
import { loginService } from "../requests/login_service";
import { openContinuePath, readContinuePath, type ContinuePath } from "./continue_path";
import { showHostError } from "./host_error";
import { isInFrame } from "./is_in_frame";

/** What goes on. One at a time, so that nobody signs in twice. */
export type SignInWork = "signIn" | "signUp" | "google" | "code" | "join";

/** What the sign-in page and that of students share. */
export abstract class SignInController extends ScreenController {
  @observable accessor busyWith: SignInWork | null = null;
  @observableRef accessor cleverRequest: { readonly isLoading: boolean } | null = null;
  /** They may say that a button isn't offered, which shouldn't come and go. */
  @observable accessor hasFlags = false;
  readonly isLtiSession = isLtiSession();
  readonly isKindleFire = services.serverService.isKindleFire();
  /** An account of this device signs in again: its address is known. */
  readonly reLogin = Boolean(this.route.params.reLogin);
  protected hasLeft = false;

  override start(): void {
    updateAppConfig({ whiteBackground: true, showHeader: false, showUserMenu: false });
    services.modalService.dismissDataProtectionModal();
    this.onLeave(() => (this.hasLeft = true));
    this.onLeave(
      callbacksService.register(AuthServiceEvents.CONTINUE_URL_EVENT, (address: string) => {
        const path = readContinuePath(address);
        if (path) this.continueAt(path);
        else services.navService.goToAccountHome().replace();
      }),
    );
    this.#rememberLaunch();
    void this.#followFlags();
  }

  get isBusy(): boolean {
    return this.busyWith !== null || Boolean(this.cleverRequest?.isLoading);
  }

  /** Inside a learning platform the way back leads to its own page, unless the person still has to choose a role. */
  get hasWayBack(): boolean {
    return window.history.length > 1 && !(this.isLtiSession && hasLtiRole());
  }

  /** The mark stays while the page leaves; a refusal takes it away and is told. */
  protected async attempt(work: SignInWork, run: () => Promise<unknown>): Promise<void> {
    if (this.isBusy) return;
    runInAction(() => (this.busyWith = work));
    try {
      await run();
    } catch (error) {
      this.stopWork();
      // A fault of our own, which the logs want to hear of.
      if (error instanceof Error) throw error;
      if (!this.hasLeft) await services.utilService.handleRequestError(error as ErrorDict);
    }
  }

  stopWork(): void {
    runInAction(() => (this.busyWith = null));
  }

  goToClassLink = (): void => window.location.assign(loginService.getClassLinkRedirectUri());

  goToClever = async (): Promise<void> => {
    if (!isMobileWebviewApp()) {
      window.location.assign(loginService.getCleverRedirectUri(isInFrame()));
      return;
    }
    const parameters = { service: "clever" };
    const message = { namespace: NativeNamespace.Auth, action: "doSingleSignOn", parameters };
    if (!NativeBridge.canSendMessage(message)) return;
    try {
      const { idToken } = await NativeBridge.sendMessage<{ idToken: string }>(message);
      runInAction(() => (this.cleverRequest = authService.handleCleverAuthOnMobile(idToken)));
    } catch (error) {
      showHostError(error);
    }
  };

  protected continueAt(path: ContinuePath): void {
    openContinuePath(path, this.launchParams);
  }

  /** Goes with all requests and addresses inside a learning platform. */
  get launchParams(): { lti_launch_id?: string } {
    return { lti_launch_id: getLtiLaunchId() ?? undefined };
  }

  /** The pages of Clever and ClassLink, to which the person may go now, find it in the browser's storage. */
  #rememberLaunch(): void {
    const { continueUrl = null } = this.route.params;
    const launchId = getLtiLaunchId();
    setLtiLaunchId(launchId);
    setLtiContinueUrl(continueUrl);
    if (!launchId) return;
    localStorage.setItem("ltiLaunchId", launchId);
    if (continueUrl) localStorage.setItem("ltiContinueUrl", continueUrl);
  }

  async #followFlags(): Promise<void> {
    const [accounts] = await Promise.all([
      getAccounts(),
      services.featureFlagsService.refresh().catch(() => {}),
    ]);
    if (this.hasLeft) return;
    runInAction(() => (this.hasFlags = true));
    const isFull = accounts.length >= MAX_ACCOUNT_SWITCHER_ACCOUNTS;
    if (isFull && !this.reLogin && this.isOn(FEATURE_FLAGS.ENABLE_ACCOUNT_SWITCHING)) {
      services.navService.goToPath("/switch_account").replace();
    } else {
      this.flagsCame();
    }
  }

  protected flagsCame(): void {}

  /** False before the flags have come. */
  isOn(flag: string): boolean {
    return Boolean(services.featureFlagsService.variation(flag));
  }

  /** The page begins anew with another search part. */
  protected restart(search: SearchParams | Record<string, string | undefined>): void {
    services.router.location.setSearch(search);
  }
}
