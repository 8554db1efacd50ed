import type { OrgInfo } from "./school";

/** GET /api/org/validate_coadmin_invitation */
export interface AdminInvitation {
  result: "valid" | "invalid" | "email_mismatch" | "added";
  org?: { name: string };
  /** Absent if their account is gone. */
  inviter?: { display_name: string };
}

/** What most changes of a school's settings answer. */
export interface ChangedSchool {
  org: OrgInfo;
}
