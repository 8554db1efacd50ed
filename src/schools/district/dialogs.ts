import { dialog } from "../../design/dialogs/open_dialog";

/** A school, or a whole district. */
export type Scope = { orgId: string } | { districtId: string };

const archiveClasses = dialog(() => import("./archive_classes_dialog"), {
  name: "archiveOldClasses",
  maxWidth: "sm",
  fullWidth: true,
  closesOnBackdrop: true,
});
export const openArchiveOldClasses = (scope: Scope) => archiveClasses({ scope });

const activityReport = dialog(() => import("./activity_report_dialog"), {
  name: "activityReport",
  maxWidth: "sm",
  fullWidth: true,
  fillsPhones: true,
});
export const openActivityReport = (scope: Scope) => activityReport({ scope });
