/*
 * Connects the list of accounts to the address and the navigation. At the start it looks up why
 * somebody was signed out and sets that as a notice, while the list is drawn without waiting for
 * it. Switching and adding both carry `continueUrl` along, so that one still arrives at the page
 * first asked for.
 */
import { signOut } from "../../console/account/sign_out";
import { switchAccount } from "../../console/account/switch_account";
import type { OnSwitchAccount } from "../../console/navigation/account_entries";
import { navService } from "../../console/navigation/nav_service";
import { defineScreen, ScreenController } from "../../console/screen";
import { setSiteError } from "../../console/alerts/page_notices";
import { getOwnLogoutReason } from "../../console/start/logout_reasons";
import { logoTitle } from "../shared/logo_title";
import { AccountSwitcherManager } from "./account_switcher_manager";

/** Where one goes on with another account of this device, also when the last one may not open a page. */
class SwitchAccountController extends ScreenController {
  override start(): void {
    void this.#tellReason();
  }

  async #tellReason(): Promise<void> {
    const { force_login, logout_reason } = this.route.params;
    // A `logout_reason` counts only together with one of these two values. Without them
    // `getOwnLogoutReason` is still asked, but gets undefined.
    const hasReason = force_login === "signin" || force_login === "signup";
    const reason = await getOwnLogoutReason(hasReason ? logout_reason : undefined);
    // The screen may be gone when the answer arrives, and must not touch the notice of the next
    // one. If there is no reason, `null` takes the place of the notice set before.
    if (!this.signal.aborted) setSiteError(reason ?? null);
  }

  onSwitchAccount: OnSwitchAccount = (account, role) => {
    // The switch clears the address.
    const { continueUrl, brevolinref } = this.route.params;
    // Uses the copies taken above, because the route may no longer hold these values when `onDone`
    // is called.
    const goOn = () => navService.goToContinueUrlOrAccountHome(continueUrl, brevolinref);
    void switchAccount(account, role, {
      onDone: goOn,
      continuePath: continueUrl,
      returnReference: brevolinref,
    });
  };

  onAddAccount = (): void => void navService.goToAddAccount(this.route.params.continueUrl);

  /** The others stay on show. */
  logoutCurrentAccount = (): void => {
    void signOut({ forceRemoveAccount: true, reason: "switch account" });
  };
}

export default defineScreen(
  SwitchAccountController,
  ({ controller }) => (
    <AccountSwitcherManager
      onSwitchAccount={controller.onSwitchAccount}
      onAddAccount={controller.onAddAccount}
      logoutCurrentAccount={controller.logoutCurrentAccount}
    />
  ),
  {
    frame: ({ onAddAccount }) => ({
      title: logoTitle(onAddAccount),
      hasBackButton: true,
      hidesAccount: true,
      hidesMessages: true,
      isWhite: true,
    }),
  },
);
