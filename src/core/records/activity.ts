import type { RecordList } from "./account";
import type { WordField } from "./activity_fields";
import type {
  ActivityLibraryAudience,
  ActivityLibrarySubmissionStatus,
  ActivityResponseStatus,
  ActivityState,
} from "./enums";
import type { ItemRecord } from "./item";

// The service calls activities "prompts". Lists of records come wrapped in `objects`, lists of plain texts mostly bare;
// dates are seconds since 1970.

/** What somebody may do with an activity. Without a record: nothing. */
export type ActivityPermissions = Partial<
  Record<
    | "can_edit"
    | "can_copy_edit"
    | "can_delete"
    | "can_archive"
    | "can_unarchive"
    | "can_pin"
    | "can_unpin"
    | "can_print"
    | "can_add_to_collection"
    | "can_remove_from_personal_library"
    | "can_remove_from_org_library"
    | "can_share_to_org_library"
    | "can_submit_to_community_library"
    | "can_get_share_link",
    boolean
  >
>;

/** A lesson holds others; students work on its activities and read its instructions. */
export type LessonType = "lesson_container" | "lesson_activity" | "lesson_instruction";

export interface SubjectKeyword {
  display_name: string;
  keyword: string;
}

export interface ActivityAuthor {
  person_id: string;
  display_name: string;
  first_name?: string;
  last_name?: string;
  profile_photo_url?: string;
}

/** An activity, in a library or as the copy of one class. Each reply carries what its screen needs. */
export interface Activity extends Partial<Record<WordField, string>>, EditorialTexts {
  prompt_id: string;
  class_id?: string;
  /** The notes are by Kivora's editors, and not as a teacher has typed them. */
  has_markdown_notes?: boolean;
  audio_instructions_url?: string;
  audio_instructions_duration?: number;
  example_item_id?: string | null;
  example_item?: ItemRecord | null;
  /** Students answer on top of it. */
  template_item_id?: string | null;
  template_item?: ItemRecord | null;
  /** Its picture stands for the activity. */
  preview_item?: ItemRecord | null;

  state?: ActivityState;
  /** Of a copy that was just made to be changed: the activity that it was made of. */
  copy_of?: string;
  is_draft?: boolean | null;
  publish_date?: number;
  /** Null means now. */
  scheduled_publish_date?: number | null;
  due_date?: number | null;
  pin_date?: number | null;
  is_pinned?: boolean;
  permissions?: ActivityPermissions;

  assigned_to_entire_class?: boolean;
  assignee_ids?: RecordList<string> | null;
  assignees?: RecordList<{ person_id: string }>;
  tags?: RecordList<{ tag_id: string; tag_name: string }>;
  /** Classes of others don't get what is a colleague's own. */
  skills?: RecordList<{ id: string; name?: string; is_of_colleague?: boolean }>;
  class?: { name: string; num_students: number };
  /** Its students and dates are managed in the learning platform. */
  is_from_lms_session?: boolean;

  /* For teachers */
  approved_response_count?: number;
  unapproved_response_count?: number;
  draft_response_count?: number;
  assignees_without_response_count?: number;
  respondents?: RecordList<{ person_id: string }>;

  /** Of the signed-in student; the first is opened again. */
  draft_response_item_ids?: string[];

  grade_levels?: string[] | null;
  display_keywords?: RecordList<string>;
  subjects?: RecordList<SubjectKeyword>;
  library_audiences?: RecordList<ActivityLibraryAudience>;
  orgs_shared_with?: string[];
  districts_shared_with?: string[];
  shared_org_names?: string[];
  shared_district_names?: string[];
  community_submission_status?: ActivityLibrarySubmissionStatus;
  can_show_contribute_banner?: boolean;
  /** Those of the signed-in teacher that hold it. */
  collections?: RecordList<ActivityCollection>;
  public_display_name?: string;
  public_profile_photo_url?: string;
  public_profile_page_path?: string;
  /** Whose activity the signed-in teacher has saved: it is theirs now, but not by them. */
  received_from_person?: { display_name: string; profile_photo_url?: string };
  duplicate_prompts_approximate_count?: number;

  author_id?: string;
  author?: ActivityAuthor;

