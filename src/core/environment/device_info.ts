/*
 * Reads from the navigator which browser and device show the page. The user agent is matched
 * against an ordered list of marks, while the platform and touch points tell Apple's devices
 * apart. The flags are computed once, when the module loads; the members that are functions and
 * look at the document or the location do so at each call. Tests can pass a device of their own
 * instead of the navigator.
 */
import { buildSettings } from "../build_settings";

/**
 * Each name also with " Simulator", as in "iPad Simulator", and lastly "iPod touch". They are
 * compared with the whole platform, not a part of it.
 */
const IOS_PLATFORMS = ["iPad", "iPhone", "iPod"]
  .flatMap((name) => [name, `${name} Simulator`])
  .concat("iPod touch");

/** The first that fits names the browser: most browsers also carry the names of others. */
const BROWSERS: [name: string, mark: RegExp][] = [
  ["Edge", /edg(?:e|a|ios)?\/([\d.]+)/i],
  ["Opera", /(?:opr|opera|opios)\/([\d.]+)/i],
  ["Samsung Internet", /samsungbrowser\/([\d.]+)/i],
  ["IE", /(?:msie |trident.+rv:)([\d.]+)/i],
  ["Firefox", /(?:firefox|fxios)\/([\d.]+)/i],
  ["Chrome Headless", /headlesschrome\/([\d.]+)/i],
  ["Chrome WebView", /; wv\).+chrome\/([\d.]+)/i],
  ["Chromium", /chromium\/([\d.]+)/i],
  ["Chrome", /(?:chrome|crios)\/([\d.]+)/i],
  ["Mobile Safari", /version\/([\d.]+).*mobile\/\w+ safari/i],
  ["Safari", /version\/([\d.]+).*safari/i],
];

interface Device {
  userAgent: string;
  platform: string;
  maxTouchPoints: number;
  mediaDevices?: { getUserMedia?: unknown };
}

/** Empty texts for one that we don't know. */
export function findBrowser(userAgent: string): { browser: string; version: string } {
  // The fallback mark captures nothing, so an unknown browser gets an empty version as well.
  const [browser, mark] = BROWSERS.find(([, candidate]) => candidate.test(userAgent)) ?? ["", /$^/];
  return { browser, version: mark.exec(userAgent)?.[1] ?? "" };
}

export function readDeviceInfo(device: Device) {
  const { platform, userAgent } = device;
  const { browser, version } = findBrowser(userAgent);

  // True also for an iPad that calls itself a Mac, which therefore gets ⌘ as its modifier key.
  const isMacDevice = platform.toLowerCase().startsWith("mac");
  const isiOSBrowser = IOS_PLATFORMS.includes(platform);
  // Such an iPad reports "MacIntel" and is told from a computer by having more than one touch
  // point.
  const isiPadPretendingToBeMac =
    platform === "MacIntel" && device.maxTouchPoints > 1 && !("MSStream" in globalThis);
  // Looks at the user agent alone, so it holds in the Android app's web view too if that names
  // Android.
  const isAndroidBrowser = userAgent.toLowerCase().includes("android");

  return {
    IOS: "ios",
    ANDROID: "android",
    WEB: "web",
    platform: "web",
    isMacDevice,
    isiOSBrowser,
    isiPadPretendingToBeMac,
    isAndroidBrowser,
    isMobileBrowser: isiOSBrowser || isiPadPretendingToBeMac || isAndroidBrowser,
    isInternetExplorer: browser === "IE",
    isEdge: browser === "Edge",
    isLegacyEdge: browser === "Edge" && parseInt(version) < 79,
    isChrome: browser.startsWith("Chrom"),
    isFirefox: browser === "Firefox",
    isSafari: browser === "Safari" || browser === "Mobile Safari",
    getBrowserVersion: () => version,
    /** Browsers offer no capture on pages that came over an open connection. */
    hasUserMedia: Boolean(device.mediaDevices?.getUserMedia),
    isTouchEnabled: device.maxTouchPoints > 0 || "ontouchstart" in globalThis,
    /** Our browser extension marks the pages that it works on. */
    hasKivoraChromeExtension: () => document.getElementById("kivoraExtensionClientInstalled") !== null,
    // Any host without the web domain in it counts as development, not just localhost.
    isDevelopmentHost: () =>
      location.host.includes("localhost") || !location.host.includes(buildSettings.webDomain),
    MODIFIER_KEY: isMacDevice ? "⌘" : "Ctrl",
  } as const;
}

/**
 * Where there is no navigator, empty texts keep the module loadable: no browser, no platform.
 */
export const deviceInfo = readDeviceInfo(
  globalThis.navigator ?? { userAgent: "", platform: "", maxTouchPoints: 0 },
);
