import type { RecordList } from "./account";
import type { CalendarDayCount } from "./item";

/** A class blog as everybody may read it. */
export interface BlogRecord {
  id: string;
  name: string;
  /** The last part of its address. */
  subdomain: string;
  /** Without a slash at its end. */
  url: string;
  /** May hold links. */
  description: string;
  header_image_url?: string;
  /** Whether posts can be narrowed to a folder. */
  show_folders: boolean;
  /** Whether it says whose work a post is. */
  show_student_names: boolean;
  comments_enabled: boolean;
  num_visits: number;
}

/** Somebody whose posts are on the blog. */
export interface BlogStudent {
  id: string;
  /** The first name alone. */
  name: string;
  count: number;
  profile_photo_url?: string;
}

export interface BlogFolder {
  id: string;
  name: string;
  color: string;
  count: number;
}

/** GET /api/class/blog/public/get_dashboard_info */
export interface BlogDashboardReply {
  blog: BlogRecord;
  class_tags: RecordList<BlogFolder>;
  class_students: RecordList<BlogStudent>;
  item_count: number;
}

/** GET /api/class/blog/public/students_filter */
export interface BlogStudentsReply {
  students: RecordList<BlogStudent>;
  item_count: number;
}

/** GET /api/class/blog/public/tags_filter */
export interface BlogFoldersReply {
  tags: RecordList<BlogFolder>;
}

/** GET /api/class/blog/public/calendar_count: only days with posts, in order. */
export interface BlogCalendarReply {
  counts: RecordList<CalendarDayCount>;
}

/** POST /api/class/blog/public/check_password */
export interface BlogPasswordReply {
  is_valid: boolean;
  /** Opens the blog until its password changes. */
  blog_token?: string;
  error_message?: string;
}

/** GET /api/class/blog/public/qr_code */
export interface BlogQrCodeReply {
  qr_code_url: string;
}
