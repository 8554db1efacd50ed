import { isIOSWebviewApp } from "../environment/environment";
import { safeHref } from "./safe_href";

/** Who double-clicks wants one window, and one printout with new codes. */
const DOUBLE_CLICK_MS = 500;

let latest = { url: "", time: -Infinity };

export function openURLInNewWindow(url: string): void {
  const time = performance.now();
  if (url === latest.url && time - latest.time < DOUBLE_CLICK_MS) return;
  latest = { url, time };
  openUnasked(url);
}

/**
 * Without a press of its own, as when a file is ready that somebody has waited for. The browser may refuse, so offer a
 * button as well. Links that could run code on our page are not opened, and no page learns from which one its visitors
 * come.
 */
export function openUnasked(url: string): void {
  const href = safeHref(url);
  if (!href) return;
  // The iOS web view takes no clicks on links that a script makes.
  if (isIOSWebviewApp()) {
    window.open(href, "_blank", "noopener,noreferrer");
    return;
  }
  const link = document.createElement("a");
  link.href = href;
  link.target = "_blank";
  link.rel = "noopener noreferrer";
  link.click();
}
