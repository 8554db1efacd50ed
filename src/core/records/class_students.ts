import type { RecordList } from "./account";
import type { ClassInfo, StudentRecord } from "./class_info";

/** Between the names or ids of several students in one parameter. */
export const STUDENT_SEPARATOR = "\t\t";

/** POST /api/class/bulk_add_students */
export interface AddedStudents {
  class: ClassInfo;
}

/** GET /api/class/new_short_code_v2: the text code that children type. */
export interface ClassShortCode {
  short_code: string;
  short_code_length_text: string;
  /** Seconds that the code still lives. */
  short_code_age: number;
  /** The same, as some screens call it. */
  expiration_time: number;
}

/** GET /api/class/join_code_v2: students with accounts of their own type it once. */
export interface ClassJoinCode {
  join_code: string;
  join_code_length_text: string;
  /** Seconds since 1970. */
  join_code_end_date: number;
}

/** A picture that a student can have. */
export interface PersonIcon {
  icon_id: string;
  display_name: string;
  thumbnail_url: string;
}

/** A picture that a group of students can have. */
export interface GroupIcon {
  icon_id: string;
  display_name: string;
  icon_url: string;
}

/** GET /api/class/merge_student/options: with whom a student's journal can be combined. */
export interface MergeOptions {
  sections: { name: string; objects: StudentRecord[] }[];
}

/** POST /api/person/student/edit_email. `student` alone was saved; beside another user nothing was. */
export interface EmailEdit {
  student: SchoolStudent;
  /** A student whom the caller looks after, too, and who has that address already. */
  existing_email_user?: SchoolStudent;
}

/** A student as the directory of their school lists them. */
export interface SchoolStudent extends StudentRecord {
  attends: RecordList<{ class_id: string; name: string; grade_level: string }>;
  /** For those alone who look after the student. */
  archived_attends?: RecordList<{ class_id: string; name: string }>;
  /** Comes in with the class's code only. */
  class_code_student: boolean;
  student_active_org_ids: string[];
  student_archived_org_ids: string[];
}

/** GET /api/org/lookup_student: who has the same id or address, or else people with a similar name. */
export interface SchoolStudentMatch {
  student?: SchoolStudent;
  student_list?: SchoolStudent[];
}

/** GET /api/org/all_classes_and_teacher_names */
export interface SchoolClasses {
  classes: { id: string; class_name: string; grade_level: string; teachers: string[] }[];
  teachers_map: Record<string, { first_name: string; last_name: string; display_name: string }>;
}

/** GET /api/person/teacher/student_list */
export interface TaughtStudents {
  students: {
    person_id: string;
    display_name: string;
    /** Posts of the last month. */
    item_count: number;
  }[];
  student_count: number;
  max_count: number;
}

export type HomeCodeFormat = "pdf" | "csv";

/** What a student id that somebody else has is refused with. */
export const STUDENT_ID_TAKEN = 1004;
