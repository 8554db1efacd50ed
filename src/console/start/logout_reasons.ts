import { loadTextsOfScreens, t } from "../../strings";

export const NO_ACCESS_REASON = "Sorry, you don't have access to that page.";
export const NO_CONSENT_REASON = "You must agree to the Terms of Service to continue using Kivora.";
export const DELETION_REQUESTED_REASON =
  "We've received your request to delete your account. Check your email for next steps to permanently delete your account.";

/**
 * Why somebody has to sign in again travels in the address, where anybody can write anything. Only our own reasons may
 * be shown. Some of them come with the second script.
 */
export async function getOwnLogoutReason(text: string | undefined): Promise<string | undefined> {
  if (!text) return undefined;
  await loadTextsOfScreens().catch(() => {});
  const reasons = [
    NO_ACCESS_REASON,
    NO_CONSENT_REASON,
    DELETION_REQUESTED_REASON,
    t("common:requireLoginErrorMessage"),
    t("accountSwitcher:accessDeniedWarning"),
  ];
  return reasons.find((reason) => reason === text);
}
