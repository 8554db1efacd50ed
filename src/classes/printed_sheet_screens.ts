import { navService } from "../console/navigation/nav_service";
import { router } from "../console/router/console_router";
import { defineScreen, ScreenController } from "../console/screen";
import { accountStore } from "../core/account/account_store";
import { addressOfSheet, type PrintedSheet } from "./printed_sheets";

/** Mails and other pages name a sheet by an address of the console: it is for the class's own teachers. */
function sheetScreen(sheet: PrintedSheet) {
  class SheetController extends ScreenController {
    override start(): void {
      const { classId = "" } = this.route.params;
      if (accountStore.canAccessToClass(classId)) {
        window.location.replace(addressOfSheet(sheet, classId));
        return;
      }
      const search = {
        force_login: "signin",
        logout_reason: "Sorry, you don't have access to that page.",
      };
      // The way back leads past what can't be opened.
      navService.goToPath(`/login/${encodeURIComponent(router.location.path)}`, false, search).replace();
    }
  }
  return defineScreen(SheetController, () => null);
}

export const classCodePoster = sheetScreen("poster");
export const printInvites = sheetScreen("familyInvites");
