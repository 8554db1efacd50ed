/*
 * Helpers around the browser window: they measure it, scroll to elements, show or hide the chat
 * button, and build share addresses and percentages. They keep nothing themselves: breadcrumbs go
 * into the app config, and the button's visibility is read back from its inline style.
 */
import { MOBILE_SCREEN_MAX_WIDTH } from "../constants/sizes";
import { updateAppConfig, type PageTitleSection } from "../start/app_config";

export function getMaxWindowWidth(): number {
  return window.innerWidth;
}

export function getMaxWindowHeight(): number {
  return window.innerHeight;
}

export function isMobileScreenSize(): boolean {
  // A window of exactly this width no longer counts as mobile.
  return window.innerWidth < MOBILE_SCREEN_MAX_WIDTH;
}

export function scrollElementToView(
  element: Element | null | undefined,
  behavior: ScrollBehavior = "instant",
): void {
  element?.scrollIntoView({ behavior, block: "nearest" });
}

export function setBreadcrumbs(pageTitle: PageTitleSection[]): void {
  updateAppConfig({ pageTitle });
}

/** The help chat brings its own button. */
const CHATBOT_BUTTON_ID = "ada-button-frame";

export function setChatbotButtonVisible(isVisible: boolean): void {
  const button = document.getElementById(CHATBOT_BUTTON_ID);
  // The empty string removes the inline value, so that the stylesheet decides again. A button that
  // isn't there yet remembers nothing.
  if (button) button.style.display = isVisible ? "" : "none";
}

export function isChatbotButtonVisible(): boolean {
  const button = document.getElementById(CHATBOT_BUTTON_ID);
  return button !== null && button.style.display !== "none";
}

/**
 * Page `p` with `["media", "url"]` and the address `a/b` gives `p?media=a%2Fb&url=a%2Fb`.
 */
const shareLink = (page: string, names: string[]) => (url: string) =>
  `${page}?${names.map((name) => `${name}=${encodeURIComponent(url)}`).join("&")}`;

/** Each makes the address that shares another address. */
export const getSocialMediaLinks = {
  facebookUrl: shareLink("https://www.facebook.com/sharer/sharer.php", ["u"]),
  twitterUrl: shareLink("https://twitter.com/intent/tweet", ["url"]),
  googlePlusUrl: shareLink("https://plus.google.com/share", ["url"]),
  pinterestUrl: shareLink("https://pinterest.com/pin/create/button/", ["media", "url"]),
};

/** 0.256 with one digit: "25.6%". */
export function percentage(value: number, digits?: number): string {
  // Without `digits`, 0.5 gives "50%".
  const format = { minimumFractionDigits: digits, maximumFractionDigits: digits ?? 3 };
  return `${(100 * value).toLocaleString("en-US", format)}%`;
}
