/*
 * Checks the texts that can be copied for browsers and the phone app, and that a release build
 * keeps its build number out of what is shown.
 */
import { beforeAll, expect, test, vi } from "vitest";
import type { NativeAppConfig } from "../../core/host/native_app_config";
import { loadi18nNamespaces } from "../../strings";
import { describeBrowser, describePhoneApp } from "./describe_device";

// The describing functions look up translated texts even where a test reads only `copied`.
beforeAll(loadi18nNamespaces);

const CHROME = "(KHTML, like Gecko) Chrome/131.0.0.0 Safari/537.36";

// The Edge row contains the Chrome text too, so Edge has to win there. The empty row also checks
// that no space trails after a missing version.
test.each([
  [`(Windows NT 10.0) ${CHROME} Edg/131.0.2903.86`, "Edge 131"],
  [`(X11; CrOS x86_64) ${CHROME}`, "Chrome 131"],
  ["(Macintosh) Version/17.4 Safari/605.1.15", "Safari 17.4"],
  ["(Windows NT 10.0; rv:133.0) Gecko/20100101 Firefox/133.0", "Firefox 133.0"],
  ["", "an unrecognized browser"],
])("%s is %s", (userAgent, browser) => {
  expect(describeBrowser(userAgent).copied).toEqual([browser, userAgent]);
});

test("only test builds of the phone app tell their number", () => {
  // This user agent is what makes the system come out as iOS below.
  vi.stubGlobal("navigator", { userAgent: "KivoraIOSWebView" });
  const config = { deviceType: "iPad", deviceOS: "17.1", version: "9.2", build: "77" } as NativeAppConfig;
  expect(describePhoneApp({ ...config, buildType: "beta" }).copied).toEqual([
    "iPad",
    "iOS 17.1",
    "Kivora Version: 9.2",
    "Build: 77",
  ]);
  // No other value in the configuration contains 77, so finding it could only mean the build
  // number.
  expect(describePhoneApp({ ...config, buildType: "release" }).shown.join()).not.toContain("77");
});
