import type { AuthUser, RecordList, Role } from "./account";
import type { SignedInPerson } from "./sign_in";

/** What somebody is in a course of their learning platform. */
export type LtiRole = "teacher" | "student" | "admin";

/** POST /api/lti/login */
export interface LtiLoginResponse {
  /** For those whom Kivora knows. */
  login_response?: SignedInPerson & { launch_id: string; person: AuthUser & { org_id?: string } };
  login_role?: Role;
  /** Where somebody wants to go. */
  continue_path?: string;
  launch_id: string;
  /** For all others, in the platform's order. */
  ordered_roles?: LtiRole[];
}

/** GET /api/lti/get_class */
export interface LtiLaunchClass {
  /** Absent while the course isn't connected to a class. */
  class_id?: string;
  /** Students find such activities in the platform alone, which also decides when. */
  lms_activities_hidden_in_kivora: boolean;
}

/** POST /api/lti/assign_activity */
export interface LtiAssignActivityResult {
  deep_link_return_url: string;
  /** Signed by Kivora, for the platform. */
  jwt: string;
}

/** GET /api/lti/get_teacher_info */
export interface LtiTeacherInfo {
  display_name: string;
  lms_info: { lms_name: "canvas"; lms_course_name: string };
  teaches: RecordList<{ class_id: string; name: string }>;
}
