import { dialog } from "../../design/dialogs/open_dialog";

/** A new school without an id. Closes with the record as it is stored, or with true once it is deleted. */
export const openSchoolRecord = dialog(() => import("./record_dialog"), {
  name: "schoolRecord",
  maxWidth: "sm",
});

/** Makes one record of two. Closes with true once that is done. */
export const openSchoolMerge = dialog(() => import("./merge_dialog"), {
  name: "schoolMerge",
  maxWidth: "md",
});
