import { when } from "mobx";
import { navService } from "../../console/navigation/nav_service";
import { router } from "../../console/router/console_router";
import { accountStore } from "../../core/account/account_store";
import { getLtiLaunchId } from "../../core/account/lti_launch";
import { openItemModal } from "../dialogs";
import type { Post } from "../records/posts";
import { emailNotificationService } from "../../console/navigation/email_notification_service";

/** Leads to the feed that holds a post, and opens the post over it. False where the person may not see that. */
export function openInFeed(item: Post): boolean {
  emailNotificationService.useNotificationItem(item);
  if (!emailNotificationService.canAccessNotificationItemFeed()) {
    emailNotificationService.clearData();
    return false;
  }
  const { screen } = router;
  const { path } = router.location;
  const place = { ...item, class_id: item.class_id ?? "" };
  if (accountStore.currentRole === "parent") navService.goToChildFeedForItem(place);
  else navService.goToClassFeedForItem(place);
  router.location.setSearch({ lti_launch_id: getLtiLaunchId() }).replace();
  const isThere = path === router.location.path;
  when(
    // A dialog would go with the screen that is being left.
    () => isThere || router.screen !== screen,
    () => {
      const options = emailNotificationService.takeNotificationItem();
      if (options) openItemModal(item.item_id, { ...options, item });
    },
  );
  return true;
}
