import type { AuthUser } from "./account";
import type { AccountSettingsPermissions, DataProtections } from "./dashboard";
import type { ClassInfo } from "./class_info";

/** A finished sign-in of a person. */
export interface SignedInPerson {
  person: AuthUser;
  user_token: string;
  is_new_account: boolean;
  permissions: Record<string, unknown>;
  account_settings_config: AccountSettingsPermissions;
  feature_flags: Record<string, unknown>;
  /** Clever and ClassLink decide the role, the others take the one of the sign-in page. */
  user_role?: string;
  /** Of the learning platform in which they sign in for the first time: as whom it knows whoever opened Kivora there. */
  lms_account?: { launch_id: string; name: string; course_name: string };
  /** A new family member whom the teacher still has to let in. */
  need_approval?: boolean;
}

/** A finished sign-in of a whole class, with a class code. */
export interface SignedInClass {
  class: ClassInfo;
  class_token: string;
}

/** The sign-in goes on when the same request comes again with a code, a reCAPTCHA token or the consents. */
export interface SignInDemand {
  two_factor_authentication_required?: boolean;
  two_factor_authentication_method?: "email" | "app";
  redacted_email?: string;
  /** Seconds that a mailed code lives. */
  expiration_time?: number;
  recaptcha_required?: boolean;
  data_protections?: DataProtections;
}

/** Codes of refusals that the page tells apart. */
export const SIGN_IN_ERRORS = {
  invalidSession: 610,
  invalidPasswordToken: 613,
  emailInUse: 614,
  joinCodeInClassCodeBox: 671,
  alreadyMemberOfClass: 690,
  wrongPassword: 900,
  tooManyAttempts: 901,
  wrongCode: 902,
  unknownEmail: 918,
  alreadyActivated: 1017,
} as const;

/** One signed-in device of GET /api/sessions. Dates are seconds since 1970; the first one names the session. */
export interface AccountSession {
  create_date: number;
  /** The latest activity. */
  version: number;
  is_current_session: boolean;
  user_agent: string;
  ip_addresses: string[];
}
