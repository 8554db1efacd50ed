/*
 * Turns a user agent or the phone app's configuration into two lists of lines: `shown` for the
 * screen, mostly translated, and `copied` for the clipboard, whose labels stay English in every
 * language.
 */
import { findBrowser } from "../../core/environment/device_info";
import { isIOSWebviewApp } from "../../core/environment/environment";
import type { NativeAppConfig } from "../../core/host/native_app_config";
import { t } from "../../strings";

interface DeviceDescription {
  shown: string[];
  copied: string[];
}

/** Names under which support knows some browsers. */
const BROWSER_NAMES: Partial<Record<string, string>> = {
  "": "an unrecognized browser",
  IE: "Internet Explorer",
  Opera: "opera",
  "Mobile Safari": "Safari",
};

export function describeBrowser(userAgent: string): DeviceDescription {
  const { browser, version } = findBrowser(userAgent);
  // Chromium counts as Chrome too. A name without an entry above is kept as it was found.
  const browserName = browser.startsWith("Chrom") ? "Chrome" : (BROWSER_NAMES[browser] ?? browser);
  // Only these two put something worth telling after the first dot.
  const browserVersion = /Safari|Firefox/.test(browser) ? version : version.split(".")[0]!;
  // Edge 131.0.2903.86 is cut to 131, while Firefox 133.0 stays whole. An empty version leaves a
  // space after the name, which trim() removes from the copied line.
  return {
    shown: [t("deviceInformation:browserInfoBlurb", { browserName, browserVersion }), userAgent],
    copied: [`${browserName} ${browserVersion}`.trim(), userAgent],
  };
}

export function describePhoneApp(config: NativeAppConfig): DeviceDescription {
  const { deviceType = "", deviceOS = "", version: kivoraVersion = "", build, buildType } = config;
  // Whatever isn't the iOS app is called Android here.
  const osVersion = `${isIOSWebviewApp() ? "iOS" : "Android"} ${deviceOS}`;
  // Only the exact value "release" hides the number; a missing build type still shows it. Both
  // lists leave the line out when there is no number.
  const buildNumber = buildType === "release" ? undefined : build;
  return {
    shown: [
      t("deviceInformation:deviceInfoBlurb", { deviceType, osVersion }),
      t("deviceInformation:kivoraVersionBlurb", { kivoraVersion }),
      ...(buildNumber ? [t("deviceInformation:buildNumber", { buildNumber })] : []),
    ],
    copied: [
      deviceType,
      osVersion,
      `Kivora Version: ${kivoraVersion}`,
      ...(buildNumber ? [`Build: ${buildNumber}`] : []),
    ],
  };
}
