import { accountStore } from "../../core/account/account_store";
import { closeAccount } from "../../core/account/open_account";
import { post } from "../../core/api/request";
import { callbacksService } from "../../core/callbacks/callbacks_service";
import { NativeBridge, NativeNamespace } from "../../core/host/native_bridge";
import { unregisterPushToken } from "../../core/host/push_tokens";
import { clearBrowserCookies } from "../../core/storage/cookies";
import { clearWithUser } from "../../core/store/user_data";
import { dialogStack } from "../../design/dialogs/open_dialog";
import { setCreationLimits } from "../constants/creation_limits";
import { isSignInPath } from "../constants/routes";
import { badgeCountsService } from "../navigation/badge_counts_service";
import { router } from "../router/console_router";
import { hideClassPanel } from "../frame/class_panel";
import { nameWindow } from "../frame/window_title";
import { forgetSession } from "./account_session";
import { withReturnPath } from "./return_path";

/** Sent to `callbacksService` when somebody has signed out: not when another account takes their place. */
export const SIGNED_OUT = "accountService.loggedOut";

/** Resolves when the device has forgotten the sign-in. Wait for it before the next one. */
export async function signOut({
  forceRemoveAccount,
  reason,
}: { forceRemoveAccount?: boolean; reason?: string } = {}): Promise<void> {
  const { personId } = accountStore;
  endSession(reason);
  await closeAccount({ forceRemoveAccount });
  callbacksService.notify(SIGNED_OUT);
  const message = { namespace: NativeNamespace.Auth, action: "doSignOut", parameters: { personId } };
  if (!NativeBridge.canSendMessage(message)) return;
  NativeBridge.sendMessage<{ tokenType: "fcm" | "apns"; token: string } | null>(message)
    .then((reply) => reply && unregisterPushToken(reply.tokenType, reply.token, personId))
    .catch((error: unknown) => console.error(error));
}

/** With the token of this moment, and without waiting: whoever signs out may close or reload the page at once. */
function endSession(reason?: string): void {
  const options = { keepalive: true, outlivesAccount: true, movesNobody: true, endsSession: true };
  post("/api/auth/logout", { reason }, options).catch(() => {});
  clearBrowserCookies();
  dialogStack.takeAllAway();
  hideClassPanel(false);
}

/** The sign-in page tells the message, and leads back here unless told otherwise. */
export function leadToSignIn(message: string, keepPath = false): void {
  // Signing out twice would make the sign-out the page to come back to.
  const { location } = router;
  if (isSignInPath(location.path)) return;
  location
    .setPath(keepPath ? "/logout" : withReturnPath("/logout"))
    .setSearch(accountStore.isLoggedIn() ? { force_login: "signin", logout_reason: message } : {});
}

clearWithUser({
  /** Before the next account comes in. */
  clearUserData() {
    forgetSession();
    setCreationLimits(null);
    badgeCountsService.clearBadgeCountsCache();
    nameWindow();
    localStorage.removeItem("ZORBEL_CHALLENGE");
  },
  // Not every role has counts to take their place.
  clearRoleData: () => badgeCountsService.clearBadgeCountsCache(),
});
