/*
 * Registers the schema and the addresses for creating, changing, sharing, archiving and deleting
 * classes. Each address is paired with a handler and with the kind of caller who may ask at all.
 * That is only the first gate: the handlers decide about the class itself, as uploadIconPhoto does
 * through managedClass and createClass by asking for the teacher role. A new address therefore
 * needs both, a right here and a check of the class in its handler.
 */
import { anyone, owner, person } from "../../rights";
import type { Subsystem } from "../../subsystem";
import { personIcons } from "../students/student_editor";
import { classInfo } from "./class_info";
import {
  archiveClass,
  archivedClasses,
  deleteArchivedClass,
  deleteClassAsStaff,
  restoreClass,
} from "./archive";
import {
  addSchoolTeacher,
  answerInvitation,
  checkInvitation,
  makeInvitationLink,
  mailInvitation,
  removeTeacher,
  schoolTeachers,
} from "./coteachers";
import { editClass, editClassOutsideIds } from "./edit_class";
import { importGoogleCourses, updateFromGoogleCourse } from "./google_courses";
import { colorSchemes, uploadIconPhoto } from "./looks";
import { createClass } from "./new_class";
import { resetCodes } from "./reset_codes";

/**
 * The schema is found relative to this module, so the directory from which the service is started
 * does not matter.
 */
export const settings: Subsystem = {
  schema: new URL("schema.sql", import.meta.url),

  addRoutes(api) {
    api.post("/api/class/create_class_v2", person, createClass);
    // A device signed in for the class reads this too, not only people with an account.
    api.get("/api/class/info_v2", anyone, classInfo);

    api.post("/api/class/import_google_courses", person, importGoogleCourses);
    api.post("/api/class/sync_google_course", person, updateFromGoogleCourse);

    api.post("/api/class/edit", person, editClass);
    api.post("/api/class/edit_third_party_ids", person, editClassOutsideIds);
    api.get("/api/class/icons", person, personIcons);
    api.post("/api/class/upload_icon_photo", person, uploadIconPhoto);
    api.get("/api/class/skills_color_schemes", person, colorSchemes);
    api.post("/api/class/invalidate_qr_codes", person, resetCodes);

    api.get("/api/class/archive_list", person, archivedClasses);
    api.post("/api/class/archive", person, archiveClass);
    api.post("/api/class/unarchive", person, restoreClass);
    api.post("/api/class/safe_delete", person, deleteArchivedClass);
    // Unlike safe_delete, this takes a class that was never archived, but only from staff who send
    // the passcode.
    api.post("/api/class/delete", person, deleteClassAsStaff);

    api.post("/api/class/send_invite_coteacher_email", person, mailInvitation);
    api.post("/api/class/generate_invite_coteacher_link", person, makeInvitationLink);
    api.get("/api/class/validate_coteacher_invitation", anyone, checkInvitation);
    api.post("/api/class/process_coteacher_invitation", owner, answerInvitation);
    api.post("/api/class/remove_teacher", person, removeTeacher);
    api.get("/api/org/get_all_org_teachers", person, schoolTeachers);
    api.post("/api/org/add_teacher_to_class", person, addSchoolTeacher);
  },
};
