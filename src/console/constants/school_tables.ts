// The tables of schools and districts, and the lists that are uploaded to fill them.

/** By the name of an upload. */
export const UPLOAD_MODEL_TYPES = {
  admin_skills_upload: "skill",
  classes_upload: "class",
  teachers_upload: "teacher",
  students_upload: "student",
  families_upload: "family",
  org_students_upload: "student",
  org_teachers_upload: "teacher",
  org_families_upload: "family",
  org_classes_upload: "class",
  lesson_restrictions_upload: "lesson_restrictions",
} as const;

/** By the table on show. */
export const VIEW_MODEL_TYPES = {
  classList: "class",
  teachers: "teacher",
  studentList: "student",
  families: "family",
  skills: "skill",
} as const;

export const MODEL_TYPE_PLURALS = {
  skill: "skills",
  class: "classes",
  teacher: "teachers",
  student: "students",
  family: "families",
} as const;

/** By the name of the service's task. */
export const CSV_UPDATE_MODEL_TYPES = {
  csv_updating_skills: "skill",
  csv_updating_classes: "class",
  csv_updating_teachers: "teacher",
  csv_updating_students: "student",
  csv_updating_families: "family",
} as const;

export const FIRST_PAGE = { page: "1", count: "25", sortDirection: "asc" } as const;

export const STUDENT_LIST_PAGING = { ...FIRST_PAGE, sortField: "display_name" } as const;

/** Rows on a page of the staff tables. */
export const ADMIN_TABLE_PAGE_SIZE = 25;
