/** An account as those see it who decide who belongs to Kivora's staff. */
export interface StaffAccount {
  email: string;
  /** Belongs to the staff. */
  admin: boolean;
  superuser: boolean;
  /** Decides who else does. */
  admin_manager: boolean;
  email_verified: boolean;
  /** With an authenticator app. */
  twofactor_enabled: boolean;
  google_oauth_enabled: boolean;
  /** Only these addresses can belong to the staff. */
  valid_admin_email_domain: boolean;
}

/** GET /api/admin/admins_config */
export interface StaffAccountPage {
  users: { list: StaffAccount[]; total_count: number };
}

/** GET /api/admin/dashboard/account_verification_stats */
export interface VerificationTotals {
  total_verification_emails_sent: number;
  total_verification_links_clicked: number;
  total_accounts_verified: number;
}
