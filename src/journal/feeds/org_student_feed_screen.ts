import { defineScreen } from "../../console/screen";
import { OrgStudentFeedController } from "./org_student_feed_controller";
import { StudentWorkScreen } from "./student_work_screen";

export default defineScreen(OrgStudentFeedController, StudentWorkScreen);
