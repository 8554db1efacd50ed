import type { BulkUpdateModelType } from "../../../src/core/records/bulk_update";

/** Says which record a row is about. A row without one adds a record. */
const KIVORA_ID = "Kivora ID";
/** Only a word here archives something: rows that are left out change nothing. */
export const ARCHIVED = "Archived";
export const VISIBLE = "Visible (True/False)";

/** The files that schools get, edit and send back. */
export const COLUMNS: Record<BulkUpdateModelType, readonly string[]> = {
  student: [KIVORA_ID, "First Name", "Last Name", "Student ID", "Email", ARCHIVED],
  teacher: [KIVORA_ID, "First Name", "Last Name", "Email", ARCHIVED],
  family: [KIVORA_ID, "First Name", "Last Name", "Email", "Students", ARCHIVED],
  class: [KIVORA_ID, "Class Name", "Grade Level", "Teachers", "Students", ARCHIVED],
  skill: [KIVORA_ID, "Name", "Quick Code", "Grade Level", "Subject", "Category", "Description", ARCHIVED],
  lesson_restrictions: [KIVORA_ID, "Lesson", VISIBLE],
};

/** For what is new. */
export function templateColumns(type: BulkUpdateModelType): string[] {
  return COLUMNS[type].filter((column) => column !== KIVORA_ID && column !== ARCHIVED);
}
