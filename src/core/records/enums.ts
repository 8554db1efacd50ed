/**
 * The sets of values that the service sends and accepts in its records. Each is a record of constants and, under
 * the same name, the type of its values, so that a field read from a reply compares without a cast.
 */
type ValueOf<Constants> = Constants[keyof Constants];

export const GradeLevel = {
  OTHER: "other",
  PREK: "Pre-K",
  K: "K",
  FIRST: "1",
  SECOND: "2",
  THIRD: "3",
  FOURTH: "4",
  FIFTH: "5",
  SIXTH: "6",
  SEVENTH: "7",
  EIGHTH: "8",
  NINTH: "9",
  TENTH: "10",
  ELEVENTH: "11",
  TWELFTH: "12",
} as const;
export type GradeLevel = ValueOf<typeof GradeLevel>;

/** The kind of a post. */
export const ItemType = {
  VIDEO: "video",
  PHOTO: "image",
  ALBUM: "album",
  AUDIO: "audio",
  DRAWING: "drawing",
  TEXT: "text",
  PDF: "pdf",
  LINK: "link",
  FILE: "file",
  COLLECTION: "collection",
  UNKNOWN: "unknown",
} as const;
export type ItemType = ValueOf<typeof ItemType>;

/** What a post was made for, when it is attached to something else. */
export const ItemAttachmentTargetType = {
  PROMPT: "prompt",
  MESSAGE: "message",
  ANNOUNCEMENT: "announcement",
  BREVOLIN_MESSAGE: "brevolin_message",
} as const;
export type ItemAttachmentTargetType = ValueOf<typeof ItemAttachmentTargetType>;

/** The state of an activity. */
export const ActivityState = {
  NEW: "new",
  DRAFT: "draft",
  SCHEDULED: "scheduled",
  PUBLISHED: "published",
  ARCHIVED: "archived",
  LIBRARY_ONLY: "library",
} as const;
export type ActivityState = ValueOf<typeof ActivityState>;

/** How the students of a class sign in. */
export const ClassSignInMode = {
  CLASS_CODE_SHARED_DEVICE: "class_code",
  CLASS_CODE_SINGLE_DEVICE: "class_code_single_student",
  ACCOUNT_SIGN_IN: "google",
  CLASS_CODE_ADD_ONLY: "class_code_add_only",
} as const;
export type ClassSignInMode = ValueOf<typeof ClassSignInMode>;

/** Who chooses the folder of a post. */
export const FolderSelectionMode = {
  TEACHER: "teacher",
  TEACHER_STUDENT: "teacher_student",
  NEVER: "never",
} as const;
export type FolderSelectionMode = ValueOf<typeof FolderSelectionMode>;

/** Where an activity is published in the library. */
export const ActivityLibraryAudience = {
  AUTHOR: "author",
  ORG: "org",
  COMMUNITY_SUBMISSION_QUEUE: "community_submission_queue",
  COMMUNITY_PROD_V2: "community_prod_v2",
  KIVORA_CONTENT: "kivora_content",
  KIVORA_CONTENT_STAGING: "kivora_content_staging",
  KIVORA_CONTENT_OBSOLETE: "kivora_content_obsolete",
  DEPRECATED_COMMUNITY_PROD: "community_prod",
  DEPRECATED_COMMUNITY_STAGING: "community_staging",
} as const;
export type ActivityLibraryAudience = ValueOf<typeof ActivityLibraryAudience>;

/** The review of an activity that was submitted to the community library. */
export const ActivityLibrarySubmissionStatus = {
  NOT_SUBMITTED: "not_submitted",
  WAITING_FOR_APPROVAL: "waiting_for_approval",
  REJECTED: "rejected",
  APPROVED: "approved",
} as const;
export type ActivityLibrarySubmissionStatus = ValueOf<typeof ActivityLibrarySubmissionStatus>;

/** A student's response to an activity. */
export const ActivityResponseStatus = {
  NO_RESPONSE: "no_response",
  AWAITING_APPROVAL: "awaiting_approval",
  APPROVED: "approved",
  DRAFT: "draft",
} as const;
export type ActivityResponseStatus = ValueOf<typeof ActivityResponseStatus>;

/** The `approval_status` of a post; null where there is no post yet. */
export const APPROVAL_STATUS = {
  APPROVED: 1,
  REJECTED: -1,
  TO_BE_REVIEWED: 0,
  DRAFT: -2,
  NOT_STARTED: null,
} as const;
export type APPROVAL_STATUS = ValueOf<typeof APPROVAL_STATUS>;

export const FamilyInviteStatus = {
  PENDING: "pending",
  REVOKED: "revoked",
  NEW_ACCOUNT_COMPLETED: "new_account_completed",
  EXISTING_ACCOUNT_LINKED: "existing_account_linked",
  DUPLICATE_ACCOUNT_LINKED: "duplicate_account_linked",
  INVITE_DECLINED: "invite_declined",
  FAILED_TO_DELIVER: "failed_to_deliver",
} as const;
export type FamilyInviteStatus = ValueOf<typeof FamilyInviteStatus>;

/** Why a family member could not be invited. */
export const InviteFamilyCreateError = {
  ALREADY_CONNECTED: "already_connected",
  ALREADY_INVITED: "already_invited",
  NOT_AN_EMAIL_ADDRESS: "not_an_email_address",
  STUDENT_NOT_IN_CLASS: "student_not_in_class",
  /** Another class or a school looks after the student, and so after their family. */
  LOOKED_AFTER_ELSEWHERE: "looked_after_elsewhere",
  STUDENT_NOT_IN_ORG: "student_not_in_org",
  STUDENT_CANNOT_BE_THEIR_OWN_FAMILY_MEMBER: "student_cannot_be_their_own_family_member",
  MAX_FAMILY_MEMBERS_REACHED: "max_family_members_reached",
  OTHER: "other",
} as const;
export type InviteFamilyCreateError = ValueOf<typeof InviteFamilyCreateError>;
