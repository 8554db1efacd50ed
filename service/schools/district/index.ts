/*
 * Binds the paths for districts and for the yearly work of schools to their handlers. Each route
 * asks for a person's session and no more: which school or district that person administers is for
 * the handlers to settle, as reports and archiving do before they act.
 */
import { person } from "../../rights";
import type { Subsystem } from "../../subsystem";
import { mailDistrictReport, mailSchoolReport, openReport } from "./activity_report";
import { archiveOldDistrictClasses, archiveOldSchoolClasses, classDates } from "./archive_classes";
import { districtStats, lookUpUser, toggleFullSync } from "./people";
import { fixedSettings, fixSettings } from "./settings";
import { setStudentIds, unknownStudents } from "./unknown_students";

/** A district with all its schools, and the larger work of a school year. */
export const district: Subsystem = {
  addRoutes(api) {
    api.get("/api/district/dashboard_stats", person, districtStats);
    api.get("/api/district/look_up_user", person, lookUpUser);
    api.post("/api/district/toggle_disable_full_sync", person, toggleFullSync);
    api.get("/api/district/settings", person, fixedSettings);
    api.post("/api/district/settings", person, fixSettings);
    api.getOnce("/api/district/send_student_activity_email", person, mailDistrictReport);
    api.getOnce("/api/org/send_student_activity_email", person, mailSchoolReport);
    // The mailed links lead here. The path must match the one that the report's mail writes, or
    // links already sent no longer open.
    api.open("/api/org/activity_report", person, openReport);

    api.get("/api/org/get_class_dates", person, classDates);
    // Both archiving routes share one update and differ only in whose classes it reaches.
    api.post("/api/org/bulk_archive_classes", person, archiveOldSchoolClasses);
    api.post("/api/district/bulk_archive_classes", person, archiveOldDistrictClasses);

    api.get("/api/org/unknown_student_list", person, unknownStudents);
    api.post("/api/org/bulk_update_student_ids", person, setStudentIds);
  },
};
