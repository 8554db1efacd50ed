import { scriptOnDemand } from "../core/utils/load_on_demand";

// The screens that come in scripts of their own, being heavy or rare. A screen is offered here once and then named in
// the route table. This list is fetched with the first of them: it names the scripts that each one needs, which would
// make everybody's first script longer.
export const createItemScreen = scriptOnDemand(() => import("../journal/making/pages/create_item_screen"));
export const itemNotificationScreen = scriptOnDemand(
  () => import("../journal/item_modal/item_notification_screen"),
);
export const classlinkDownloadScreen = scriptOnDemand(
  () => import("../accounts/school_portals/classlink_download_screen"),
);
export const classlinkRedirectScreen = scriptOnDemand(
  () => import("../accounts/school_portals/classlink_redirect_screen"),
);
export const orgStudentFeedScreen = scriptOnDemand(() => import("../journal/feeds/org_student_feed_screen"));
export const studentArchivedWorkScreen = scriptOnDemand(
  () => import("../journal/feeds/student_archived_work_screen"),
);
export const editItemScreen = scriptOnDemand(() => import("../journal/making/pages/edit_item_screen"));
export const duplicateItemScreen = scriptOnDemand(
  () => import("../journal/making/pages/duplicate_item_screen"),
);
export const skillsFeedScreen = scriptOnDemand(() => import("../journal/feeds/skills_feed_screen"));
export const shareItemScreen = scriptOnDemand(() => import("../journal/shared_post/share_item_screen"));
