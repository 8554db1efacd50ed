/*
 * Registers the support tools for people, classes, schools and rosters. Each handler is wrapped in
 * `forStaff`, so a school's administrator is turned away with 403. Many tools come in pairs, a GET
 * that shows what there is and a POST that acts on it. Longer work goes on as a job after the
 * answer, and its outcome comes by mail.
 */
import { person } from "../../rights";
import type { Subsystem } from "../../subsystem";
import { forStaff } from "../rights";
import { ambassadorSummary, makeAmbassadors } from "./ambassadors";
import { copyLibrary } from "./copy_library";
import { familyAccount, pendingParent } from "./families";
import { schoolInfographic } from "./infographic";
import { failedObjects, syncObjects } from "./roster_objects";
import { allowUpdate, resetSync, resyncDistricts, syncingDistricts, syncingSchools } from "./roster_syncs";
import { removeClass, transferClasses } from "./school_classes";
import { deleteSkills, skillsDeletion } from "./school_skills";
import { resetImport, stuckSchools } from "./stuck_imports";
import { transferSummary, transferTeachers } from "./transfer_teachers";

/** What support does to many at once, or too rarely for a page of its own. */
export const tools: Subsystem = {
  addRoutes(api) {
    // People
    api.get("/api/org/remove_child_tool", person, forStaff(familyAccount));
    api.get("/api/admin/tool/lookup_pending_parent", person, forStaff(pendingParent));
    // The answer comes before the copying has ended; a mail tells when it has.
    api.post("/api/admin/tool/copy_prompt_library", person, forStaff(copyLibrary));
    api.get("/api/admin/util/get_bulk_ambassador_summary", person, forStaff(ambassadorSummary));
    // Takes the ids of teachers, where the summary before it takes addresses and gives the ids
    // that belong to them.
    api.post("/api/admin/util/bulk_edit_ambassador_status", person, forStaff(makeAmbassadors));
    api.get("/api/admin/util/get_bulk_teacher_transfer_summary", person, forStaff(transferSummary));
    // Works like the pair above: the summary sorts the typed addresses into teachers and unknown
    // ones, and the ids of those teachers are what is sent here.
    api.post("/api/admin/util/bulk_transfer_teachers_to_org", person, forStaff(transferTeachers));

    // Classes and schools
    api.post("/api/admin/tool/remove_class_and_related_data_from_org", person, forStaff(removeClass));
    api.post("/api/admin/tool/transfer_class_and_related_data_to_org", person, forStaff(transferClasses));
    api.get("/api/admin/tool/get_delete_all_skills_info", person, forStaff(skillsDeletion));
    api.post("/api/admin/tool/delete_all_skills", person, forStaff(deleteSkills));
    api.get("/api/admin/tool/get_orgs_stuck_in_import", person, forStaff(stuckSchools));
    api.post("/api/admin/tool/fix_org_import_status", person, forStaff(resetImport));
    // Takes the id of a directory record, not of a school's account.
    api.get("/api/infographic/generate_school_infographic", person, forStaff(schoolInfographic));

    // Rosters
    api.get("/api/district/get_failed_clever_event_objects", person, forStaff(failedObjects));
    // Refuses an unknown district or an empty list at once. What became of the single ids stands
    // in the mail.
    api.post("/api/admin/tool/sync_roster_object", person, forStaff(syncObjects));
    api.get("/api/admin/tool/get_districts_in_sync", person, forStaff(syncingDistricts));
    api.get("/api/admin/tool/get_orgs_in_sync", person, forStaff(syncingSchools));
    api.post("/api/admin/tool/reset_roster_sync_status", person, forStaff(resetSync));
    api.post("/api/admin/tool/reset_resync_rostering", person, forStaff(resyncDistricts));
    api.post("/api/admin/tool/clever/allow_too_many_students_update", person, forStaff(allowUpdate));
  },
};
