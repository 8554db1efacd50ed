/*
 * Pairs each district dialog with its window options and imports its component dynamically, so the
 * dialog's code can load apart from the screen that opens it.
 */
import { dialog } from "../../design/dialogs/open_dialog";

/** A school, or a whole district. */
export type Scope = { orgId: string } | { districtId: string };

export const openArchiveOldClasses = dialog(() => import("./archive_classes_dialog"), {
  name: "archiveOldClasses",
  maxWidth: "sm",
  closesOnBackdrop: true,
});

export const openActivityReport = dialog(() => import("./activity_report_dialog"), {
  name: "activityReport",
  maxWidth: "sm",
  fillsPhones: true,
});
