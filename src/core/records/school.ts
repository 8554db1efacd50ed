import type { RecordList } from "./account";
import type { ClassTeacher } from "./class_info";

/** A school as the directory of all schools lists it. */
export interface SchoolRecord {
  school_record_id: string;
  name: string;
  street?: string;
  city?: string;
  state?: string;
  zip?: string;
  country: string;
  normalized_state?: string;
  normalized_country: string;
  teacher_count: number;
  is_closed: boolean;
  /** The school's account at Kivora, when it has one. */
  org_id: string | null;
  /** Of the school's people, for Kivora's staff. */
  email_domains?: string[];
  /** Some of those who let themselves be found, where a single school is asked for. */
  sample_teachers?: RecordList<{ display_name: string }>;
  sample_ambassadors?: RecordList<{ display_name: string }>;
}

export interface OrgSummary {
  org_id: string;
  name: string;
  district_id: string | null;
  /** Teachers may see what their students posted in earlier years. */
  teacher_historic_data_access: boolean;
}

/** One at which somebody teaches. */
export interface TaughtSchool extends OrgSummary {
  /** They belong to it, and don't just help in one of its classes: what they make there is the school's. */
  is_own: boolean;
}

export interface SchoolAdministrator extends ClassTeacher {
  /** Running classes whose last teacher has left, and which they leave again with their place. Administrators alone read this. */
  classes_taken_over?: string[];
}

/** GET /api/org/info */
export interface OrgInfo extends OrgSummary {
  country: string;
  school_record?: SchoolRecord;
  admins: RecordList<SchoolAdministrator>;
  admin_ids: string[];
  teacher_count: number;
  student_count: number;
  create_date_timestamp: number;
  owner_dict: { account_owner_name: string; account_owner_email: string };
  valid_domains: string[];
  trusted_ips: string[];
  default_class_settings: SchoolDefaults;
  /** Whom each role may start conversations with; the locked ones are the district's choice. */
  students_can_msg_enum: string;
  families_can_msg_enum: string;
  teachers_can_msg_students_enum: string;
  teachers_can_msg_families_enum: string;
  teachers_can_msg_teachers_admins_enum: string;
  admins_can_msg_enum: string;
  locked_settings: string[];
  integration_type?: string;
  clever_ids: string[];
  classlink_ids: string[];
  import_status_code: string;
  import_status_timestamp: number;
  skills_import_status_code: string;
  bulk_archive_in_progress: boolean;
  hidden_pending_teacher_ids: string[];
  messaging_gc_enabled: boolean;
  messaging_gc_unavailable: boolean;
  migration_to_gc_requested: boolean;
  lesson_restriction_controls_enabled: boolean;
  allow_home_student_login_code_generation: boolean;
  /** Where the school's data lies, and how that is called. */
  data_region: string;
  data_region_pretty: string;
  /** "completed" once it has moved there; any other word while it moves. */
  data_region_migration_status?: string;
  feature_flags: Record<string, unknown>;
  /** What Kivora's staff keep about the school for each other. Nobody else gets it, nor what follows. */
  internal_note?: string;
  high_value?: boolean;
  salesforce_id?: string;
  district_name?: string;
  classlink_sourced_ids?: string[];
}

/** GET /api/district/info */
export interface DistrictInfo {
  district_id: string;
  name: string;
  /** Connected to Clever. The connection's token itself goes to nobody. */
  has_token: boolean;
  classlink_tenant_id: string | null;
  /** "clever" or "classlink", where a roster fills the schools. */
  integration_type?: string;
  clever_sync_status_code: string;
  /** No school syncs at night. */
  clever_sync_paused: boolean;
  /** Seconds: when the code was last set. */
  clever_sync_status_timestamp?: number;
  is_lti_enabled: boolean;
  /** The learning platforms it is connected to, as "issuer:::client id"; the newest first. */
  lms_issuer_client_ids?: string[];
  show_zendesk_chat_widget: boolean;
  admins: RecordList<{ person_id: string; first_name: string; last_name: string; email: string }>;
  schools: RecordList<{ org_id: string; name: string; is_active: boolean }>;
  admin_ids: string[];
  is_test: boolean;
  is_combined_district: boolean;
  high_value: boolean;
}

/** GET /api/app/location_data */
export interface LocationData {
  /** "UK" stands for the United Kingdom. */
  supported_countries: { code: string; name: string; aliases?: string[] }[];
  language_to_country: Record<string, string>;
  supported_regions: Record<string, Record<string, string>>;
  region_proper_names: Record<string, string>;
  data_protection_countries: string[];
  is_google_analytics_blocked_country: boolean;
}

/** What a school decides for all its classes and accounts. What is absent, teachers and users decide. */
export interface SchoolDefaults {
  approved_items_visible_to_class?: boolean;
  student_likes_enabled?: boolean;
  student_comments_enabled?: boolean;
  student_editing_enabled?: boolean;
  parent_access_enabled?: boolean;
  parent_sharing_enabled?: boolean;
  summary_skill_enabled?: boolean;
  rating_scale?: number;
  /** Roles, joined with commas, that need a code from a mail to sign in. */
  auth_email_2fa_required_roles?: string;
  /** Roles that may not sign in with a password. */
  sso_required_roles?: string;
}
