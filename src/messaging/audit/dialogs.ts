import { dialog } from "../../design/dialogs/open_dialog";

/** Closes with the days between which an administrator reads messages. */
export const openAuditDateRange = dialog(() => import("./date_range_dialog"), {
  name: "auditDateRange",
  closesOnBackdrop: true,
});