  lesson_type?: LessonType;
  /** Of a lesson, in order. */
  contained_prompt_ids?: string[];
  /** What each of them was copied from. Only its owner learns it. */
  contained_source_ids?: (string | null)[];
  container_prompt_id?: string;
  /** Of a class's copy. */
  source_lesson_prompt_id?: string;
}

/** A student to whom an activity is assigned, with their answers; screens show the first. */
export interface ActivityAssignee {
  identifier: string;
  person_id: string;
  display_name: string;
  profile_photo_url?: string;
  response_status: ActivityResponseStatus;
  responses: RecordList<ItemRecord>;
}

export interface ActivityCollection {
  prompt_collection_id: string;
  name: string;
  description?: string;
  theme?: { theme_id: string; name?: string; color?: string };
  web_card_image_url?: string;
  web_banner_image_url?: string;
  mobile_card_image_url?: string;
  mobile_banner_image_url?: string;
  implementation_resources?: {
    resources: { title: string; description: string; cta: string; thumbnail: string; url: string }[];
  };
  prompt_ids?: RecordList<string>;
  prompt_count?: number;
  prompts?: RecordList<Activity>;
  /** Headings between the activities; `index` is the first one below each. */
  editorial_sections_json?: {
    sections: { section_name: string; section_description: string; index: number }[];
  };
}

export interface PublicProfile {
  /** "pub." and the id of the person. */
  public_profile_id: string;
  display_name: string;
  description?: string;
  theme?: { theme_id: string; name?: string; color?: string };
  profile_photo_url?: string;
}

export const LIBRARY_TABS = {
  community: "community_prod",
  my_library: "same_author",
  school: "same_org",
  my_profile: "my_profile",
  /** Kivora's own lessons. */
  kivora: "paid_content",
} as const;
export type LibraryTabId = (typeof LIBRARY_TABS)[keyof typeof LIBRARY_TABS];

export interface LibraryTab {
  id: LibraryTabId;
  display_name: string;
  /** On small screens. */
  mobile_display_name: string;
  /** Below "pages/activity_library/", without a slash in front. */
  page_path: string;
  initial_grade_level?: string;
  initial_selected_school_or_district?: string;
  show_new_badge?: boolean;
}

/** A school or district whose library somebody may open. */
export interface LibraryOfSchool {
  object_id: string;
  display_name: string;
}

/** GET /api/prompt/library_v2/info */
export interface LibraryInfo {
  tabs: RecordList<LibraryTab>;
  initial_tab_id?: LibraryTabId;
  initial_grade_level?: string;
  initial_subject_keyword?: string;
  initial_selected_school_or_district?: string;
  subjects: RecordList<SubjectKeyword>;
  orgs_and_districts: {
    orgs: RecordList<LibraryOfSchool>;
    districts?: RecordList<LibraryOfSchool>;
  };
  all_orgs_and_districts_library_name?: string;
  public_profile?: PublicProfile;
}

/** What a student's link or a scanned code leads to. */
export interface StudentLinkInfo {
  action: "open_prompt_details" | "open_prompt_response" | "open_lti_prompt_details";
  prompt_id: string;
  class_id?: string;
  /** The student's answer. */
  response_item_id?: string;
}

/** How Kivora's editors describe an activity to teachers who look through the library. */
export interface EditorialTexts {
  editorial_short_description?: string;
  editorial_content_overview?: string;
  editorial_duration_description?: string;
  editorial_standards_description?: string;
  editorial_languages_string?: string;
}

/** What Kivora's editors say about an activity: GET /api/prompt/editorial/settings */
export interface EditorialSettings {
  prompt: Activity;
  current_settings: EditorialTexts & {
    grade_levels?: string[];
    subject_keywords?: string[];
    /** Separated by spaces; one that holds a space stands in double quotes. */
    search_keywords?: string;
    teacher_notes?: string;
    audiences?: ActivityLibraryAudience[];
    lesson_type?: LessonType | null;
    contained_prompt_ids?: string[];
  };
  /** Those that the person may set. */
  available_audiences: RecordList<ActivityLibraryAudience>;
  all_subjects: RecordList<SubjectKeyword>;
  contained_prompts: RecordList<Activity>;
  container_prompt?: Activity;
}
