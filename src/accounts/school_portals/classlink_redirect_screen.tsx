/*
 * Sends people to ClassLink with a state and a return address. Outside a frame the page itself
 * leaves. Inside one it stays, puts a function on its window and opens ClassLink in another; the
 * returning tab passes the code to that function, which checks the state, exchanges the code and
 * signs in here. The person then presses the dialog's button, which connects the launch where
 * needed and opens the page they wanted.
 */
import { changeSession } from "../../console/account/account_session";
import { accountStore } from "../../core/account/account_store";
import { orTell, tellError } from "../../console/alerts/or_tell";
import { ltiErrorTexts, showLtiError } from "../../console/alerts/lti_error";
import { router } from "../../console/router/console_router";
import { defineScreen, ScreenController } from "../../console/screen";
import { getLtiLaunchId, getLtiRole, isLtiSession } from "../../core/account/lti_launch";
import { post } from "../../core/api/request";
import { buildSettings } from "../../core/build_settings";
import { isTestEnvironment } from "../../core/environment/environment";
import type { Role } from "../../core/records/account";
import type { SignedInPerson } from "../../core/records/sign_in";
import { tell } from "../../design/dialogs/ask";
import { LoginContinueModal } from "../../console/learning_platform/login_continue_modal";
import { loadi18nNamespaces, t } from "../../strings";
import { checkState, startState } from "../requests/oauth_state";
import { connectLaunch } from "../requests/launch_account";
import { signIn } from "../requests/sign_in";
import { openContinuePath, readContinuePath } from "../shared/continue_path";
import { launchOfTab } from "../shared/launch_of_tab";
import { isInFrame } from "../../core/environment/is_in_frame";
import type { ClasslinkReturn } from "./classlink_hand_over";
import { PortalWaiting } from "./portal_page";

/** Leaves for ClassLink, which refuses to be shown in the frame of a learning platform: there it gets a window. */
class ClasslinkAuthRedirectController extends ScreenController {
  readonly #kept = launchOfTab();
  /**
   * What the tab has kept goes before the launch of the session.
   */
  readonly #launchId = this.#kept.id ?? getLtiLaunchId();
  readonly #continueUrl = this.#kept.continueUrl;
  readonly isInFrame = isInFrame();
  #reply?: SignedInPerson;

  override start(): void {
    const address = this.#getAuthorizeUrl();
    // Replacing keeps this page out of the history, where going back to it would send people off
    // to ClassLink again.
    if (!this.isInFrame) window.location.replace(address);
    else {
      // Set before the window opens, so that the returning tab finds it. Once the screen is left
      // it is gone, and the tab signs in by itself.
      window.finishClasslinkSignIn = this.#signIn;
      this.onLeave(() => delete window.finishClasslinkSignIn);
      // The browser answers null when it has blocked the window.
      if (!window.open(address)) void this.#tellBlocked();
    }
  }

  #getAuthorizeUrl(): string {
    const { authorizeUrl, clientId, testClientId } = buildSettings.classlink;
    const { origin, pathname, host } = window.location;
    // Outside a frame a kept launch isn't passed on unless the session is one of a learning
    // platform.
    const launch = this.#launchId && (this.isInFrame || isLtiSession());
    const search = launch ? `?lti_launch_id=${encodeURIComponent(this.#launchId!)}` : "";
    const parameters = {
      scope: "full",
      redirect_uri: `${origin}${pathname}#/auth/classlink${search}`,
      client_id: isTestEnvironment(host) ? testClientId : clientId,
      response_type: "code",
      state: startState(this.isInFrame),
    };
    // The launch id is encoded a second time here, as part of redirect_uri: "a b" becomes "a%20b"
    // above and "a%2520b" now. Decoding the query once thus gives back an intact return address.
    const query = Object.entries(parameters).map(([name, value]) => `${name}=${encodeURIComponent(value)}`);
    return `${authorizeUrl}?${query.join("&")}`;
  }

  async #tellBlocked(): Promise<void> {
    // If the texts can't be loaded, the message is still shown, with whatever t answers.
    await loadi18nNamespaces().catch(() => {});
    const message = t("googleAuth:popupBlockerEnabledByUser.message", { featureName: "ClassLink" });
    void tell({ message });
  }

  /** ClassLink has returned to the other tab: its answer counts where the question was asked. */
  #signIn = async (returned: ClasslinkReturn): Promise<boolean> => {
    // The state was started in this frame, so it is checked here, before the code is sent
    // anywhere.
    if (checkState(returned) !== "passed") {
      showLtiError(ltiErrorTexts("unexpectedError"));
      return false;
    }
    const request = { code: returned.code, lti_launch_id: this.#launchId };
    const reply = await orTell(post<SignedInPerson>("/api/auth/classlink", request));
    // The failure has already been told in the frame; false has the other tab close.
    if (!reply) return false;
    this.#reply = reply;
    const finish = () => changeSession({ loggedInWithClasslink: true });
    // Errors are told here and must not escape: in the other tab handToFrame would turn a
    // rejection into undefined, and the tab would start a sign-in of its own. The answer therefore
    // comes from the account store.
    await signIn(reply, reply.user_role as Role, finish, { asksLater: true }).catch(tellError);
    return accountStore.isLoggedIn();
  };

  handleContinueFn = async (): Promise<void> => {
    const launch = { lti_launch_id: this.#launchId ?? undefined };
    // The button can be pressed before the other tab has finished. The ordinary sign-in then takes
    // over, with the launch and the wanted page in its search part; a student's role is left out
    // there, as the path already says it.
    if (!accountStore.isLoggedIn()) {
      const role = getLtiRole();
      router.location.setPath(role === "student" ? "/student/login" : "/login").setSearch({
        ...launch,
        role: role === "student" ? undefined : role,
        continueUrl: this.#continueUrl,
      });
      return;
    }
    // Without a reply nobody signed in through this frame, and there is nothing to connect. If
    // connecting doesn't succeed, the dialog stays and nothing is opened.
    if (this.#reply && !(await connectLaunch(this.#reply))) return;
    const path = readContinuePath(this.#continueUrl);
    if (path) openContinuePath(path, launch);
    else showLtiError(ltiErrorTexts("unexpectedError"));
  };
}

export default defineScreen(
  ClasslinkAuthRedirectController,
  ({ controller }) =>
    controller.isInFrame ? (
      <LoginContinueModal continueHandler={() => void controller.handleContinueFn()} />
    ) : (
      <PortalWaiting />
    ),
  { frame: { fillsWindow: true, isWhite: true } },
);
