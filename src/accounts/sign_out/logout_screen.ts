import { accountSession } from "../../console/account/account_session";
import { signOut } from "../../console/account/sign_out";
import { accountStore } from "../../core/account/account_store";
import { router } from "../../console/router/console_router";
import { defineScreen, ScreenController } from "../../console/screen";

/** Ends the sign-in, if there is one, and goes on to the sign-in page with all that it is to know. */
class LogoutController extends ScreenController {
  override start(): void {
    void this.#signOut();
  }

  async #signOut(): Promise<void> {
    const { continueUrl, force_login, logout_reason, nc_email } = this.route.params;
    // The school's portal keeps its own sign-in, of which the sign-in page warns.
    const clever_signout = accountSession.loggedInWithClever && "1";
    const classlink_signout = accountSession.loggedInWithClasslink && "1";
    if (accountStore.isLoggedIn()) await signOut();
    if (this.signal.aborted) return;
    const way = continueUrl && router.canReturnTo(continueUrl) ? `/${encodeURIComponent(continueUrl)}` : "";
    router.location
      .setPath(`/login${way}`)
      .setSearch({ force_login, logout_reason, nc_email, clever_signout, classlink_signout })
      .replace();
  }
}

export default defineScreen(LogoutController, () => null);
