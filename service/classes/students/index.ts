/*
 * Connects the addresses of the students' part of the service to the functions that answer them.
 * The one method takes the router and registers each path with a guard and a handler; nothing is
 * read or changed until a request comes in. The guard only settles what kind of session gets
 * through. Whether that session may touch the class or student named in the request is for
 * handlers such as those of the roster to decide.
 */
import { person, signedIn } from "../../rights";
import type { Subsystem } from "../../subsystem";
import { combineOptions, combineStudents } from "./combining";
import { createSchoolStudent, findStudents, schoolClasses } from "./directory";
import { deleteGroup, editGroup, groupIcons, studentGroups } from "./groups";
import {
  classHomeCodes,
  endHomeCodesOfClass,
  endHomeCodesOfStudent,
  letTeachersGetCodes,
  mailSchoolHomeCodes,
  schoolHomeCodes,
  studentHomeCodes,
  teacherHomeCodes,
} from "./home_code_sheets";
import { addManyStudents, addOneStudent, classStudents, lookUpStudent, removeStudent } from "./roster";
import {
  changePassword,
  changePasswordInClass,
  editEmail,
  editNames,
  editRosterIds,
  editSchoolId,
  ownInfo,
  personIcons,
  studentInfo,
} from "./student_editor";
import { taughtStudents } from "./taught_students";

export const students: Subsystem = {
  addRoutes(api) {
    // `signedIn` and not `person`: a student who came in with a class code has another kind of
    // session and still needs the list.
    api.get("/api/class/students", signedIn, classStudents);
    api.post("/api/class/add_student_v2", person, addOneStudent);
    api.post("/api/class/bulk_add_students", person, addManyStudents);
    api.get("/api/class/lookup_org_student", person, lookUpStudent);
    api.post("/api/class/remove_student", person, removeStudent);
    api.get("/api/class/merge_student/options", person, combineOptions);
    api.post("/api/class/merge_student/merge", person, combineStudents);
    api.get("/api/person/teacher/student_list", person, taughtStudents);

    api.get("/api/class/student_groups", signedIn, studentGroups);
    api.get("/api/class/student_group/icons", person, groupIcons);
    api.post("/api/class/student_group/edit", person, editGroup);
    api.post("/api/class/student_group/delete", person, deleteGroup);

    api.get("/api/person/student/info_v2", person, studentInfo);
    // Takes no id, unlike the line above: the session's own person is the answer.
    api.get("/api/person/student/get_self_info", person, ownInfo);
    api.get("/api/person/icons_v2", person, personIcons);
    api.post("/api/person/student/edit", person, editNames);
    api.post("/api/person/student/edit_org_id", person, editSchoolId);
    api.post("/api/person/student/edit_email", person, editEmail);
    // In a class the caller must manage it and have the student in it, and its teachers get a
    // mail. The other way is for the school's administrators, or for staff where no school is
    // named.
    api.post("/api/person/student/change_password_in_class", person, changePasswordInClass);
    api.post("/api/person/student/change_password", person, changePassword);
    // Called here, not just passed on: the call returns the handler for one provider, which then
    // reads `clever_ids`.
    api.post("/api/person/student/edit_clever_ids", person, editRosterIds("clever"));
    api.post("/api/person/student/edit_classlink_ids", person, editRosterIds("classlink"));

    api.get("/api/org/lookup_student", person, findStudents);
    api.post("/api/org/create_org_student", person, createSchoolStudent);
    api.get("/api/org/all_classes_and_teacher_names", person, schoolClasses);

    // Codes for signing in at home
    api.open("/api/auth/home_student_login_codes/class", person, classHomeCodes);
    api.open("/api/auth/home_student_login_codes/student", person, studentHomeCodes);
    api.open("/api/auth/home_student_login_codes/teacher", person, teacherHomeCodes);
    api.open("/api/auth/home_student_login_codes/download", person, schoolHomeCodes);
    // Sends a link by mail instead of replying with the codes.
    api.getOnce("/api/auth/home_student_login_codes/org", person, mailSchoolHomeCodes);
    api.post("/api/auth/home_student_login_codes/invalidate/class", person, endHomeCodesOfClass);
    api.post("/api/auth/home_student_login_codes/invalidate/student", person, endHomeCodesOfStudent);
    api.post("/api/org/toggle_home_student_login_code_generation", person, letTeachersGetCodes);
  },
};
