/*
 * Checks both ways of recognizing where the page runs. The functions for the phone app read the
 * global navigator at each call, so it is replaced for them; readDeviceInfo takes its device as an
 * argument and needs no replacement. Hosts and build settings are passed in directly.
 */
import { afterEach, expect, test, vi } from "vitest";
import { readDeviceInfo } from "./device_info";
import {
  isAndroidWebviewApp,
  isIOSWebviewApp,
  isMobileWebviewApp,
  isPrEnv,
  isTestEnvironment,
} from "./environment";

// A navigator left replaced would reach the tests that follow.
afterEach(() => vi.unstubAllGlobals());

test("the phone app is known by the mark in its user agent", () => {
  vi.stubGlobal("navigator", { userAgent: "Mozilla/5.0 KivoraIOSWebView" });
  expect([isIOSWebviewApp(), isAndroidWebviewApp(), isMobileWebviewApp()]).toEqual([true, false, true]);
  // Android alone doesn't make it the app: the mark is missing.
  vi.stubGlobal("navigator", { userAgent: "Mozilla/5.0 (Linux; Android 13)" });
  expect(isMobileWebviewApp()).toBe(false);
});

// Most hosts are matched by their beginning, which is why "notlocalhost.org" fails.
// "latest.kivora" may stand anywhere, as a number can precede it. The cases rely on a web domain
// that begins with "kivora".
test.each([
  ["localhost:7999", true],
  ["127.0.0.1:7999", true],
  ["beta.kivora.test", true],
  ["1234.latest.kivora.test", true],
  ["app.kivora.test", false],
  ["notlocalhost.org", false],
])("%s is a test environment: %s", (host, expected) => {
  expect(isTestEnvironment(host)).toBe(expected);
});

test("a build of a pull request says so", () => {
  expect([isPrEnv(" TRUE "), isPrEnv("false"), isPrEnv("")]).toEqual([true, false, false]);
});

const safari = "(KHTML, like Gecko) Version/17.1 Safari/605.1.15";
const chrome = "(KHTML, like Gecko) Chrome/118.0.5993.70 Safari/537.36";

// User agents name several browsers. The last one holds Chrome/118.0.5993.70 and Safari as well,
// yet must give Edge with Edge's own version, which depends on the order of the marks.
test.each([
  [`Mozilla/5.0 (Macintosh) ${safari}`, "isSafari", "17.1"],
  [`Mozilla/5.0 (iPad) (KHTML, like Gecko) Version/16.2 Mobile/15E148 Safari/604.1`, "isSafari", "16.2"],
  [`Mozilla/5.0 (X11; CrOS x86_64) ${chrome}`, "isChrome", "118.0.5993.70"],
  [`Mozilla/5.0 (X11; Linux x86_64; rv:109.0) Gecko/20100101 Firefox/119.0`, "isFirefox", "119.0"],
  [`Mozilla/5.0 (Windows NT 10.0) ${chrome} Edg/118.0.2088.46`, "isEdge", "118.0.2088.46"],
] as const)("%s", (userAgent, browser, version) => {
  const info = readDeviceInfo({ userAgent, platform: "", maxTouchPoints: 0 });
  const named = ["isChrome", "isEdge", "isFirefox", "isSafari"] as const;
  // Filtering all four flags shows that the expected one is set and the other three aren't.
  expect(named.filter((name) => info[name])).toEqual([browser]);
  expect(info.getBrowserVersion()).toBe(version);
});

test("old Edge is told from new Edge, and a tablet from the computer it claims to be", () => {
  const edge = (version: number) =>
    readDeviceInfo({ userAgent: `Edge/${version}.0`, platform: "Win32", maxTouchPoints: 0 }).isLegacyEdge;
  expect([edge(78), edge(79)]).toEqual([true, false]);
  // The user agent is that of desktop Safari; only the platform together with five touch points
  // gives the tablet away. It counts as mobile, but not as an iOS browser, since that flag goes by
  // the platform's name.
  const tablet = readDeviceInfo({ userAgent: safari, platform: "MacIntel", maxTouchPoints: 5 });
  expect([tablet.isiPadPretendingToBeMac, tablet.isMobileBrowser, tablet.isiOSBrowser]).toEqual([
    true,
    true,
    false,
  ]);
});
