import { dialog } from "../../design/dialogs/open_dialog";

export const openScheduleDialog = dialog(() => import("./schedule/schedule_dialog"), {
  name: "scheduleMessage",
  fullWidth: true,
});

/** Closes before the service has answered. */
export const openTypeDialog = dialog(() => import("./info/type_dialog"), {
  name: "conversationType",
  maxWidth: "xs",
  fullWidth: true,
  fillsPhones: true,
  closesOnBackdrop: true,
});
