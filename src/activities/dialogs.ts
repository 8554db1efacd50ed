import { dialog } from "../design/dialogs/open_dialog";

/** Closes with the copies that the classes got. */
export const openAssignActivity = dialog(() => import("./assigning/assign_activity_dialog"), {
  ...{ name: "assignActivity", fullWidth: true, maxWidth: "sm" },
});
