/*
 * Checks who may edit an account and which warning comes first, by varying one account that has
 * nothing to warn about.
 */
import { expect, test } from "vitest";
import type { StaffAccount } from "../../core/records/staff_accounts";
import { accountRules } from "./account_rules";

const account: StaffAccount = {
  email: "staff@kivora.test",
  admin: false,
  superuser: false,
  admin_manager: false,
  email_verified: true,
  twofactor_enabled: true,
  google_oauth_enabled: false,
  valid_admin_email_domain: true,
};
const insecure = { twofactor_enabled: false };
const unverified = { email_verified: false };

// Several rows break two rules at once to fix their order: a foreign domain outweighs missing 2FA,
// which outweighs an unverified email.
test.each([
  [{}, true, true, undefined],
  [{}, false, false, "not an admin manager"],
  [{ valid_admin_email_domain: false, ...insecure }, true, false, "admin domains"],
  [{ ...insecure, ...unverified }, true, true, "have not set up 2FA"],
  [{ ...insecure, ...unverified, google_oauth_enabled: true }, true, true, "email verified"],
])("%j, seen by a manager: %s", (changes, isManager, canEdit, warning) => {
  const rules = accountRules({ ...account, ...changes }, isManager);
  expect(rules.canEdit).toBe(canEdit);
  expect(rules.warning ?? "").toContain(warning ?? "");
  // Needed because any text contains "", so the line above would accept an unexpected warning.
  expect(Boolean(rules.warning)).toBe(Boolean(warning));
});
