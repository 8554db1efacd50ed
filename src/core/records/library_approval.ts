import type { RecordList } from "./account";
import type { Activity, ActivityAuthor } from "./activity";

// What Kivora's editors do for the activity library.

/** An activity that a teacher has offered to the community. Dates are seconds since 1970. */
export interface Submission extends Activity {
  /** Only what was looked at is approved or rejected. */
  version: number;
  author?: ActivityAuthor & { email?: string };
  submission_date: number;
  /** From 0 to 5 stars. */
  submission_review_rating?: number;
  submission_review_date?: number;
  submission_reviewer?: { person_id: string; email?: string };
  submission_rejection_codes: RecordList<string>;
  submission_rejection_custom_reason?: string;
  is_test_prompt: boolean;
  /** Separated by spaces; one that holds a space stands in double quotes. */
  search_keywords?: string;
}

/** GET /api/admin/prompt_library/approval/queue, GET /api/admin/prompt_library/rejected */
export interface SubmissionPage {
  total_prompts_count: number;
  prompts: RecordList<Submission>;
}

/** POST /api/admin/prompt_library/approval/bulk_approve_prompts: those that weren't approved */
export interface BulkApproval {
  errors: { prompt_info: { prompt_id: string; prompt_title: string } }[];
}

/** Where the library has pages of its own. Teachers use "prod". */
export const LIBRARY_ENVIRONMENTS = ["prod", "beta", "dev_and_qa", "testing"] as const;
export type LibraryEnvironment = (typeof LIBRARY_ENVIRONMENTS)[number];

/** The service changes the pages of all teachers only for a request that says so. */
export const PUSH_CONFIRMATION = "Replace all library pages of production by those of beta";

/** GET /api/admin/check_promo_suppression. Dates are seconds since 1970. */
export interface InvitePause {
  /** After an approval. */
  is_item_suppressed: boolean;
  item_approval_suppressed_until: number | null;
  item_approval_decline_count: number;
  /** After an activity was assigned. */
  is_activity_suppressed: boolean;
  activity_suppressed_until: number | null;
  activity_decline_count: number;
  banner_suppressed_until: number | null;
  school_selection_banner_suppressed: number | null;
}
