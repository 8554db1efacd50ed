import { dialog } from "../design/dialogs/open_dialog";

/** Closes with the time at which students get an activity, in seconds; "" is at once. */
export const openSchedule = dialog(() => import("./library/schedule_dialog"), {
  name: "lmsSchedule",
  maxWidth: "sm",
});
