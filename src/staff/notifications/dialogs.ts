import { dialog } from "../../design/dialogs/open_dialog";

export const openNotification = dialog(() => import("./notification_dialog"), {
  name: "notification",
  maxWidth: "md",
});

export const openRecentNotifications = dialog(() => import("./recent_dialog"), {
  name: "recentNotifications",
  maxWidth: "lg",
});
