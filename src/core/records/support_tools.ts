/** What the support tools of Kivora's staff exchange with the service. */

/** Between the entries of a list that was typed one on a line. */
export const LINE_SEPARATOR = "\t\t";

/** GET /api/org/remove_child_tool */
export interface FamilyAccount {
  parent: { id: string; name: string; email: string };
  children: { id: string; name: string; class_list: { class_name: string }[] }[];
}

/** GET /api/admin/tool/lookup_pending_parent */
export interface PendingParent {
  parent_obj: { person_id: string; display_name: string; email?: string };
  pending_list: {
    class_id: string;
    class_name: string;
    sign_up_child_id: string;
    sign_up_child_name: string;
  }[];
}

/** In seconds. */
export interface AmbassadorDates {
  last_ambassador_training_date?: number;
  became_ambassador_on?: number;
  ambassador_application_received_date?: number;
  first_became_ambassador_date?: number;
}

export interface AmbassadorCandidate extends AmbassadorDates {
  name: string;
  email: string;
  /** Only teachers can be ambassadors. */
  person_obj_is_valid: boolean;
  person_is_ambassador: boolean;
}

/** GET /api/admin/util/get_bulk_ambassador_summary, by the person's id */
export interface AmbassadorSummary {
  results: { person_dict: Record<string, AmbassadorCandidate> };
}

/** POST /api/admin/util/bulk_edit_ambassador_status, by the person's id */
export interface AmbassadorUpdate {
  result: Record<string, AmbassadorDates & { name: string; is_ambassador: boolean }>;
}

/** GET /api/admin/util/get_bulk_teacher_transfer_summary */
export interface TeacherTransfer {
  org: { org_id: string; name: string; valid_domains: string[] };
  /** By the person's id. */
  results: Record<string, { email: string; name: string; current_orgs: string[]; num_classes: number }>;
  /** Those that no teacher has. */
  unknown_emails: string[];
}

/** GET /api/admin/tool/get_delete_all_skills_info */
export interface SkillsDeletion {
  num_items_affected_by_bulk_skills_delete: number;
  num_skills_to_delete: number;
}

/** GET /api/admin/tool/get_orgs_stuck_in_import answers a list of them. */
export interface StuckSchool {
  name: string;
  org_id: string;
  import_type: string;
  import_status_code: string;
  import_status_date: string;
}

export interface SyncingDistrict {
  name: string;
  district_id: string;
  clever_sync_status_code: string;
  /** In seconds. */
  clever_sync_status_timestamp: number;
}

export interface SyncingSchool {
  name: string;
  org_id: string;
  rostering_sync_status_code: string;
  /** In seconds. */
  rostering_sync_status_timestamp: number;
}

/** POST /api/admin/tool/reset_roster_sync_status tells of the kind that was reset. */
export interface SyncLists {
  districts: SyncingDistrict[] | null;
  orgs: SyncingSchool[] | null;
}

/** GET /api/district/get_failed_clever_event_objects: the ids that the roster's provider gives them */
export type RosterObjects = Record<
  "students" | "teachers" | "schooladmins" | "families" | "sections" | "schools",
  string[]
>;
