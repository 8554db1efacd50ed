import { person } from "../../rights";
import type { Subsystem } from "../../subsystem";
import { mailActivationLinks } from "./activation_mails";
import { makeDemoPeople } from "./demo";
import { mergeStudents } from "./merging";
import { allStudents, createSchoolClass } from "./new_class";
import { createSchoolTeacher } from "./new_teacher";
import { archiveOldStudents } from "./old_students";
import { describeRemoval, removeTeacher, updateTeacherSettings } from "./teacher_accounts";
import { hidePendingTeachers, pendingTeachers, transferSummary, transferTeachers } from "./transfers";

/** How administrators add, move and merge the people of their school. */
export const people: Subsystem = {
  addRoutes(api) {
    api.post("/api/org/create_org_teacher", person, createSchoolTeacher);
    api.post("/api/org/update_teacher_settings", person, updateTeacherSettings);
    api.get("/api/org/get_teacher_removal_summary", person, describeRemoval);
    api.post("/api/org/remove_teacher_from_school_and_classes", person, removeTeacher);
    api.post("/api/org/create_org_class", person, createSchoolClass);
    api.get("/api/org/all_students", person, allStudents);

    api.get("/api/org/get_associated_teachers", person, pendingTeachers);
    api.post("/api/org/bulk_hide_pending_teachers", person, hidePendingTeachers);
    api.get("/api/org/get_bulk_teacher_transfer_summary", person, transferSummary);
    api.post("/api/org/bulk_transfer_teachers_into_org", person, transferTeachers);

    api.post("/api/org/send_teacher_account_activation_email", person, mailActivationLinks);
    api.post("/api/org/bulk_archive_students", person, archiveOldStudents);
    api.post("/api/person/student/merge_students", person, mergeStudents);
  },

  makeDemoData: makeDemoPeople,
};
