/*
 * Declares messaging dialogs whose code is fetched by a dynamic import, along with how each one is
 * presented.
 */
import { dialog } from "../../design/dialogs/open_dialog";

export const openScheduleDialog = dialog(() => import("./schedule/schedule_dialog"), {
  name: "scheduleMessage",
});

/** Closes before the service has answered. */
export const openTypeDialog = dialog(() => import("./info/type_dialog"), {
  name: "conversationType",
  maxWidth: "xs",
  fillsPhones: true,
  closesOnBackdrop: true,
});
