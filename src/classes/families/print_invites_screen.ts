/*
 * Sends the browser on to the printable sheet of one class, or to the login when the account may
 * not see that class; the screen itself draws nothing.
 */
import { router } from "../../console/router/console_router";
import { ScreenController, defineScreen } from "../../console/screen";
import { accountStore } from "../../core/account/account_store";

/** Leads on to the sheets that the service prints, for the class's own teachers. */
class PrintInvitesController extends ScreenController {
  override start(): void {
    const { classId = "" } = this.route.params;
    if (accountStore.canAccessToClass(classId)) {
      // Replacing the entry keeps this route out of the history, where Back would redirect again.
      window.location.replace(
        `/api/class/download_parent_printable?view=1&class_id=${encodeURIComponent(classId)}`,
      );
      return;
    }
    const { location } = router;
    // The path is encoded into a single segment: "/a/b" goes along as "%2Fa%2Fb".
    location.setPath(`/login/${encodeURIComponent(location.path)}`).setSearch({
      force_login: "signin",
      logout_reason: "Sorry, you don't have access to that page.",
    });
  }
}

export default defineScreen(PrintInvitesController, () => null);
