import { dialog } from "../../design/dialogs/open_dialog";

/** Closes with the hours that were saved. */
export const openOfficeHoursForm = dialog(() => import("./office_hours_form"), {
  name: "officeHours",
  fillsPhones: true,
});
