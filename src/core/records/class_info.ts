import type { RecordList } from "./account";
import type { ClassSettings } from "./class_settings";

export interface ThemeRecord {
  theme_id: string;
  name: string;
  color: string;
}

/** A student as their class lists them. What only teachers and administrators may know is absent for others. */
export interface StudentRecord {
  person_id: string;
  display_name: string;
  profile_photo_url?: string;
  profile_photo_id?: string;
  is_sample_student: boolean;
  first_name?: string;
  last_name?: string;
  email?: string;
  /** The school's own number of the student. */
  org_person_id?: string;
  clever_ids?: string[];
  classlink_ids?: string[];
  integration_type?: string;
  /** The classes they are in now. */
  attends_ids?: string[];
  parents?: RecordList<StudentFamilyMember>;
  /** Those whom a teacher has let in. */
  parent_ids?: string[];
  /** Seconds since 1970. */
  last_seen_time?: number;
  /** While the journals of two accounts become one. */
  merge_status?: "in_queue" | "in_progress" | "failed";
}

export interface ClassTeacher {
  person_id: string;
  display_name: string;
  profile_photo_url?: string;
  email?: string;
  /** They have nothing to do with the school of the class. Whoever takes them out ends what they have given there. */
  is_helper?: boolean;
}

/** A folder of the class journal. */
export interface ClassFolder {
  tag_id: string;
  tag_name: string;
  tag_color: string;
  tag_icon_url?: string;
  /** How many posts lie in it. */
  count: number;
}

/** What a teacher writes of a folder, as it is sent. */
export interface FolderInput {
  tag_name: string;
  tag_color_value: string;
}

export interface StudentGroup {
  person_group_id: string;
  name: string;
  icon_id?: string;
  icon_url?: string;
  person_ids: RecordList<string>;
}

/** How its teachers have set it up: Kivora's support sees that, too. */
export interface ClassSetup extends ClassSettings {
  class_id: string;
  name: string;
  theme: ThemeRecord;
  skills_color_scheme_colors: string[];
}

/** GET /api/class/info_v2 */
export interface ClassInfo extends ClassSetup {
  org_id: string | null;
  archived: boolean;
  /** Seconds since 1970. */
  create_date: number;
  icon_id?: string;
  icon_url?: string;
  /** The older name of `student_sign_in_mode_v2`. */
  student_sign_in_mode: string;
  students: RecordList<StudentRecord>;
  teachers: RecordList<ClassTeacher>;
  /** Newest first. */
  class_tag_list: RecordList<ClassFolder>;
  num_students: number;
  /** Family members connected to the class. */
  num_with_access: number;
  blog_id: string | null;
  connected_blog_count: number;
  hide_web_blog_settings: boolean;
  connected_lms_names: string[];
  feature_flag_class_overrides?: Record<string, unknown>;
  /** The rest is for teachers and administrators. The picture of the code signs students in. */
  qr_code_url?: string;
  pending_parent_signup_count?: number;
  integration_type?: string;
  clever_ids?: string[];
  classlink_ids?: string[];
  google_course_id?: string;
}

/** GET /api/class/feed/students_filter */
export interface StudentsFilter {
  /** `count` is the number of posts that the viewer sees; the time, in seconds, is for teachers. */
  students: RecordList<StudentRecord & { id: string; name: string; count: number; last_seen_time?: number }>;
  item_count: number;
  group_item_count: RecordList<{ person_group_id: string; count: number }>;
}

/** A family member in the class settings: connected, waiting for a teacher, or only invited. */
export interface StudentFamilyMember {
  /** Absent for those who have not accepted their invitation. */
  person_id?: string;
  display_name: string;
  email?: string;
  /** Where the invitation went. */
  invite_contact_info?: string;
  family_invite_id?: string;
}
