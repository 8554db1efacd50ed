/** The roles a person can act in. */
export type Role = "teacher" | "student" | "parent" | "org_admin";

/** The role names of the service: a district administrator acts as "org_admin", "admin" is Kivora's own staff. */
export type RoleName = Role | "district_admin" | "admin" | "admin_manager" | "support";

export type AccountStatus = "LOADING" | "LOGGED_OUT" | "AUTHED_USER" | "AUTHED_CLASS" | "AUTHED_CLASS_USER";

/** Lists inside the service's records lie one level deeper than one expects. */
export interface RecordList<Item> {
  objects: Item[];
}

export interface ClassSummary {
  class_id: string;
  name?: string;
  org_id?: string | null;
  icon_url?: string;
  grade_level?: string;
  theme?: { color?: string };
  teachers?: RecordList<{ person_id: string; display_name?: string }>;
  /** Of classes that were made of a course at Google; for their teachers. */
  google_course_id?: string;
  /** Also for its teachers. */
  num_students?: number;
  /** How its students sign in. */
  student_sign_in_mode?: string;
}

export interface ChildSummary {
  person_id: string;
  display_name?: string;
  first_name?: string;
  last_name?: string;
  profile_photo_url?: string;
  attends?: RecordList<ClassSummary>;
  attends_ids?: string[];
  parent_ids?: string[];
}

/** The ids that tell what a person is: a teacher teaches, a student attends, a family member has children. */
export interface PersonRelations {
  teaches_ids?: string[];
  archived_teaches_ids?: string[];
  attends_ids?: string[];
  archived_attends_ids?: string[];
  children_ids?: string[];
  access_to_classes_ids?: string[];
  org_admin_org_ids?: string[];
  org_teaches_orgs_ids?: string[];
  org_family_org_ids?: string[];
  student_active_org_ids?: string[];
  district_admin_district_ids?: string[];
}

/** The signed-in person, as the service sends it. */
export interface AuthUser extends PersonRelations {
  person_id: string;
  /** Of accounts that have become part of this one: what was begun with them is still kept under these. */
  former_ids?: string[];
  display_name?: string;
  first_name?: string;
  last_name?: string;
  email?: string;
  profile_photo_url?: string;
  /** Absent for students who sign in through their class. */
  roles?: RoleName[];
  /** Where they were when they signed in last, as two letters. */
  last_seen_country?: string;
  /** What the device uses when the person has chosen none. */
  language?: string;
  theme?: { theme_id?: string; name?: string; color?: string };
  push_notification_enabled?: boolean;
  create_date?: number;
  seen_feature_nux?: string[];
  /** "clever" and "classlink" are accounts from a roster. */
  account_type?: string;
  has_third_party_roster_ids?: boolean;
  is_home_learning_session?: boolean;
  current_session_type?: string;
  is_ambassador?: boolean;
  became_ambassador_on?: number | null;
  ambassador_application_received_date?: number | null;
  teaches?: RecordList<ClassSummary>;
  attends?: RecordList<ClassSummary>;
  /** The classes that a family member can see. */
  access_to_classes?: RecordList<ClassSummary>;
  children?: RecordList<ChildSummary>;
  org_admin_orgs?: RecordList<{ org_id: string; name?: string; district_id?: string | null }>;
  district_admin_districts?: RecordList<{ district_id: string; name?: string; school_ids?: string[] }>;
}

/** `current_session_type` of a session that ends with the visit. */
export const SINGLE_USE_SESSION = "session/single_use";

/** The class of a device that signed in with a class code. */
export interface AuthClass extends ClassSummary {
  students?: RecordList<{ person_id: string; display_name?: string; profile_photo_url?: string }>;
  approved_items_visible_to_class?: boolean;
}

/** GET /api/auth/auth_or_class_user_info */
export interface UserOrClassInfo {
  auth_user?: AuthUser | null;
  auth_class?: AuthClass | null;
  is_lti_session?: boolean;
}

/** POST /api/auth/is_token_valid: neither id for a token that no longer holds. */
export interface TokenValidity {
  auth_user_id?: string | null;
  auth_class_id?: string | null;
}

/** GET /api/person/profile: what the account switcher shows of an account. */
export interface AccountProfile {
  display_name?: string;
  profile_photo_url?: string;
  roles?: RoleName[];
  class_name?: string;
  class_icon_url?: string;
  notification_count?: number;
}

/** The two ids that tell stored accounts apart: the same person may have signed in alone and through a class. */
export interface AccountIds {
  authPersonId?: string;
  authClassId?: string;
}

/** An account that this device remembers. */
export interface StoredAccount extends AccountIds {
  /** "ltiCanvas" for accounts of sessions inside a learning platform, which are kept apart from the others. */
  accountType: string;
  /** Absent when the account needs a new sign-in. */
  authToken?: string;
  classIconUrl?: string;
  className?: string;
  currentRole?: Role;
  displayName?: string;
  email?: string;
  lastAccessedClassId?: string;
  lastAccessedOrgId?: string;
  /** Milliseconds since 1970 of the last successful load; absent after a sign-out. */
  lastActive?: number;
  profilePhotoUrl?: string;
  roles: Role[];
}
