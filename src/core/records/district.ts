import type { RecordList } from "./account";

/** Somebody whom the administrators of a district have looked for: GET /api/district/look_up_user */
export interface LookedUpUser {
  is_district_admin: boolean;
  display_name: string;
  email: string;
  person_id: string;
  clever_ids: string[];
  classlink_ids: string[];
  /** As it is read; empty for those who haven't come lately. */
  last_seen_time: string;
  num_times_seen_28d: number;
  schools: LookedUpSchool[];
}

type Named = { id: string; name: string }[];

export interface LookedUpSchool {
  id: string;
  name: string;
  roles: string[];
  student_id?: string;
  /** Absent for those to whom it can't apply. */
  teaches?: Named;
  attends?: Named;
  children?: Named;
  families?: Named;
}

/** GET /api/district/dashboard_stats */
export interface DistrictStats {
  num_7d_active_students: number;
  num_28d_active_students: number;
}

/** A student whom the school knows by no id of its own. */
export interface UnknownStudent {
  person_id: string;
  display_name: string;
  email?: string;
  profile_photo_url?: string;
  attends: RecordList<{ class_id: string; name: string }>;
  archived_attends: RecordList<{ class_id: string; name: string }>;
  parents: RecordList<{ display_name: string }>;
}

/** GET /api/org/unknown_student_list */
export interface UnknownStudentPage {
  student_count: number;
  max_count: number;
  class_list: { class_id: string; class_name: string }[];
  students: RecordList<UnknownStudent>;
}
