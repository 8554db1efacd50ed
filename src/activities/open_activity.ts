import { dialog } from "../design/dialogs/open_dialog";

// Posts that answer an activity lead to it.

/** All that a class has answered to an activity. */
export const openActivityResponses = dialog(() => import("./responses/responses_dialog"), {
  name: "activityResponses",
  fullScreen: true,
});

/** One activity to read, on its card. */
export const openActivityViewModal = dialog(() => import("./pages/activity_dialog"), { name: "activity" });
