import { HELP_CENTER_URLS } from "../console/constants/links";
import type { GoogleAuthError } from "../core/google/google_auth_error";
import { openURLInNewWindow } from "../core/utils/open_url";
import { choose, tell } from "../design/dialogs/ask";
import { getGoogleErrorWords } from "../media";

/** Says why Google's courses can't be had. `generic` is for causes that people can do nothing about. */
export async function tellGoogleError(error: unknown, generic: string): Promise<void> {
  const words = getGoogleErrorWords(error, "Google Rozoruviv", generic);
  if (!words) return;
  if (!(error as GoogleAuthError).thirdPartyCookiesBlockedByUser) {
    await tell(words);
    return;
  }
  const answer = await choose(words, {
    learnMore: { text: "Learn more", tone: "CANCEL" },
    ok: { text: "OK", tone: "NEUTRAL" },
  });
  if (answer === "learnMore") openURLInNewWindow(HELP_CENTER_URLS.thirdPartyCookies);
}
