/*
 * Sends the visitor on as soon as it starts and draws nothing itself. Those with access to the
 * class get its poster, others the sign-in page with a reason.
 */
import { navService } from "../../console/navigation/nav_service";
import { router } from "../../console/router/console_router";
import { defineScreen, ScreenController } from "../../console/screen";
import { accountStore } from "../../core/account/account_store";
import { classCodePosterUrl } from "./class_code_poster";

/** An address that leads to the sheet for the classroom's wall, for mails and other pages. */
class PosterController extends ScreenController {
  override start(): void {
    const { classId = "" } = this.route.params;
    if (accountStore.canAccessToClass(classId)) {
      // Replaces the history entry, so going back doesn't land here and redirect again.
      window.location.replace(classCodePosterUrl(classId));
      return;
    }
    // The current path is encoded into a single segment after /login/: "/a/b" becomes "%2Fa%2Fb".
    navService
      .goToPath(`/login/${encodeURIComponent(router.location.path)}`, false, {
        force_login: "signin",
        logout_reason: "Sorry, you don't have access to that page.",
      })
      .replace();
  }
}

export default defineScreen(PosterController, () => null);
