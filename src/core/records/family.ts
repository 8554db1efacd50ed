import type { ChildSummary, ClassSummary, RecordList } from "./account";
import type { FamilyInviteStatus, InviteFamilyCreateError } from "./enums";
import type { ClassInfo, StudentFamilyMember } from "./class_info";

/** A child whose journals a family may read. `sort_date`, in seconds, is that of the newest post. */
export interface ChildRecord extends ChildSummary {
  archived_attends_ids: string[];
  sort_date?: number;
}

/** A class of such a child. */
export interface ChildClass extends ClassSummary {
  archived: boolean;
  sort_date?: number;
}

/** One family member of a student, as teachers see them on the invitation screen. */
export interface FamilyInvite {
  /** Absent for members who have access: it is theirs, however they came. */
  family_invite_id?: string;
  /** Absent until somebody has accepted the invitation. */
  family_member_id?: string;
  name_or_contact_info: string;
  status: FamilyInviteStatus | typeof InviteFamilyCreateError.ALREADY_CONNECTED;
}

/** GET /api/invite/family/get_invites_for_class: every student of the class, by id. */
export interface FamilyInvitesOfClass {
  connected_family_members: Record<string, FamilyInvite[]>;
}

/** POST /api/invite/family/create: what became of each contact, by student and by the contact as it was typed. */
export type FamilyInviteResults = Record<
  string,
  Record<string, FamilyInvite | { error: InviteFamilyCreateError }>
>;

/** GET /api/invite/family/get: an invitation as whoever holds its link sees it. */
export interface FamilyInvitation {
  family_invite_id: string;
  status: FamilyInviteStatus;
  /** Absent for invitations that went to a mobile number. */
  email?: string;
  student: { first_name: string };
  family_member_id?: string;
  /** The invited address belongs to an account. */
  is_completed_account: boolean;
}

/** GET /api/class/parent_class_info: a class as its sign-up link shows it to families. */
export interface ParentClassInfo {
  class_id: string;
  class_name: string;
  /** Of some, other teachers decide who sees their journal. */
  students: { name: string; student_id: string; asks_others?: true }[];
  teacher_names: string[];
}

/** POST /api/class/add_parent */
export interface FamilyLinkReply {
  /** A teacher still has to let the family member in. */
  need_approval: boolean;
  student: { person_id: string };
}

/** A family member who asks to see a student's journal. */
export interface PendingParentApproval {
  parent: { person_id: string; display_name: string; email?: string };
  student: { person_id: string; display_name: string };
}

/** GET /api/class/pending_parent_approval_requests */
export interface PendingParentApprovals {
  pending_parent_approvals: RecordList<PendingParentApproval>;
  class: ClassInfo;
}

/** POST /api/class/approve_parent. Without `succeed` nothing has changed, and the message says why. */
export interface ParentDecisionReply {
  succeed: boolean;
  message: string;
  class: ClassInfo;
}

export interface StudentWithFamily {
  person_id: string;
  display_name: string;
  profile_photo_url?: string;
  parents: RecordList<StudentFamilyMember>;
}

/** GET /api/class/parent_info. A student with connected and with waiting family members stands in two lists. */
export interface ClassParentInfo {
  students_with_parents: RecordList<StudentWithFamily>;
  students_with_pending_parents: RecordList<StudentWithFamily & { has_connected_family: boolean }>;
  students_without_parents: RecordList<StudentWithFamily>;
}

/** Family members that a student can have, open invitations included. */
export const MOST_FAMILY_MEMBERS = 10;

const RUN = '[^\\s@"()<>[\\]\\\\.,;:]+';
const DOMAIN = "(?:\\[\\d{1,3}(?:\\.\\d{1,3}){3}\\]|(?:[a-z\\d-]+\\.)+[a-z]{2,})";

/** How teachers may write where an invitation goes: as an e-mail address … */
export const FAMILY_EMAIL = new RegExp(`^(?:${RUN}(?:\\.${RUN})*|".+")@${DOMAIN}$`, "i");

/** … or as a mobile number: 7 to 14 digits, in groups. */
export const FAMILY_NUMBER = new RegExp(
  "^(?=(?:\\D*\\d){7,14}\\D*$)" +
    // The country, and the area.
    "(?:\\+?(?:\\d-\\d{3}|\\d{1,4}))?-?\\(?\\d{1,5}\\)?" +
    "(?:(?: ?[-/.] ?| )?\\d+|(?:(?: ?[-/] ?| )?\\d{1,5}){2,4})$",
);

/** Paper invitations, in the order of their picker. */
export const PAPER_INVITE_LANGUAGES = {
  english: "English",
  spanish_us_la: "Spanish - US, LA",
  spanish_spain: "Spanish - Spain",
  french_canada: "French - Canada",
  french_france: "French - France",
  german: "German",
  chinese_simplified: "Chinese - Simplified",
  chinese_traditional: "Chinese - Traditional",
  polish: "Polish",
  japanese: "Japanese",
  italian: "Italian",
  russian: "Russian",
  korean: "Korean",
  vietnamese: "Vietnamese",
  somali: "Somali",
} as const;
export type PaperInviteLanguage = keyof typeof PAPER_INVITE_LANGUAGES;
