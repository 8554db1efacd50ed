import { ScreenController } from "../../console/screen";
import { services } from "../../console/services";
import { updateAppConfig } from "../../console/start/app_config";
import { logoTitle } from "./logo_title";

/** A page to which a mail leads, also those who can't sign in yet. */
export abstract class LinkedPage extends ScreenController {
  /** Stands on top and in the browser's tab. Without one, the mark of Kivora leads to the sign-in page. */
  protected readonly title?: string;
  protected hasLeft = false;

  override start(): void {
    this.onLeave(() => (this.hasLeft = true));
    updateAppConfig({
      whiteBackground: true,
      showUserMenu: false,
      showBackButton: !this.title,
      showPageTitle: true,
      pageTitle: this.title
        ? [{ text: this.title }]
        : logoTitle(() => services.navService.goToPath("/login", true)),
      windowTitle: this.title ?? "",
    });
  }

  /** Some links are for somebody else than whoever used the device last. */
  protected async signOut(reason: string): Promise<void> {
    const { accountService } = services;
    if (accountService.isLoggedIn()) await accountService.logout({ reason });
  }
}
