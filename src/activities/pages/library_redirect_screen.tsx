import { classService } from "../../console/navigation/class_service";
import { navService } from "../../console/navigation/nav_service";
import { router } from "../../console/router/console_router";
import { decode } from "../../core/routing/match_path";
import { defineScreen, ScreenController } from "../../console/screen";
import { accountStore } from "../../core/account/account_store";
import { safePagePath } from "../library/frame";
import { libraryLocations } from "../library/locations";

const TARGET = "activities/redirect?redirectUrl=";

/** Old addresses, and those of mails, lead on to the library. */
class LibraryRedirectController extends ScreenController {
  override start(): void {
    if (!accountStore.teachesSummaryList.length) {
      navService.goToAccountHome().replace();
      return;
    }
    // The target keeps its own search part, which the address would take for this page's.
    const target = router.location.absoluteUrl.split(TARGET)[1];
    if (target) {
      // Whoever wrote the link may lead to a page of the library, and nowhere else.
      const page = safePagePath(
        new URL(decode(target), window.location.origin).pathname + searchOf(decode(target)),
      );
      classService.redirectToLibraryUrl(libraryLocations.libraryPathToAppPath(page));
    } else classService.openActivityLibraryPage(true);
  }
}

function searchOf(address: string): string {
  const [, ...search] = address.split("?");
  return search.length ? `?${search.join("?")}` : "";
}

export default defineScreen(LibraryRedirectController, () => null);
