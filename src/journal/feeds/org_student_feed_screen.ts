/*
 * Joins the controller and the shared student work screen, and builds the frame's title from the
 * loaded student, with a link back to all students.
 */
import type { Frame } from "../../console/frame/frame";
import { defineScreen } from "../../console/screen";
import { IMAGE_PATHS } from "../../design/pictures/image_paths";
import { OrgStudentFeedController } from "./org_student_feed_controller";
import { StudentWorkScreen } from "./student_work_screen";

/** Nothing else on the screen says whose work it is. */
function frame({ openStudentList, student }: OrgStudentFeedController): Frame {
  // Until the student has arrived there is no name to show, so the frame gets no title of its own.
  if (!student?.value) return {};
  const { display_name, profile_photo_url } = student.value;
  const windowTitle = `${display_name}'s Items`;
  const all = { image: IMAGE_PATHS.everyone, linkText: "All Students", callback: openStudentList };
  return { windowTitle, title: [all, { text: windowTitle, image: profile_photo_url }] };
}

export default defineScreen(OrgStudentFeedController, StudentWorkScreen, { frame });
