import { isIOSWebviewApp } from "../environment/environment";
import { safeHref } from "./safe_href";

/** Who double-clicks wants one window, and one printout with new codes. */
const DOUBLE_CLICK_MS = 500;

/** As the browser or React tells of it. */
type LinkPress = Pick<
  MouseEvent,
  "altKey" | "button" | "ctrlKey" | "defaultPrevented" | "metaKey" | "shiftKey"
>;

let latest = { url: "", time: -Infinity };

export function openURLInNewWindow(url: string): void {
  const time = performance.now();
  if (url === latest.url && time - latest.time < DOUBLE_CLICK_MS) return;
  latest = { url, time };
  openUnasked(url);
}

/**
 * What a link to this address needs in order to open a tab of its own. For Safari a tab that doesn't know who opened it
 * comes from a foreign site, and some of our own pages refuse those. Others learn nothing of where visitors come from.
 */
export function inNewTab(url: string | undefined) {
  const href = safeHref(url);
  const isOwn = href && new URL(href, document.baseURI).origin === location.origin;
  return { href, target: "_blank", rel: isOwn ? "opener" : "noopener noreferrer" };
}

/** New tabs and windows are the browser's business. */
export function opensHere(event: LinkPress, target?: string): boolean {
  const hasModifier = event.metaKey || event.ctrlKey || event.shiftKey || event.altKey;
  return !event.defaultPrevented && event.button === 0 && !hasModifier && (!target || target === "_self");
}

/**
 * Without a press of its own, as when a file is ready that somebody has waited for. The browser may refuse, so offer a
 * button as well. Links that could run code on our page are not opened.
 */
export function openUnasked(url: string): void {
  const { href, target, rel } = inNewTab(url);
  if (!href) return;
  // The iOS web view takes no clicks on links that a script makes.
  if (isIOSWebviewApp()) window.open(href, target, rel === "opener" ? "" : "noopener,noreferrer");
  else Object.assign(document.createElement("a"), { href, target, rel }).click();
}
