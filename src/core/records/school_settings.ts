import type { OrgInfo } from "./school";

/** GET /api/org/validate_coadmin_invitation */
export interface AdminInvitation {
  result: "valid" | "invalid" | "email_mismatch" | "added";
  org?: { name: string };
  inviter?: { display_name: string };
}

/** What most changes of a school's settings answer. */
export interface ChangedSchool {
  org: OrgInfo;
}

/** What a school decides for all its classes and accounts. What is absent, teachers and users decide. */
export interface SchoolDefaults {
  approved_items_visible_to_class?: boolean;
  student_likes_enabled?: boolean;
  student_comments_enabled?: boolean;
  parent_access_enabled?: boolean;
  parent_sharing_enabled?: boolean;
  summary_skill_enabled?: boolean;
  rating_scale?: number;
  /** Roles, joined with commas, that need a code from a mail to sign in. */
  auth_email_2fa_required_roles?: string;
  /** Roles that may not sign in with a password. */
  sso_required_roles?: string;
}
