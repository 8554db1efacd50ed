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
}
