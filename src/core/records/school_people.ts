import type { ClassSummary, RecordList } from "./account";
import type { OrgInfo } from "./school";

/** What administrators exchange with the service to bring people into their school. */

/** Between the ids or addresses of several teachers in one parameter. */
export const TEACHER_SEPARATOR = ":::";

/** Somebody whom the school doesn't list yet. Of those who never named it, it learns no more than this. */
export interface OutsideTeacher {
  person_id: string;
  email: string;
  teaches_ids: string[];
  /** Schools of the same district that list them. */
  org_teaches_orgs_ids: string[];
}

export interface SchoolTeacherInfo extends OutsideTeacher {
  first_name: string;
  last_name: string;
  display_name: string;
}

/** POST /api/org/create_org_teacher */
export type NewTeacherReply =
  | { teacher_obj: SchoolTeacherInfo; move_existing_teacher?: undefined }
  /** The address has an account already. Nothing has happened to it yet. */
  | { teacher_obj: OutsideTeacher; move_existing_teacher: true };

/** A teacher who has named the school as theirs, which doesn't list them. */
export interface PendingTeacher extends SchoolTeacherInfo {
  teaches: RecordList<{ name: string; grade_level: string }>;
}

/** GET /api/org/get_bulk_teacher_transfer_summary: what a transfer of these addresses would do. */
export interface TransferSummary {
  teachers_to_be_added_to_first_org: OutsideTeacher[];
  teachers_to_be_added_to_subsequent_org: OutsideTeacher[];
  teachers_to_be_added_to_subsequent_org_blocked: OutsideTeacher[];
  teachers_with_valid_domain_already_in_org: OutsideTeacher[];
  teachers_without_valid_domain: string[];
  teachers_without_valid_domain_with_no_account: string[];
  teachers_emails_with_no_account: string[];
  /** Accounts of family members and students. */
  emails_of_others: string[];
  /** Nobody has shown yet that these addresses are theirs. */
  unconfirmed_emails: string[];
}

/** POST /api/org/bulk_transfer_teachers_into_org */
export interface TransferReply {
  org: OrgInfo;
}

/** A class that lost its last teacher, so that the administrator took over. */
export interface OrphanedClass extends ClassSummary {
  /** Posts of the last month. */
  recent_item_count: number;
}

/** GET /api/org/get_teacher_removal_summary: what the removal of a teacher would do. */
export interface TeacherRemoval {
  /** Of this school. */
  class_count: number;
  /** The names of those in which codes and invitations would end. */
  classes_in_need: string[];
}

/** POST /api/org/remove_teacher_from_school_and_classes */
export interface RemovedTeacher {
  classes: RecordList<ClassSummary>;
  admin_classes: OrphanedClass[];
}

/** GET /api/org/all_students: enough to find somebody among thousands. */
export interface ListedStudent {
  person_id: string;
  first_name: string;
  last_name: string;
  display_name: string;
  org_person_id: string | null;
  archive_date: number | null;
}
