import { accessSync, constants } from "node:fs";
import { delimiter, join } from "node:path";
import { chromium, type BrowserContext, type BrowserContextOptions } from "playwright-core";

/** Nobody waits so long, but on a machine that has much else to do. */
const PATIENCE_MS = 60_000;

export interface DeviceOptions extends BrowserContextOptions {
  /** The editor also fetches the pictures of all menus that somebody might open. */
  fetchesAhead?: boolean;
  /** The test turns its clock, by `page.clock`. An open page would lose presses when it gets another one. */
  hasOwnClock?: boolean;
  /** The folder of a browser that keeps things on disk, for those who come back to it. Any other goes with its device. */
  profile?: string;
}

/** What is left for the page on the small laptops that most schools have, below a bar of bookmarks. */
export const LAPTOP = { width: 1366, height: 633 };

/** Devices come from there. In a plain browser each is a private window. */
export interface Browsers {
  newContext(options: DeviceOptions): Promise<BrowserContext>;
  close(): Promise<void>;
}

/** Somebody's own device. What moves arrives at once there, unless a journey wants to see `reducedMotion: null`. */
export async function newDevice(
  browser: Browsers,
  { fetchesAhead = false, hasOwnClock = false, ...options }: DeviceOptions,
): Promise<BrowserContext> {
  const device = await browser.newContext({ reducedMotion: "reduce", viewport: LAPTOP, ...options });
  if (hasOwnClock) await device.clock.install();
  if (!fetchesAhead) await device.addInitScript(fetchNothingAhead);
  device.setDefaultTimeout(PATIENCE_MS);
  return device;
}

/** More than a hundred pictures each time: a quarter of the work of a journey through the editor. */
function fetchNothingAhead(): void {
  const { fetch } = window;
  window.fetch = (address, options) =>
    options?.priority === "low" ? new Promise(() => {}) : fetch(address, options);
}

/** The whole browser: the installed one, or else Playwright's own. */
export function findChromium(): string {
  return findInstalled("chromium") ?? chromium.executablePath();
}

/** Playwright wants a full path; people install Chromium in different places. */
function findInstalled(...names: string[]): string | undefined {
  if (process.env.CHROMIUM) return process.env.CHROMIUM;
  const folders = (process.env.PATH ?? "").split(delimiter);
  const ending = process.platform === "win32" ? ".exe" : "";
  return names.flatMap((name) => folders.map((folder) => join(folder, name + ending))).find(isProgram);
}

function isProgram(file: string): boolean {
  try {
    accessSync(file, constants.X_OK);
    return true;
  } catch {
    return false;
  }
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

const SCRIPT_OPTIONS = [
  // Playwright asks where in a script each request began, and the browser would read it a second time to know.
  "--no-enable-lazy-source-positions",
  // To make scripts faster takes more work than it saves on pages that are closed after some seconds.
  "--no-maglev",
  "--no-turbofan",
];

interface LaunchOptions {
  /** As most people have it: a page that another site frames has storage of its own, and none of that site's cookies. */
  isStrict?: boolean;
  /** As with everybody's ordinary profile. Private windows keep everything in memory. */
  onDisk?: boolean;
}

export async function launchBrowser({
  isStrict = false,
  onDisk = Boolean(process.env.ON_DISK),
}: LaunchOptions = {}): Promise<Browsers> {
  const featuresOff = FEATURES_OFF.filter((name) => !isStrict || name !== "ThirdPartyStoragePartitioning");
  const options = {
    // Chromium without the windows that nobody sees is a fifth faster. Where it is missing, the whole one does. Where
    // neither is installed, Playwright takes its own.
    executablePath: findInstalled("chromium-headless-shell", "chromium"),
    // Most people see them, and they take room.
    ignoreDefaultArgs: ["--hide-scrollbars"],
    args: [
      "--use-fake-device-for-media-stream",
      "--use-fake-ui-for-media-stream",
      "--disable-background-networking",
      "--disable-component-update",
      "--disable-quic",
      ...(isStrict ? ["--test-third-party-cookie-phaseout"] : []),
      `--disable-features=${featuresOff.join(",")}`,
      `--js-flags=${SCRIPT_OPTIONS.join(",")}`,
    ],
  };
  if (!onDisk) return chromium.launch(options);
  return {
    // A browser has one profile, so each device is one of its own, and ends with it.
    async newContext({ profile = "", storageState, ...device }) {
      const context = await chromium.launchPersistentContext(profile, { ...options, ...device });
      if (typeof storageState === "object") await context.addCookies(storageState.cookies);
      return context;
    },
    close: async () => {},
  };
}
