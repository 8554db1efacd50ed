/*
 * Finishes a Clever sign-in once the provider has sent the browser back with a code. PortalReturn
 * loads the flags and checks the state, then calls goOn, which exchanges the code at once or, on
 * an iPhone or iPad with the flag on, first offers the phone app. The controller's
 * cleverRedirectPageType picks the page to show, and null stands for the waiting page. Choosing
 * the mobile website leads back to handleCleverAuth, which swaps the old account for the new one.
 */
import { observable, runInAction } from "mobx";
import { observer } from "mobx-react-lite";
import { changeSession } from "../../console/account/account_session";
import { signOut } from "../../console/account/sign_out";
import { accountStore } from "../../core/account/account_store";
import { navService } from "../../console/navigation/nav_service";
import { defineScreen, type OpenRoute } from "../../console/screen";
import { getLtiLaunchId, isLtiSession, setLtiLaunchId } from "../../core/account/lti_launch";
import { buildSettings } from "../../core/build_settings";
import { deviceInfo } from "../../core/environment/device_info";
import { flagStore } from "../../core/flags/flag_store";
import { loggingService } from "../../core/logging/logging_service";
import type { Role } from "../../core/records/account";
import { Button } from "../../design/core/button";
import { Link } from "../../design/core/link";
import { loginService } from "../requests/login_service";
import { signIn } from "../requests/sign_in";
import { openContinuePath, readContinuePath } from "../shared/continue_path";
import { launchOfTab } from "../shared/launch_of_tab";
import { PortalPage, PortalWaiting, StoreLinks } from "./portal_page";
import { PortalReturn } from "./portal_return";

/** The phone app takes the code over; from then on it is used up here. */
const HAND_OVER_MS = 500;

class CleverAuthController extends PortalReturn {
  /** On iPhones the app may take over. Its link leads back here when it isn't installed. */
  @observable accessor cleverRedirectPageType: "openApp" | "installApp" | null = null;
  @observable accessor codeExpired = false;
  /**
   * linkToApp already ends in a query with the code, hence the "&": a code of "a b" gives
   * "/auth/clever?code=a%20b&clickedBackupLink=true" after the app's own address. The initializer
   * may read the code because the base class has set its fields by then.
   */
  readonly mobileAppRedirect = `${this.linkToApp("/auth/clever")}&clickedBackupLink=true`;

  constructor(route: OpenRoute) {
    super(route, "clever");
  }

  /**
   * A launch id is stored before the base class begins, because exchangeCode sends the stored id
   * and then forgets the tab's launch. Without an id in the tab, the stored one is left as it is.
   */
  override start(): void {
    const { id } = launchOfTab();
    if (id) setLtiLaunchId(id);
    super.start();
  }

  protected startAgain(): void {
    window.location.assign(loginService.getCleverRedirectUri(isLtiSession()));
  }

  /**
   * Runs once the flags are loaded and the state has passed. Where the app is on offer, it ends
   * without exchanging the code, which stays unspent for the app or for "Use the mobile website
   * instead".
   */
  protected async goOn(): Promise<void> {
    const isOnIPhone = deviceInfo.isiOSBrowser || deviceInfo.isiPadPretendingToBeMac;
    if (!isOnIPhone || !flagStore.isOn("clever-ios-sso-redirect")) {
      await this.handleCleverAuth();
      return;
    }
    const path = "clever_auth_controller";
    const { clickedBackupLink } = this.route.params;
    loggingService.info("Failed to redirect mobile user to Kivora App with Clever SSO", { path });
    if (clickedBackupLink) loggingService.info("The backup link to the Kivora App failed, too", { path });
    // One action for both fields, so that the screen doesn't render between them, when it would
    // show nothing.
    runInAction(() => {
      this.isLoading = false;
      this.cleverRedirectPageType = clickedBackupLink ? "installApp" : "openApp";
    });
  }

  handleCleverAuth = async (): Promise<void> => {
    this.cleverRedirectPageType = null;
    // Read before the exchange and the sign-out, since the getter looks the address up afresh at
    // each call.
    const { continueUrl } = this;
    const reply = await this.exchangeCode({ login_role: accountStore.currentRole });
    // exchangeCode has already given the reason for a refusal. After an abort, nobody must be
    // signed in or out any more.
    if (!reply || this.signal.aborted) return;
    // Both conditions count: the same person in a session that isn't a Clever one is signed out
    // and in again.
    const isSameAccount = accountStore.isCleverAccount() && reply.person.person_id === accountStore.personId;
    if (isSameAccount) {
      navService.goToAccountHome().replace();
      return;
    }
    await signOut({ reason: "clever auth started" });
    const goOn = () => {
      changeSession({ loggedInWithClever: true });
      const path = readContinuePath(continueUrl);
      if (path) openContinuePath(path, { lti_launch_id: getLtiLaunchId() ?? undefined });
      else navService.goToAccountHome().replace();
    };
    await signIn(reply, reply.user_role as Role, goOn).catch(this.refuse);
  };

  cleverCodeUsedUp = (): void => {
    const timer = setTimeout(() => (this.codeExpired = true), HAND_OVER_MS);
    // Leaving within the half second stops the timer, so it can't change a controller whose screen
    // is gone.
    this.onLeave(() => clearTimeout(timer));
  };
}

export default defineScreen(
  CleverAuthController,
  observer(function CleverAuthScreen({ controller }) {
    switch (controller.cleverRedirectPageType) {
      case "openApp":
        return controller.codeExpired ? (
          <PortalPage>
            <p>
              The login code has expired. Please close this window and restart the Clever SSO login through
              the Clever Portal or Kivora.
            </p>
          </PortalPage>
        ) : (
          <PortalPage>
            <Button
              variant="contained"
              size="large"
              href={controller.mobileAppRedirect}
              onClick={controller.cleverCodeUsedUp}
            >
              Open Kivora Learner App
            </Button>
            <p>Tap the button to sign in to the Kivora Learner app.</p>
            <h2>Button doesn't work?</h2>
            <p>
              Long press then tap
              <br />
              "Open in Kivora".
            </p>
            <h2>Don't have the app?</h2>
            <Link href={buildSettings.phoneApp.appStoreUrl} target="_blank">
              Download Kivora Learner app.
            </Link>
          </PortalPage>
        );
      case "installApp":
        return (
          <PortalPage title="Looks like you need to install the Kivora Learner app">
            <p>If you already have the app, please contact your administrator.</p>
            <StoreLinks stores={["appStore"]} />
            <Link onClick={() => void controller.handleCleverAuth()}>Use the mobile website instead</Link>
            <p>Video and Draw+Record are not supported on mobile web.</p>
          </PortalPage>
        );
      // After stop() isLoading is false, so the page stays empty behind the alert.
      default:
        return controller.isLoading && <PortalWaiting />;
    }
  }),
  { frame: { fillsWindow: true, isWhite: true } },
);
