import type { RecordList } from "./account";
import type { ClassSetup } from "./class_info";

/** What the service tells Kivora's own staff. */

export interface Contact {
  display_name?: string;
  email?: string;
}

/** GET /api/admin/dashboard */
export interface ActiveClassPage {
  /** So many can be paged through. */
  total: number;
  top_classes: {
    /** Posts since the date that was asked for. */
    count: number;
    obj: {
      class_id: string;
      name: string;
      num_students: number;
      num_with_access: number;
      teachers: RecordList<Contact>;
    };
  }[];
}

/** A change of 0.1 means ten per cent more than a week before. */
interface Trend {
  value: number;
  wow: number;
}

export interface ClassCounts {
  count: number;
  wow: number;
  became_active: number;
  remained_active: number;
  churned: number;
}

/** GET /api/admin/dashboard/stats */
export interface StatisticsSummary {
  stats: {
    info: { end_date: string; date_run: string };
    summary_stats: {
      classes_34w_active: { counts: ClassCounts };
      classes_34w_parent_active: { counts: ClassCounts };
      percent_34w_parent_active: Trend;
    };
    new_obj_d7_stats: Record<"d7_new_teachers" | "d7_new_parents" | "d7_new_items", Trend>;
  };
  raw_stats: string;
}

export interface Growth {
  num_total: number;
  num_became_active: number;
  num_remained_active: number;
  num_churned: number;
}

export interface WeeklyCount {
  cur_val: number;
  wow: number;
}

export type WeeklyCountName =
  | "num_engaged_classes"
  | "num_engaged_classes_with_parents"
  | "num_new_teachers_7d"
  | "num_new_parents_7d"
  | "num_new_items_7d"
  | "active_teachers_28d"
  | "active_parents_28d"
  | "num_active_students_28d"
  | "teacher_satisfaction_score_28d"
  | "parent_satisfaction_score_28d"
  | "admin_satisfaction_score_28d";

/** GET /api/admin/dashboard/stats2 */
export interface DailyStatistics {
  date: string;
  date_run: string;
  dod_class_growth: Record<"engaged_classes" | "engaged_classes_with_parents", Growth>;
  dod_people_growth: Record<"active_teachers_28d" | "active_parents_28d", Growth>;
  wow_counts: Record<WeeklyCountName, WeeklyCount>;
}

export interface StaffDistrict {
  district_id: string;
  name: string;
  admins: RecordList<Contact>;
  high_value: boolean;
  /** Seconds since 1970. */
  create_date_timestamp: number;
  is_lti_enabled: boolean;
}

/** GET /api/admin/districts_dashboard */
export interface StaffDistrictPage {
  districts: RecordList<StaffDistrict>;
  hits_count: number;
}

/** POST /api/admin/util/lookup_user, GET /api/support/get_user_data. Further fields are shown as they come. */
export interface UserRecord {
  person_info: {
    _dy_person_id: string;
    _dy_display_name: string;
    _dy_email?: string;
    /** "google", "clever", "classlink", or "kivora" for a password of Kivora's own. */
    _dy_account_type: string;
    /** Mails came back. */
    _dy_email_undeliverable?: boolean;
    _dy_mobile_number?: string;
    /** Seconds since 1970. */
    _dy_create_date?: number;
    _dy_variation_id: string;
    _dy_district_admin_districts?: string[];
    _dy_org_admin_orgs?: string[];
    [field: string]: unknown;
  };
  ios_tokens: string[];
  android_tokens: string[];
  multiple_users_found?: undefined;
  [section: string]: unknown;
}

/** The ids, where several people match. */
export interface SeveralUsers {
  multiple_users_found: string[];
}

/** GET /api/admin/util/lookup_persons_name, GET /api/support/lookup_persons_name */
export interface FoundPerson {
  person_id: string;
  first_name: string;
  last_name: string;
  display_name: string;
  email?: string;
  access_to_classes_ids: string[];
  children_ids: string[];
  last_seen_country?: string;
  /** For staff. */
  roles?: string[];
  /** For support. */
  roles_string?: string;
}

/** GET /api/admin/util/lookup_variation_id */
export interface VariationPerson extends FoundPerson {
  variation_id: string;
  feature_flags: { name: string; variation: string }[];
}

export interface SupportPerson extends Contact {
  person_id: string;
}

interface SupportSkill {
  display_name: string;
  grade_level: string;
  subject?: string;
  category?: string;
  description?: string;
}

/** GET /api/support/get_class_data */
export interface SupportClassData {
  class_data: ClassSetup & {
    teachers: RecordList<SupportPerson>;
    students: RecordList<SupportPerson>;
    access_to_class: RecordList<SupportPerson>;
    pending_family_member_approvals: RecordList<{ family_member: SupportPerson; student: SupportPerson }>;
  };
  blog_data: {
    show_folders: boolean;
    comments_enabled: boolean;
    password_enabled: boolean;
    name: string;
    description: string;
  } | null;
  connected_blogs: { class_id: string; name: string }[];
  conversations: { conversation_id: string; replies_enabled: boolean; participants: SupportPerson[] }[];
  folders: { id: string; name: string; icon_url?: string; color: string; count: number }[];
  skills_data: Record<"active" | "archived", (SupportSkill & { skill_id: string })[]>;
}

/** What only Kivora's staff know of a school. */
export interface StaffSchoolNote {
  org_id: string;
  high_value: boolean;
  internal_note: string;
}

export interface StaffSchool extends StaffSchoolNote {
  name: string;
  admins: RecordList<Contact>;
  /** From 0 to 1: those with a post in the last four weeks. */
  approx_percent_engaged_students: number;
  approx_engaged_students: number;
  approx_num_students: number;
  approx_total_classes: number;
  /** Seconds since 1970. */
  create_date_timestamp: number;
  approx_28d_items: number;
  approx_num_parents: number;
  approx_28d_parent_visits: number;
}

/** GET /api/admin/schools_dashboard. The figures are about all schools, whatever was searched. */
export interface StaffSchoolPage {
  schools: StaffSchool[];
  hits_count: number;
  school_count: number;
  /** From 0 to 1. */
  percent_engaged_schools: number;
  num_schools_over_fifty_percent_engagement: number;
  num_schools_between_49_and_20_percent_engagement: number;
  num_schools_under_20_percent_engagement: number;
  num_schools_with_no_roster_import: number;
}

export type SurveyType = "satisfaction" | "nps";

export interface SurveyAnswer {
  survey_id: string;
  user_id: string;
  user_role: string;
  score: number;
  comment: string;
  /** The first is for how many days they had been with Kivora. */
  tags: string[];
  /** Seconds since 1970. */
  response_date: number;
}

type SurveyScore = `${"teacher" | "parent" | "org_admin"}_satisfaction_score_28d_${"initial" | "rolling"}`;
export type SurveyScores = Record<SurveyScore, number>;

/** GET /api/admin/survey_dashboard */
export interface SurveyPage {
  surveys: SurveyAnswer[];
  survey_count: number;
  /** From 0 to 1, of all who are asked. */
  response_rate: number;
  /** Only when they were asked for. */
  satisfaction_survey_stats?: SurveyScores;
}
