/*
 * Turns a pressed notification into one action: an alert, the family feed, a place in the console
 * or a new window. `followNotification` chooses by the action type, the text and the kind of link,
 * and hands the path of a universal link to `openPlace`. There the order of the tests on the path
 * decides. `refresh` travels along for the one case that calls it.
 */
import { orTell } from "../../console/alerts/or_tell";
import { navService } from "../../console/navigation/nav_service";
import { router } from "../../console/router/console_router";
import type { NotificationRecord } from "../../core/records/notifications";
import { openURLInNewWindow } from "../../core/utils/open_url";
import { tell, withSpinner } from "../../design/dialogs/ask";
import { openManageClassModal, openManageFamilies, openPendingFamiliesModal } from "../../classes";
import { loadItem, openItemModal, openPrivateNotes } from "../../journal";

/** Families are led to all that is new, not to the one journal. */
const CONNECTION_APPROVED = "Connection approved! Check out what's new in";

/** What one asks for by pressing a notification. `refresh` draws them anew where one has dealt with some. */
export async function followNotification(
  { action, display_type, html }: NotificationRecord,
  refresh: () => void,
): Promise<void> {
  if (action.action_type === "ALERT_ACTION") {
    await tell(action.alert_content);
    return;
  }
  const { url, url_type } = action.url_content;
  // This test stands before those on the link, so the link of such a notification isn't followed.
  if (display_type !== "GENERAL_MESSAGE" && html.includes(CONNECTION_APPROVED)) {
    navService.goToPath("/family/feed");
  } else if (url_type === "UNIVERSAL_LINK") {
    // "x/app_redirect/item/5" gives "/item/5"; a link without the marker gives an empty path.
    await openPlace(url.split("app_redirect")[1] ?? "", refresh);
  } else {
    openURLInNewWindow(url);
  }
}

async function openPlace(path: string, refresh: () => void): Promise<void> {
  const { classId = "" } = router.current?.params ?? {};
  if (path.startsWith("/item/")) {
    // "/item/5/private_note/7" splits into "", "item", "5" and so on, so the id is at index 2.
    const itemId = decodeURIComponent(path.split("/")[2] ?? "");
    if (!path.includes("/private_note/")) {
      openItemModal(itemId);
      return;
    }
    const item = await orTell(withSpinner("", loadItem(itemId)));
    if (item) openPrivateNotes({ item });
  } else if (path.includes("/unapproved_parents/")) {
    const families = openPendingFamiliesModal();
    await families.closed;
    // Runs after the dialog has closed, so the new list can show what was decided there.
    if (!families.isTakenAway) refresh();
  } else if (path.includes("/manage_parents/")) {
    openManageFamilies({ classId });
  } else if (path.includes("/manage_co_teachers/")) {
    openManageClassModal("invite_coteacher");
  } else if (router.canReturnTo(path)) {
    navService.goToPath(path);
  }
}
