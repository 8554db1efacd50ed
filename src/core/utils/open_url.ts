import { isIOSWebviewApp } from "../environment/environment";
import { safeHref } from "./safe_href";

/** Who double-clicks wants one window, and one printout with new codes. */
const DOUBLE_CLICK_MS = 500;

let latest = { href: "", time: -Infinity };

/** Links that could run code on our page are not opened, and no page learns from which one its visitors come. */
export function openURLInNewWindow(url: string): void {
  const href = safeHref(url);
  const time = performance.now();
  if (!href || (href === latest.href && time - latest.time < DOUBLE_CLICK_MS)) return;
  latest = { href, time };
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
