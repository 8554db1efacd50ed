import { dialog } from "../../design/dialogs/open_dialog";

const settings = dialog(() => import("./settings_dialog"), {
  name: "schoolSettings",
  maxWidth: "sm",
  fullWidth: true,
  fillsPhones: true,
});
export const openSchoolSettings = (orgId: string) => settings({ orgId });

const domains = dialog(() => import("./domains_dialog"), {
  name: "schoolDomains",
  maxWidth: "xs",
  fullWidth: true,
  closesOnEscape: false,
});
/** For Kivora's staff. */
export const openSchoolDomains = (orgId: string) => domains({ orgId });
