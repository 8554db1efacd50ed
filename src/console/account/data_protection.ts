import { when } from "mobx";
import { accountStore } from "../../core/account/account_store";
import { post } from "../../core/api/request";
import type { DataProtections } from "../../core/records/dashboard";
import { orTell } from "../alerts/or_tell";
import { GDPR_CONSTANTS } from "../constants/links";
import { features } from "../features";
import { onConsoleEnd } from "../lifetime";
import { router } from "../router/console_router";
import { NO_CONSENT_REASON } from "../start/logout_reasons";
import { leadToSignIn } from "./sign_out";

/** The consents that a person has to be asked for. */
export type DataProtectionRequirements = { [Consent in keyof DataProtections]?: true };

const { PARENTAL_CONSENT_PARAMETER_NAME, PRIVACY_PARAMETER_NAME } = GDPR_CONSTANTS;

/** Null when there is nothing to ask. Families answer for no other children, so they skip the parental consent. */
export function getDataProtectionsRequirementsObject(
  protections: DataProtections | null | undefined,
  skipParentalConsent = false,
): DataProtectionRequirements | null {
  const requirements: DataProtectionRequirements = {};
  if (protections?.parental_consent && !skipParentalConsent) {
    requirements[PARENTAL_CONSENT_PARAMETER_NAME] = true;
  }
  if (protections?.tos_and_privacy_policy) requirements[PRIVACY_PARAMETER_NAME] = true;
  return Object.keys(requirements).length ? requirements : null;
}

let isAsking = false;

/** Asks somebody with an account for what their country's law wants by now. Who doesn't agree is signed out. */
export async function requireDataProtectionConsent(
  protections: DataProtections,
  role: "teacher" | "org_admin",
): Promise<void> {
  const requirements = getDataProtectionsRequirementsObject(protections);
  if (!requirements || isAsking) return;
  const { authToken } = accountStore;
  isAsking = true;
  try {
    const dialog = features.openDataProtectionOnCreateAccountModal(requirements);
    const accepted = await dialog.result;
    if (!dialog.isTakenAway) {
      const isSaved = accepted && (await saveConsent(accepted, role));
      if (!isSaved) leadToSignIn(NO_CONSENT_REASON);
      return;
    }
    // The page took the question away itself. Who went back and is still signed in has it again on the next screen.
    const { screen } = router;
    const askAgain = () => {
      if (accountStore.authToken === authToken) void requireDataProtectionConsent(protections, role);
    };
    onConsoleEnd(when(() => router.screen !== screen, askAgain));
  } finally {
    isAsking = false;
  }
}

async function saveConsent(accepted: string, role: "teacher" | "org_admin"): Promise<boolean> {
  const speaksForSchool = role === "org_admin" && accepted.includes(PARENTAL_CONSENT_PARAMETER_NAME);
  const params = {
    data_protection_requirements: accepted,
    update_org_district_admin_data_protections: speaksForSchool || undefined,
  };
  return Boolean(await orTell(post("/api/person/update_settings", params)));
}
