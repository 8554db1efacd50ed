import { navService } from "../../console/navigation/nav_service";
import { defineScreen, ScreenController } from "../../console/screen";
import { accountStore } from "../../core/account/account_store";
import { goToMessagingFromWebapp } from "../../core/routing/navigation";

/** Mails and the phone app still know addresses of the console from before there were messages: they open the list. */
class HandOffController extends ScreenController {
  override start(): void {
    const webappref = navService.getFullBasePath() + this.#returnPath;
    // The way back must not lead here, and on to the messages again.
    window.history.replaceState(window.history.state, "", webappref);
    goToMessagingFromWebapp({ searchParams: { webappref } });
  }

  get #returnPath(): string {
    const { classId, orgId } = this.route.params;
    const { currentRole: role } = accountStore;
    const isAnnouncement = this.route.pattern.startsWith("/announcement");
    const returnsToClass = isAnnouncement ? role === "teacher" : role !== "parent";
    if (classId && returnsToClass) return `/class/${encodeURIComponent(classId)}`;
    return orgId ? `/org/${encodeURIComponent(orgId)}` : "";
  }
}

export default defineScreen(HandOffController, () => null);
