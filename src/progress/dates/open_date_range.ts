import { dialog } from "../../design/dialogs/open_dialog";

/** Closes with the range that somebody chooses. */
export const openDateRange = dialog(() => import("./date_range_dialog"), {
  name: "dateRange",
  fullWidth: false,
  maxWidth: "md",
  fillsPhones: true,
});
