import { writeSearch } from "../../console/router/search";
import { accountStore } from "../../core/account/account_store";
import { getAccounts } from "../../core/account/stored_accounts";
import { NativeBridge } from "../../core/host/native_bridge";
import { loggingService } from "../../core/logging/logging_service";
import type { StoredAccount } from "../../core/records/account";
import { queryPreservingHistory } from "../../core/routing/history";
import { appendToDOMUntilPromise } from "../../design/overlays/dom_overlay";
import { AccountRedirectScreen } from "../../accounts";
import { openOtherAccount } from "../../core/account/open_account";
import {
  isForSignedOut,
  NATIVE_ENTRY_ROUTE,
  readPushNotification,
  readUniversalLink,
  type NativeEntry,
  type NativeEntryTarget,
} from "./native_entry_target";

/** Long enough to read for whom the screen changes. */
const SWITCHING_SCREEN_MS = 1500;

let isRouting = false;

/** Opens what a notification or a link of the phone app leads to, as the person for whom it is. */
export async function routeNativeEntry(entry: NativeEntry): Promise<void> {
  if (isRouting) return;
  const target = findTarget(entry);
  if (!target) {
    if (window.location.pathname.endsWith(`/${NATIVE_ENTRY_ROUTE}`)) queryPreservingHistory.push("/");
    return;
  }
  isRouting = true;
  try {
    open(target.recipientId ? await becomeRecipient(target) : target);
  } finally {
    accountStore.setIsAccountSwitchInProgress(false);
    isRouting = false;
  }
}

function findTarget({ pushNotification, universalLink }: NativeEntry): NativeEntryTarget | undefined {
  const isSignedIn = accountStore.isLoggedIn();
  if (pushNotification && isSignedIn) return readPushNotification(pushNotification);
  const mayOpen = universalLink && (isSignedIn || isForSignedOut(universalLink));
  return mayOpen ? readUniversalLink(universalLink) : undefined;
}

/** Gives what to open now: a failed switch leaves the target to whoever is signed in. */
async function becomeRecipient(target: NativeEntryTarget): Promise<NativeEntryTarget> {
  const { recipientId, recipientRole } = target;
  const isRecipient = accountStore.authUser?.person_id === recipientId;
  if (isRecipient && (!recipientRole || recipientRole === accountStore.currentRole)) return target;
  try {
    const account = await findRecipientAccount(target);
    if (!account) throw new Error("Account not found");
    // Trying to become somebody who has to sign in would sign the current person out.
    if (!account.authToken) return signInRoute(account, target);

    // The page must not start again between the switch and the target.
    accountStore.setIsAccountSwitchInProgress(true);
    const role = (account.authClassId && account.currentRole) || recipientRole;
    const switched = openOtherAccount({
      personId: account.authPersonId,
      classId: account.authClassId,
      role,
    });
    NativeBridge.notifyFinishedLoadingScreen();
    appendToDOMUntilPromise(
      <AccountRedirectScreen
        modalOpen
        profilePhotoUrl={account.profilePhotoUrl}
        displayName={account.displayName}
        role={role}
      />,
      switched,
      SWITCHING_SCREEN_MS,
    );
    await switched;
  } catch (error) {
    loggingService.error("Unable to change account/role from push", {
      error_message: error,
      person_id: recipientId,
      role: recipientRole,
    });
  }
  return target;
}

/** The same person may have signed in alone and through classes. What needs no new sign-in comes first. */
async function findRecipientAccount({
  recipientId,
  classId,
}: NativeEntryTarget): Promise<StoredAccount | undefined> {
  const accounts = (await getAccounts())
    .filter(({ authPersonId }) => authPersonId === recipientId)
    .toSorted((first, second) => (second.lastActive ?? 0) - (first.lastActive ?? 0));
  const usable = accounts.filter(({ authToken }) => authToken);
  const candidates = usable.length ? usable : accounts;
  return (
    candidates.find(({ authClassId }) => !authClassId) ??
    candidates.find(({ authClassId }) => authClassId === classId) ??
    candidates[0]
  );
}

function signInRoute({ email, currentRole }: StoredAccount, target: NativeEntryTarget): NativeEntryTarget {
  const role = currentRole ?? target.recipientRole;
  const path = role === "student" ? "/student/login" : "/login";
  const search = { email, role, addAccount: true, reLogin: true };
  if (!target.isShellRoute)
    return { route: `${path}/${encodeURIComponent(target.route)}${writeSearch(search)}` };
  return { route: path + writeSearch({ ...search, brevolinref: window.location.origin + target.route }) };
}

function open({ route, isShellRoute }: NativeEntryTarget): void {
  if (isShellRoute) queryPreservingHistory.push(route);
  // The console hears of a new hash only from the browser.
  else if (queryPreservingHistory.location.pathname === "/") window.location.hash = route;
  else queryPreservingHistory.push({ pathname: "/", hash: route });
}
