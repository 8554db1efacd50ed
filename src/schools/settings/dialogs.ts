/*
 * Makes the functions that open the two settings dialogs, whose code is imported through a loader
 * and not up front.
 */
import { dialog } from "../../design/dialogs/open_dialog";

export const openSchoolSettings = dialog(() => import("./settings_dialog"), {
  name: "schoolSettings",
  maxWidth: "sm",
  fillsPhones: true,
});

/** For Kivora's staff. */
export const openSchoolDomains = dialog(() => import("./domains_dialog"), {
  name: "schoolDomains",
  maxWidth: "xs",
  closesOnEscape: false,
});
