import type { ClassSummary, RecordList } from "./account";
import type { SchoolFamilyMember, SchoolTeacher } from "./account_settings";
import type { SchoolStudent } from "./class_students";
import type { ClassTeacher } from "./class_info";
import type { SkillRecord } from "./skill";

/** The rows of a school's tables. Months are the last 28 days. */

export interface SchoolClassRow {
  class: {
    class_id: string;
    name: string;
    org_id: string;
    archived: boolean;
    grade_level: string;
    approx_num_items: number;
    num_students: number;
    sample_student_enabled: boolean;
    /** Family members who see it. */
    num_with_access: number;
    teachers: RecordList<ClassTeacher>;
    /** A co-teacher has brought somebody whom the school doesn't list. */
    has_teachers_not_in_org: boolean;
  };
  month_items: number;
  approx_28d_parent_visits: number;
}

export interface SchoolTeacherRow extends SchoolTeacher {
  teacher_info: SchoolTeacher["teacher_info"] & { teaches?: RecordList<ClassSummary> };
}

export interface SchoolStudentRow extends SchoolStudent {
  approx_28d_items: number;
  last_28d_parent_visits_len: number;
  parents_len: number;
}

/** GET /api/org/class_list */
export interface SchoolClassPage {
  classes: SchoolClassRow[];
  class_count: number;
  /** So many can be paged through. */
  max_count: number;
}

/** GET /api/org/teacher_list */
export interface SchoolTeacherPage {
  teacher_list: SchoolTeacherRow[];
  total_count: number;
  max_count: number;
  /** The administrator has a password, and confirms a teacher's new address with it. */
  require_admin_password_to_edit_teacher_account: boolean;
}

/** GET /api/org/student_list_v2 */
export interface SchoolStudentPage {
  students: SchoolStudentRow[];
  student_count: number;
  max_count: number;
  /** Without an id of the school. */
  unknown_student_count: number;
}

/** GET /api/org/family_list */
export interface SchoolFamilyPage {
  families: SchoolFamilyMember[];
  family_count: number;
  max_count: number;
}

/** GET /api/org/skills_list */
export interface SchoolSkillPage {
  skill_list: RecordList<SkillRecord>;
  total_count: number;
  max_count: number;
}

/** What can be archived, as GET /api/org/get_archived_count names it. */
export type ArchivedModel = "classes" | "students" | "skills";
