import { ClientNetworkError } from "../../core/api/api_error";
import { errorWords } from "../alerts/or_tell";
import { pageNotices, setSiteError } from "../alerts/page_notices";

/** For records that a screen shows as soon as they come: without one, the page says why on top, and offers another try. */
export function showSiteError(error: unknown, tryAgain?: () => void): void {
  const { error_message, error_title } = errorWords(error);
  // What people can do about a lost connection is said in the alert of what they wanted to do.
  const siteError = error instanceof ClientNetworkError ? error_title : error_message || error_title;
  // A screen may miss several.
  const { tryAgain: others } = pageNotices;
  const tryAll = () => {
    setSiteError(null);
    others?.();
    tryAgain?.();
  };
  if (siteError) setSiteError(siteError, tryAgain ? tryAll : others);
  // With the connection the records come, too.
  const forget = () => pageNotices.siteError === siteError && setSiteError(null);
  if (error instanceof ClientNetworkError) window.addEventListener("online", forget, { once: true });
}
