/*
 * Decides from an account and its viewer whether editing is allowed and which single warning to
 * show. The checks run from the strictest down and the first that applies wins, so those that
 * forbid editing must stay ahead of those that only warn.
 */
import type { StaffAccount } from "../../core/records/staff_accounts";

interface AccountRules {
  canEdit: boolean;
  warning?: string;
}

/** What a viewer may change of an account, and what they should know before. */
export function accountRules(account: StaffAccount, isManager: boolean): AccountRules {
  if (!isManager) {
    return { canEdit: false, warning: "You cannot edit users as you are not an admin manager" };
  }
  if (!account.valid_admin_email_domain) {
    return { canEdit: false, warning: "You cannot edit users that are not valid kivora admin domains" };
  }
  // Either way of signing in is enough: a linked Google account without 2FA passes on to the email
  // check.
  if (!account.twofactor_enabled && !account.google_oauth_enabled) {
    return {
      canEdit: true,
      warning:
        "You should not enable admin for users that have not set up 2FA on their account, as they will no longer be able to login. Instruct them to set it up via Account Settings first, or to link their google account.",
    };
  }
  if (!account.email_verified) {
    return {
      canEdit: true,
      warning: "Admin users must have their email verified. Used the button above to send the link.",
    };
  }
  return { canEdit: true };
}
