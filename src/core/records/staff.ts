import type { RecordList } from "./account";

/** What the service tells Kivora's own staff. */

export interface Contact {
  display_name?: string;
  email?: string;
}

/** GET /api/admin/dashboard */
export interface ActiveClassPage {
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
