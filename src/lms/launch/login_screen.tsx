import { forgetLaunch } from "../../accounts";
import { completeSignIn } from "../../console/account/sign_in";
import { signOut } from "../../console/account/sign_out";
import { rememberSchool } from "../../core/account/open_account";
import { errorWords } from "../../console/alerts/or_tell";
import { clearLtiError, ltiErrorTexts, showLtiError, toLtiError } from "../../console/alerts/lti_error";
import { navService } from "../../console/navigation/nav_service";
import { router } from "../../console/router/console_router";
import { defineScreen, ScreenController } from "../../console/screen";
import { accountStore } from "../../core/account/account_store";
import { takeLaunchMessage } from "../../core/account/launch_message";
import { setLtiLaunchId, setLtiRole } from "../../core/account/lti_launch";
import { forgetLaunchAccounts } from "../../core/account/stored_accounts";
import { post } from "../../core/api/request";
import { deviceInfo } from "../../core/environment/device_info";
import { flagStore } from "../../core/flags/flag_store";
import type { LtiLoginResponse } from "../../core/records/lms";
import * as cookies from "../../core/storage/cookies";
import { FullScreenSpinner } from "../../design/core/full_screen_spinner";
import { ask } from "../../design/dialogs/ask";
// So that it is there when the network isn't.
import "../../console/learning_platform/error_page";

const PROBE = { name: "ltiDummyCookieKey", value: "ltiDummyCookieValue" };

type Refusal = "onMobileDevice" | "blockedCookies" | "unexpectedError";

/** The door for all who come from a learning platform: it leads to what they came for, or first to the sign-in. */
class LtiLoginController extends ScreenController {
  override start(): void {
    const refusal = findRefusal();
    if (refusal) void refuse(refusal);
    else void this.#signIn();
  }

  async #signIn(): Promise<void> {
    const message = takeLaunchMessage();
    if (!message.id_token && accountStore.isLoggedIn()) {
      // Any page could have linked here.
      navService.goToAccountHome().replace();
      return;
    }
    forgetLaunch();
    let reply: LtiLoginResponse;
    try {
      reply = await post<LtiLoginResponse>("/api/lti/login", message, { outlivesAccount: true });
    } catch (error) {
      showLtiError(toLtiError(errorWords(error)));
      return;
    }
    // On a shared device the last student must not wait in the list of accounts. Not before it is certain that somebody
    // comes from a platform: any page could have linked here.
    const { login_response } = reply;
    const personId = login_response?.person.person_id;
    const former = await forgetLaunchAccounts(personId);
    for (const token of former) endSession(token);
    const isSamePerson = personId !== undefined && personId === accountStore.personId;
    if (!isSamePerson && !(await mayTakeOver())) {
      if (login_response) endSession(login_response.user_token);
      if (!this.signal.aborted) navService.goToAccountHome().replace();
      return;
    }
    // They may be at work in another tab.
    if (!isSamePerson) await signOut({ reason: "lti_login" });
    if (login_response) this.#enter(reply, login_response);
    else this.#leadToSignIn(reply);
  }

  #enter(reply: LtiLoginResponse, signedIn: NonNullable<LtiLoginResponse["login_response"]>): void {
    setLtiLaunchId(signedIn.launch_id);
    const goOn = async () => {
      // Whoever had lost the connection has tried again.
      clearLtiError();
      rememberSchool(signedIn.person.org_id);
      // They are those of the school, for which somebody has to be signed in.
      await flagStore.refresh(signedIn.person.org_id).catch(() => {});
      const { continue_path, launch_id } = reply;
      if (!continue_path) {
        await refuse("unexpectedError");
        return;
      }
      // The way back must not repeat a launch that counts once.
      router.location.setPath(continue_path).setSearch({ lti_launch_id: launch_id }).replace();
    };
    completeSignIn(signedIn, reply.login_role!, () => void goOn()).catch(() => refuse("unexpectedError"));
  }

  /** Kivora doesn't know them yet, or no longer as what they are in the course. */
  #leadToSignIn({ launch_id, ordered_roles = [], continue_path }: LtiLoginResponse): void {
    setLtiLaunchId(launch_id);
    // Platforms know others, too, which say nothing about the account that is needed.
    const roles = ordered_roles.filter((role) => role === "teacher" || role === "student");
    const role = roles.length === 1 ? roles[0]! : null;
    setLtiRole(role);
    router.location
      .setPath(role === "student" ? "/student/login" : "/login")
      .setSearch({
        lti_launch_id: launch_id,
        ...(role === "teacher" && { role }),
        continueUrl: continue_path && encodeURIComponent(continue_path),
      })
      .replace();
  }
}

/** Somebody may be signed in here already, outside of their learning platform. */
async function mayTakeOver(): Promise<boolean> {
  if (!accountStore.isLoggedIn()) return true;
  const name = accountStore.displayName ?? accountStore.authClass?.name ?? "";
  return ask({
    title: { i18nKey: "ltiIntegration:launch.signOutTitle" },
    message: { i18nKey: "ltiIntegration:launch.signOutMessage", values: { name } },
    ok: { i18nKey: "ltiIntegration:launch.signOutCta" },
  });
}

function findRefusal(): Refusal | undefined {
  if (deviceInfo.isMobileBrowser) return "onMobileDevice";
  cookies.set(PROBE.name, PROBE.value, cookies.LTI_COOKIE_OPTIONS);
  if (cookies.get(PROBE.name) !== PROBE.value) return "blockedCookies";
  cookies.remove(PROBE.name, cookies.LTI_COOKIE_OPTIONS);
  return undefined;
}

/** The page links to help, whose addresses come with the flags. */
async function refuse(reason: Refusal): Promise<void> {
  await flagStore.refresh().catch(() => {});
  showLtiError(ltiErrorTexts(reason));
}

function endSession(token: string): void {
  const options = { headers: { authorization: `Bearer ${token}` }, outlivesAccount: true, movesNobody: true };
  post("/api/auth/logout", { reason: "lti_login" }, options).catch(() => {});
}

export default defineScreen(LtiLoginController, () => <FullScreenSpinner />, {
  frame: { fillsWindow: true },
});
