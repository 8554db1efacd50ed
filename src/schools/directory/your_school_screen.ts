/*
 * Opens the school dialog over a screen that draws nothing itself, and moves on to the account
 * home once it has closed, unless isTakenAway is set on it.
 */
import { accountSession } from "../../console/account/account_session";
import { navService } from "../../console/navigation/nav_service";
import { defineScreen, ScreenController } from "../../console/screen";
import { openSchoolSelectionModal } from "./dialogs";

/** Mails lead here. */
class YourSchoolController extends ScreenController {
  override start(): void {
    const choice = openSchoolSelectionModal(undefined, accountSession.currentSchool);
    void choice.closed.then(() => {
      if (!choice.isTakenAway) navService.goToAccountHome().replace();
    });
  }
}

export default defineScreen(YourSchoolController, () => null);
