/** What a school changes by file. */
export type BulkUpdateModelType =
  | "skill"
  | "class"
  | "teacher"
  | "student"
  | "family"
  | "lesson_restrictions";

/** The addresses that a school's screens lead to, as the flag "org-dashboard-links" holds them. */
export interface SchoolLinks {
  addAdditionalAdminsLink: string;
  addExistingTeachersLink: string;
  addSkillsHelpLink: string;
  adminHelpCenter: string;
  adminLandingPageLink: string;
  analyticsHelpLink: string;
  bulkUpdateHelpLink: string;
  classLinkHelpLink: string;
  classRostersHelpLink: string;
  cleverHelpLink: string;
  connectFamiliesHelpLink: string;
  helpCenterLink: string;
  invalidCsvSupportLink: string;
  skillsVideoLink: string;
  skillsWebinarLink: string;
  supportEmail: string;
  blankExcelCSVTemplateUrls: Record<BulkUpdateModelType, string>;
  blankGoogleSheetCSVTemplateUrls: Record<BulkUpdateModelType, string>;
}

/** One thing to know about a row of the file. */
export interface BulkUpdateDetail {
  row?: number;
  /** The column. */
  field?: string;
  message: string;
  /** Leads a warning. */
  warning_message?: string;
  /** Names the record that changes. */
  object_name?: string;
}

/** What an import would do. */
export interface BulkUpdateArtifact {
  counts: Partial<Record<"error" | "warnings" | "created" | "updated" | "deleted", number>>;
  errors: { details?: BulkUpdateDetail[] };
  warnings: { details?: BulkUpdateDetail[] };
  updates?: {
    details?: BulkUpdateDetail[];
    /** Their ids. */
    reassigned_teachers?: string[];
    reassigned_students?: string[];
  };
}

/** The code of a refusal because another import changes the school just now. */
export const IMPORT_RUNS = 1020;

/** The message of an error with this beginning speaks of the whole file. */
export const UNREADABLE_CSV = "Unable to read CSV";

/** What a preview's `param` holds as JSON. */
export interface BulkUpdateParam {
  /** Names the file when its changes are to be made. */
  raw_csv_s3_key: string;
  csv_type: string;
  auth_user_id: string;
  auth_user_email: string;
}

/** POST /api/org/upload_bulk_updater_csv */
export interface BulkUpdateUpload {
  result: { task_info_id: string; polling_interval: number; csv_s3_id: string };
}
