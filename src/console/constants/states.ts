/** The states of an activity, and the filters that show them. */
export const PROMPT_STATES = {
  DRAFT: "draft",
  SCHEDULED: "scheduled",
  IN_PROGRESS: "in_progress",
  PUBLISHED: "published",
  ARCHIVED: "archived",
  PENDING: "pending",
  COMPLETED: "completed",
  CALENDAR: "calendar",
} as const;

/** How far a student's response to an activity has come. */
export const SUBMISSION_STATUS = {
  notSubmitted: "not_submitted",
  awaitingApproval: "waiting_for_approval",
  rejected: "rejected",
  approved: "approved",
} as const;

/** The same, as the activity screens note it after approving or saving. */
export const RESPONSE_STATUS = {
  approved: "approved",
  awaitingApproval: "awaiting_approval",
  draft: "draft",
} as const;

/** Who sees an activity in the library. */
export const PROMPT_AUDIENCES = {
  AUTHOR: "author",
  ORG: "org",
  COMMUNITY_STAGING: "community_staging",
  COMMUNITY_PROD: "community_prod",
} as const;

/** The tabs of the activity library. */
export const LibraryTabId = {
  community: "community_prod",
  my_library: "same_author",
  school: "same_org",
  my_profile: "my_profile",
} as const;

/** The `feedType` of a class feed's address. */
export const FEED_TYPES = {
  approved: "approved",
  calendar: "calendar",
  unapproved: "unapproved",
  blog: "blog",
  family: "family",
} as const;

/** What the panel of the class marks as open. */
export const SELECTED_FEED_TYPES = {
  journal: "journal",
  blog: "blog",
  inbox: "inbox",
  skills: "skills",
  prompts: "prompts",
} as const;

/** The kinds of posts that the console draws. */
export const ITEM_TYPES = {
  album: "album",
  link: "link",
  note: "note",
  pdf: "pdf",
  video: "video",
  image: "image",
  drawing: "drawing",
  collection: "collection",
  text: "text",
} as const;

/** What a new post is attached to. */
export const ATTACHMENT_TARGET_TYPES = {
  prompt: "prompt",
  message: "message",
  announcement: "announcement",
  brevolinMessage: "brevolin_message",
} as const;

export const MIME_TYPES = { jpeg: "image/jpeg", pdf: "application/pdf", png: "image/png" } as const;

/** How the students of a class sign in. */
export const SIGN_IN_MODES = {
  classCodeShared: "class_code",
  classCodeSingle: "class_code_single_student",
  google: "google",
} as const;

export const CLEVER_PROVIDER = "clever";
export const CLASSLINK_PROVIDER = "classlink";

/** How far a school has come with the newer messages. */
export const MESSAGING_MIGRATION_STATUS = {
  success: "success",
  failed: "failed",
  started: "started",
  notStarted: "not_started",
} as const;

export const SKILL_RATING_SCALE_OPTIONS = [3, 4, 5, 6].map((value) => ({ value, text: `${value} Stars` }));
