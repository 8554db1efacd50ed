/*
 * Opens the student report as a dialog whose module loads on demand.
 */
import { dialog } from "../../design/dialogs/open_dialog";

export const openStudentReport = dialog(() => import("./student_report"), {
  name: "studentReport",
  fillsPhones: true,
});
