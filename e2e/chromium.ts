import { accessSync, constants } from "node:fs";
import { delimiter, join } from "node:path";
import { chromium, type Browser, type LaunchOptions } from "playwright-core";

/** Playwright wants a full path; people install Chromium in different places. */
export function findChromium(): string {
  if (process.env.CHROMIUM) return process.env.CHROMIUM;
  for (const folder of (process.env.PATH ?? "").split(delimiter)) {
    const file = join(folder, "chromium");
    try {
      accessSync(file, constants.X_OK);
      return file;
    } catch {
      // Not in this folder.
    }
  }
  throw new Error("Chromium was not found. Install it, or set CHROMIUM to its full path.");
}

const FEATURES_OFF = [
  // Each window gets an address bar that nobody sees, with pages of its own for what it would suggest, and a process
  // for the next page: as much work as the test itself.
  "PreloadTopChromeWebUI",
  "WebUIOmniboxPopup",
  "WebUIOmniboxAimPopup",
  "SpareRendererForSitePerProcess",
  // Playwright's own choice, which this list replaces.
  "AvoidUnnecessaryBeforeUnloadCheckSync",
  "DestroyProfileOnBrowserClose",
  "HttpsUpgrades",
  "PaintHolding",
  "HttpsFirstBalancedModeAutoEnable",
  "SuppressFullscreenFromUnfocusedView",
  "MediaRouter",
  "LensOverlay",
  "ThirdPartyStoragePartitioning",
  "AvoidCorsURLLoaderRestartOnRedirect",
  "OptimizationHints",
  "AimEnabled",
  "NetworkTimeServiceQuerying",
  "PreconnectToSearch",
];

/** As most people have it: a page that another site frames has storage of its own, and none of that site's cookies. */
export function launchStrictBrowser(): Promise<Browser> {
  const featuresOff = FEATURES_OFF.filter((name) => name !== "ThirdPartyStoragePartitioning");
  return launchBrowser(undefined, [
    "--test-third-party-cookie-phaseout",
    `--disable-features=${featuresOff.join(",")}`,
  ]);
}

export function launchBrowser(
  options?: LaunchOptions,
  further = [`--disable-features=${FEATURES_OFF.join(",")}`],
): Promise<Browser> {
  return chromium.launch({
    executablePath: findChromium(),
    args: [
      "--use-fake-device-for-media-stream",
      "--use-fake-ui-for-media-stream",
      "--disable-background-networking",
      "--disable-component-update",
      "--disable-quic",
      ...further,
      // Playwright asks where in a script each request began, and the browser would read it a second time to know.
      "--js-flags=--no-enable-lazy-source-positions",
    ],
    ...options,
  });
}
