import type { RecordList } from "./account";
import type { ClassInfo, ClassTeacher } from "./class_info";

// What the screens of a class's settings exchange with the service.

/** GET /api/class/skills_color_schemes */
export interface SkillsColorScheme {
  scheme_id: string;
  /** For no stars first, then one for each star. */
  color_list: string[];
}

/** GET /api/class/archive_list */
export interface ArchivedClassSection {
  section_name: string;
  classes: { class_id: string; title: string; subtitle: string }[];
}

/** GET /api/class/validate_coteacher_invitation */
export interface CoteacherInvitation {
  /** "added": the person teaches the class already. "email_mismatch": it has become one for its address alone. */
  result: "valid" | "invalid" | "email_mismatch" | "added";
  class?: Pick<ClassInfo, "class_id" | "name">;
  /** Absent if their account is gone. */
  inviter?: { display_name: string };
}

/** GET /api/org/get_all_org_teachers */
export interface SchoolTeachers {
  teachers: SchoolTeacherRecord[];
  /** By the id of the class. */
  classes_map: Record<string, { class_name: string }>;
}

interface SchoolTeacherRecord {
  person_id: string;
  first_name: string;
  last_name: string;
  email?: string;
  teaches_ids: string[];
}

/** POST /api/org/add_teacher_to_class and /api/class/remove_teacher */
export interface ClassTeacherChange {
  class: Pick<ClassInfo, "class_id" | "name" | "teachers">;
  /** With the classes that they teach now; absent for an account that is gone. */
  teacher?: ClassTeacher & { teaches_ids: string[] };
}

/** A class's own blog, as its teachers change it. */
export interface ClassBlog {
  id: string;
  name: string;
  /** The last part of its address. */
  subdomain: string;
  url: string;
  description: string;
  header_image_url?: string;
  password_enabled: boolean;
  password?: string;
  show_folders: boolean;
  comments_enabled: boolean;
}

/** GET /api/class/blog/subdomain_available */
export interface SubdomainCheck {
  available: boolean;
  message?: string;
  /** What stands before it in the blog's address. */
  url_prefix: string;
}

/** A blog that a class may connect to, or is connected to. */
export type FoundBlog = Pick<ClassBlog, "id" | "name" | "description" | "url">;

/** GET /api/class/connected_blogs/list */
export interface ConnectedBlogs {
  connected_blogs: RecordList<Pick<ClassBlog, "id" | "name">>;
}

/** Error codes of blogs that pages answer with more than an alert. */
export const BLOG_ERRORS = {
  /** The password has changed since the class connected to the blog. */
  passwordChanged: 705,
  passwordNeeded: 706,
} as const;
