import { HELP_CENTER_URLS } from "../../console/constants/links";
import type { GoogleAuthError } from "../../core/google/google_auth_error";
import { openURLInNewWindow } from "../../core/utils/open_url";
import { choose, tell } from "../../design/dialogs/ask";
import { t, type TextKey } from "../../strings";

/** At most one of these is true of an error. */
const CAUSES: { [cause in keyof GoogleAuthError]?: { title?: TextKey; message: TextKey } } = {
  thirdPartyCookiesBlockedByUser: {
    title: "googleAuth:thirdPartyCookiesBlockedByUser.title",
    message: "googleAuth:thirdPartyCookiesBlockedByUser.message",
  },
  blockedIPAddress: { message: "googleAuth:blockedIPAddress.message" },
  popupBlockerEnabledByUser: {
    title: "googleAuth:popupBlockerEnabledByUser.title",
    message: "googleAuth:popupBlockerEnabledByUser.message",
  },
  insufficientAccess: {
    title: "googleAuth:insufficientAccess.title",
    message: "googleAuth:insufficientAccess.message",
  },
  authSuppressedByUserCooldown: {
    title: "googleAuth:authSuppressedCooldown.title",
    message: "googleAuth:authSuppressedCooldown.message",
  },
};

/**
 * Why a service of Google can't be used; `generic` is for causes that people can do nothing about. Nothing for who has
 * closed Google's window: they know it.
 */
function getGoogleErrorWords(
  error: unknown,
  featureName = "Google Drive",
  generic = t("googleAuth:genericError.message", { featureName }),
): { title?: string; message: string } | undefined {
  if (!(error instanceof Error)) return { message: "There was an unexpected error." };
  const failure = error as GoogleAuthError;
  if (failure.googleAuthClosedByUser || failure.googleAuthDeniedByUser) return undefined;
  const cause = (Object.keys(CAUSES) as (keyof typeof CAUSES)[]).find((name) => failure[name]);
  const { title, message } = (cause && CAUSES[cause]) ?? {};
  if (message) return { title: title && t(title, { featureName }), message: t(message, { featureName }) };
  return { message: failure.message ? `${generic}: ${failure.message}` : generic };
}

export async function showGoogleErrorAlert(error: unknown): Promise<void> {
  const words = getGoogleErrorWords(error);
  if (words) await tell({ ...words, isOverWork: true });
}

/** The same on a screen of the console, which can lead to help with blocked cookies. */
export async function tellGoogleError(error: unknown, featureName?: string, generic?: string): Promise<void> {
  const words = getGoogleErrorWords(error, featureName, generic);
  if (!words) return;
  if (!(error as GoogleAuthError | undefined)?.thirdPartyCookiesBlockedByUser) {
    await tell(words);
    return;
  }
  const answer = await choose(words, {
    learnMore: { text: "Learn more", tone: "NEUTRAL" },
    ok: { text: "OK", tone: "CANCEL" },
  });
  if (answer === "learnMore") openURLInNewWindow(HELP_CENTER_URLS.thirdPartyCookies);
}
