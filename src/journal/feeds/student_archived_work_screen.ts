/*
 * Joins the archived work controller to the common student work screen, under a fixed title.
 */
import { defineScreen } from "../../console/screen";
import { StudentArchivedWorkController } from "./student_archived_work_controller";
import { StudentWorkScreen } from "./student_work_screen";

export default defineScreen(StudentArchivedWorkController, StudentWorkScreen, {
  frame: { title: "Past Work", windowTitle: "Past Work" },
});
