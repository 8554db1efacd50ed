/*
 * Receives people whom ClassLink sends back, and ends their sign-in in one of three ways. In a
 * session of a learning platform the returned code is first offered to the frame that opened this
 * tab, and this page signs in itself only if nobody waits there. On a phone's browser it stops at
 * a button that opens the app. Elsewhere it exchanges the code, signs in and goes to the account's
 * home. The controller's observable flags choose what the view shows.
 */
import { observable } from "mobx";
import { observer } from "mobx-react-lite";
import { changeSession } from "../../console/account/account_session";
import { signOut } from "../../console/account/sign_out";
import { navService } from "../../console/navigation/nav_service";
import { defineScreen, type OpenRoute } from "../../console/screen";
import { isLtiSession } from "../../core/account/lti_launch";
import { deviceInfo } from "../../core/environment/device_info";
import { loggingService } from "../../core/logging/logging_service";
import type { Role } from "../../core/records/account";
import { Button } from "../../design/core/button";
import { LtiRedirectModal } from "../../console/learning_platform/lti_redirect_modal";
import { useText } from "../../strings";
import { loginService } from "../requests/login_service";
import { signIn } from "../requests/sign_in";
import { handToFrame } from "./classlink_hand_over";
import { PortalPage, PortalWaiting } from "./portal_page";
import { PortalReturn } from "./portal_return";

/** After that the app has opened, or there is none. */
const HAND_OVER_MS = 500;

class ClasslinkAuthController extends PortalReturn {
  /**
   * The view asks finishedLogin first, then isMobileWeb; showDismissMessage matters only once
   * isMobileWeb is set, and puts instructions in place of the button.
   */
  @observable accessor isMobileWeb = false;
  @observable accessor showDismissMessage = false;
  @observable accessor finishedLogin = false;
  readonly isLtiSession = isLtiSession();
  readonly mobileAppRedirect = this.linkToApp("/class_app_redirect/auth/classlink");

  constructor(route: OpenRoute) {
    super(route, "classlink");
  }

  override start(): void {
    if (this.isLtiSession) void this.#finishInFrame();
    else super.start();
  }

  /**
   * True shows the closing dialog, and false closes the tab, since the frame has told of the
   * failure itself. Undefined means that no frame answered, and the usual sign-in runs here. The
   * three must stay apart: taking undefined for false would close the tab on somebody who still
   * has to sign in.
   */
  async #finishInFrame(): Promise<void> {
    const isSignedIn = await handToFrame(this.route.params);
    if (isSignedIn === undefined) super.start();
    else if (isSignedIn) this.finishedLogin = true;
    else this.closeCurrentTab();
  }

  /**
   * The launch goes along, encoded, so that a second attempt still belongs to the same launch.
   */
  protected startAgain(): void {
    const { lti_launch_id } = this.route.params;
    const launch = lti_launch_id ? `?lti_launch_id=${encodeURIComponent(lti_launch_id)}` : "";
    window.location.assign(loginService.getClassLinkRedirectUri() + launch);
  }

  protected async goOn(): Promise<void> {
    // Comes before the sign-out, so that an attempt that can't succeed doesn't cost anybody their
    // present session.
    if (deviceInfo.isMobileBrowser && this.isLtiSession) {
      this.stop("ClassLink SSO is not currently supported on mobile");
      return;
    }
    // Whoever was signed in has to be out before the code brings the next account, and also before
    // a phone is handed to the app.
    await signOut({ reason: "classlink auth started" });
    if (deviceInfo.isMobileBrowser) {
      const path = "classlink_auth_controller";
      loggingService.info("Mobile user reached classlink authentication page", { path });
      this.isMobileWeb = true;
      return;
    }
    const reply = await this.exchangeCode({ error: this.route.params.error });
    // No reply ends it here, and so does an aborted signal: signing in then would change the
    // account under a page already left.
    if (!reply || this.signal.aborted) return;
    // Handed to signIn instead of run here, so a sign-in that fails on the way doesn't have to be
    // undone.
    const finish = () => {
      changeSession({ loggedInWithClasslink: true });
      // The learning platform waits in another window.
      if (this.isLtiSession) this.finishedLogin = true;
      else navService.goToAccountHome().replace();
    };
    await signIn(reply, reply.user_role as Role, finish).catch(this.refuse);
  }

  onLoginToKivoraClick = (): void => {
    // The button's link opens the app at the same time. Leaving the screen clears the timer, so it
    // doesn't fire for a controller no longer shown.
    const timer = setTimeout(() => (this.showDismissMessage = true), HAND_OVER_MS);
    this.onLeave(() => clearTimeout(timer));
  };

  /** Browsers close a window only on one of its own later pages. */
  closeCurrentTab = (): void => {
    window.open("/is_ok", "_self");
    window.close();
  };
}

export default defineScreen(
  ClasslinkAuthController,
  observer(function ClasslinkAuthScreen({ controller }) {
    const t = useText("classlinkAuth");
    if (controller.finishedLogin) {
      return (
        <LtiRedirectModal
          isFullScreen
          type="complete"
          title="Sign In Successful"
          onOkPressed={controller.closeCurrentTab}
        />
      );
    }
    // Once loading has ended without a finished sign-in, this yields false, for which React draws
    // nothing.
    if (!controller.isMobileWeb) return controller.isLoading && <PortalWaiting />;
    return controller.showDismissMessage ? (
      <PortalPage title={t("classlinkAuth:reloginInstructions.title")}>
        <p>{t("classlinkAuth:reloginInstructions.iosMessage")}</p>
        <p>{t("classlinkAuth:reloginInstructions.browserMessage")}</p>
      </PortalPage>
    ) : (
      <PortalPage>
        <Button
          variant="contained"
          size="large"
          href={controller.mobileAppRedirect}
          onClick={controller.onLoginToKivoraClick}
        >
          {t("classlinkAuth:signInToKivora")}
        </Button>
      </PortalPage>
    );
  }),
  { frame: { fillsWindow: true, isWhite: true } },
);
