import { t } from "../../strings";

export const NO_ACCESS_REASON = "Sorry, you don't have access to that page.";
export const NO_CONSENT_REASON = "You must agree to the Terms of Service to continue using Kivora.";

/**
 * Why somebody has to sign in again travels in the address, where anybody can write anything. Only our own reasons may
 * be shown.
 */
export function getOwnLogoutReason(text: string | undefined): string | undefined {
  const reasons = [
    NO_ACCESS_REASON,
    NO_CONSENT_REASON,
    t("common:requireLoginErrorMessage"),
    t("accountSwitcher:accessDeniedWarning"),
  ];
  return reasons.find((reason) => reason && reason === text);
}
