import type { OrgInfo } from "./school";

/** What is wrong with a roster, each kind with the addresses, ids or classes that it concerns. Only what there is. */
export interface RosterErrors {
  teacher_emails_with_invalid_domains?: string[];
  existing_teachers_in_different_org?: string[];
  /** Accounts of family members and students. */
  teacher_emails_of_others?: string[];
  unconfirmed_teacher_emails?: string[];
  classes_with_too_many_students?: string[];
  classes_with_too_many_teachers?: string[];
  too_many_classes?: true;
  classes_with_too_many_sign_in_modes?: string[];
  classes_where_teacher_is_student?: string[];
  teachers_with_too_many_classes?: string[];
  students_missing_email?: string[];
  students_missing_password?: string[];
  non_email_students_with_passwords?: string[];
  students_with_multiple_passwords?: string[];
  students_with_multiple_emails?: string[];
  students_with_google_and_email_accounts?: string[];
  students_with_short_password?: string[];
  students_with_invalid_password?: string[];
  students_with_reused_password?: string[];
  students_with_known_password?: string[];
  students_with_bad_password?: string[];
  /** By the address: the ids of those who share it. */
  students_with_same_email?: Record<string, string[]>;
  students_with_invalid_emails?: string[];
}

interface RosterWarnings {
  existing_teachers_in_different_org: string[];
  new_teachers_to_be_added_warnings: string[];
  /** By the student's id. */
  students_with_multiple_names: Record<string, string[]>;
  students_reusing_email_and_overwriting_id: {
    email: string;
    current_student_id: string | null;
    new_student_id: string;
  }[];
  /** Somebody else signs in with it, who is no student of the school. */
  students_with_emails_of_others: { student_id: string; email: string }[];
  /** Whom the school knows by this ID or address is called something else: perhaps a cell has slipped. */
  students_with_other_names: { student_id: string; name: string; current_name: string }[];
  /** The school has others who are called the same. Those who have no ID yet can get the file's. */
  new_students_with_known_names: { student_id: string; name: string; lacks_id: boolean }[];
  num_students_to_archive: number;
}

export interface RosterClass {
  class_name: string;
  student_sign_in_mode: string;
  teachers: string[];
  students: { name: string; status: string }[];
  /** One of the teachers has a class of this name. */
  exists_already?: boolean;
  /** As the file calls it, where Kivora has no such grade level. */
  unknown_grade?: string;
  errors: { repeated_student_ids: string[] };
}

/** What an import would do, as POST /api/org/upload_org answers with `dry_run`. */
export interface RosterDryRunReport {
  new_classes: number;
  new_teachers: number;
  existing_teachers: number;
  new_students: number;
  existing_students: number;
  class_data: Record<string, RosterClass>;
  errors: RosterErrors;
  warnings: RosterWarnings;
  /** The import sends it along: once it would do something else, somebody has to look at the report again. */
  report_key: string;
}

/** POST /api/org/upload_skills_csv */
export interface SkillsUpload {
  csv_s3_id: string;
  counts: { num_new_skills: number; num_updated_skills: number };
  errors: string[];
}

/** The school once an import has begun. */
export interface ImportStarted {
  org: OrgInfo;
}
