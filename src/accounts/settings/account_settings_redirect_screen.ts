import { defineScreen, ScreenController } from "../../console/screen";
import { services } from "../../console/services";

/** Links in mails lead to the settings, which stand in front of the home. */
class AccountSettingsRedirectController extends ScreenController {
  override start(): void {
    services.navService
      .goToAccountHome(this.route.params.openModal ?? "defaultAccountSettingsModal")
      .replace();
  }
}

export default defineScreen(AccountSettingsRedirectController, () => null);
