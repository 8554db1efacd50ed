import { navService } from "../../console/navigation/nav_service";
import { defineScreen, ScreenController } from "../../console/screen";

/** Links in mails lead to the settings, which stand in front of the home. */
class AccountSettingsRedirectController extends ScreenController {
  override start(): void {
    navService.goToAccountHome(this.route.params.openModal ?? "defaultAccountSettingsModal").replace();
  }
}

export default defineScreen(AccountSettingsRedirectController, () => null);
