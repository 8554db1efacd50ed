import { ScreenController } from "../../console/screen";
import { services } from "../../console/services";
import { updateAppConfig } from "../../console/start/app_config";
import { logoTitle } from "./logo_title";

/** A page for somebody who can't sign in yet. Whoever was signed in on the device no longer is. */
export abstract class SignedOutPage extends ScreenController {
  protected hasLeft = false;

  override start(): void {
    this.onLeave(() => (this.hasLeft = true));
    updateAppConfig({
      whiteBackground: true,
      showUserMenu: false,
      showBackButton: true,
      showPageTitle: true,
      pageTitle: logoTitle(() => services.navService.goToPath("/login", true)),
    });
  }

  protected async signOut(reason: string): Promise<void> {
    const { accountService } = services;
    if (accountService.isLoggedIn()) await accountService.logout({ reason });
  }
}
