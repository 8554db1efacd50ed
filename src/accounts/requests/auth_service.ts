/*
 * Trades the code that Clever or ClassLink gave out for a signed-in account, and then leads the
 * person on. Both ways run through `exchange`, which posts the code, hands the reply to `signIn`
 * and gives it the last step to run. That step marks the session with the provider before `goOn`
 * picks the destination.
 */
import { changeSession } from "../../console/account/account_session";
import { accountStore } from "../../core/account/account_store";
import { orTell, tellError } from "../../console/alerts/or_tell";
import { navService } from "../../console/navigation/nav_service";
import { router } from "../../console/router/console_router";
import { getLtiContinueUrl, getLtiLaunchId } from "../../core/account/lti_launch";
import { post } from "../../core/api/request";
import { callbacksService } from "../../core/callbacks/callbacks_service";
import type { Role } from "../../core/records/account";
import type { SignedInPerson } from "../../core/records/sign_in";
import { signIn } from "./sign_in";

export const AuthServiceEvents = {
  /** For the sign-in page on show: brings the address to which it leads. */
  CONTINUE_URL_EVENT: "authService.continueUrl",
} as const;

/** Finishes the sign-ins that the phone app holds at Clever and ClassLink itself. Screens show a spinner as long as that takes. */
export const authService = {
  handleCleverAuthOnMobile: (code: string) =>
    exchange("/api/auth/clever", { code, login_role: accountStore.currentRole }, () =>
      changeSession({ loggedInWithClever: true }),
    ),

  handleClasslinkAuthOnMobile: (code: string) =>
    exchange("/api/auth/classlink", { code }, () => changeSession({ loggedInWithClasslink: true })),
};

async function exchange(url: string, params: object, mark: () => void): Promise<void> {
  const reply = await orTell(post<SignedInPerson>(url, { ...params, lti_launch_id: getLtiLaunchId() }));
  // Without a reply there is no account to take over, so the person stays where they are.
  if (!reply) return;
  // Runs only when `signIn` goes on: somebody who says that the launch isn't theirs is neither
  // marked nor led anywhere.
  const finish = () => {
    mark();
    goOn();
  };
  await signIn(reply, reply.user_role as Role, finish).catch(tellError);
}

function goOn(): void {
  const address = getLtiContinueUrl();
  // Fits "/login", "/login/x" and "/student/login", but not "/login-help".
  const isSigningIn = /^(\/student)?\/login(\/|$)/.test(router.location.path);
  if (address && isSigningIn) callbacksService.notify(AuthServiceEvents.CONTINUE_URL_EVENT, address);
  else navService.goToAccountHome();
}
