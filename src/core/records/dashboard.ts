import type { AuthUser, RecordList } from "./account";
import type { ObjectCreationLimits } from "./creation_limits";
import type { ClassInfo } from "./class_info";
import type { SchoolRecord, TaughtSchool } from "./school";

export type SettingPermission = "editable" | "readonly" | "hidden";

/** What a person may do with each of their account settings. */
export type AccountSettingsPermissions = Record<AccountSetting, SettingPermission>;

export type AccountSetting =
  | "display_name"
  | "first_name"
  | "last_name"
  | "email"
  | "password"
  | "phone"
  | "icon"
  | "theme"
  | "school_record"
  | "email_notifications"
  | "push_notifications"
  | "sms_notifications"
  | "product_updates"
  | "parent_notification_settings"
  | "manage_archived_classes"
  | "app_two_factor_authentication"
  | "email_two_factor_authentication"
  | "archive_download"
  | "teacher_archive_download";

/** The consents that a country's law may ask for. */
export interface DataProtections {
  tos_and_privacy_policy?: boolean;
  parental_consent?: boolean;
}

/** Unread numbers of a class, for those who teach it. */
export interface TeacherClassCounts {
  notification_count: number;
  unapproved_item_count: number;
  unapproved_parent_count: number;
}

export interface StudentClassCounts {
  notification_count: number;
  assigned_prompt_count: number;
}

export interface ParentCounts {
  notification_count: number;
  /** By the id of a child or of a class. */
  unseen_item_count: Record<string, number>;
}

interface AnyDashboard {
  server_urls: { temp_video_url: string };
  object_creation_limits: ObjectCreationLimits;
  feature_flags: Record<string, unknown>;
}

interface PersonDashboard extends AnyDashboard {
  is_single_use: boolean;
  permissions: Record<string, unknown>;
  account_settings_config: AccountSettingsPermissions;
  nux_flags: string[];
}

export interface ParentDashboard extends PersonDashboard {
  parent: AuthUser;
  parent_notification_count: ParentCounts;
}

export interface TeacherDashboard extends PersonDashboard {
  teacher: AuthUser & { has_sent_invites: boolean };
  teacher_notification_count: Record<string, TeacherClassCounts>;
  /** A film of the school's own. */
  teacher_onboarding_info?: { video_src: string; poster_src: string };
  can_generate_home_student_login_codes: boolean;
  current_school: SchoolRecord | null;
  teaches_orgs: RecordList<TaughtSchool>;
  writable_prompt_library_audiences: RecordList<string>;
  /** Present when consents are still missing. */
  data_protections?: DataProtections;
}

export interface StudentDashboard extends PersonDashboard {
  student: AuthUser;
  student_notification_count: Record<string, StudentClassCounts>;
  student_sign_in_mode_v2: string;
}

/** A device that a whole class shares, before a student has picked their name. */
export interface ClassDashboard extends AnyDashboard {
  class: ClassInfo;
}

export interface OrgAdminDashboard extends PersonDashboard {
  org_admin: AuthUser;
  can_generate_home_student_login_codes: boolean;
  data_protections?: DataProtections;
}
