/*
 * Binds the school table, archiving and journal handlers to their paths under /api/org. Each route
 * is registered with person; which school a request concerns, and what may be seen of it, is
 * settled in the handlers.
 */
import { person } from "../../rights";
import type { Subsystem } from "../../subsystem";
import { activateStudent, archivedCount, archiveStudent } from "./archiving";
import { classTable } from "./class_table";
import { downloadJournal, downloadJournalNow } from "./journals";
import { familyTable, teacherTable } from "./people_tables";
import { skillTable } from "./skill_table";
import { studentTable } from "./student_table";

/** A school as its administrators see it: page by page, searched and sorted. */
export const tables: Subsystem = {
  addRoutes(api) {
    api.get("/api/org/class_list", person, classTable);
    api.get("/api/org/teacher_list", person, teacherTable);
    api.get("/api/org/student_list_v2", person, studentTable);
    api.get("/api/org/family_list", person, familyTable);
    api.get("/api/org/skills_list", person, skillTable);
    api.get("/api/org/get_archived_count", person, archivedCount);
    // The two routes that change student records are posts.
    api.post("/api/org/archive_student", person, archiveStudent);
    api.post("/api/org/activate_student", person, activateStudent);
    // This one answers with a task at once, the next only when the archive is done.
    api.get("/api/org/download_journal_zip", person, downloadJournal);
    api.get("/api/org/download_zip", person, downloadJournalNow);
  },
};
