import { buildSettings } from "../../core/build_settings";
import { loadScript } from "../../core/utils/load_script";
import { LocationService, locationService } from "../data/location_service";

/** Keeps commands until the script has come, which then takes its place. */
interface CommandQueue {
  (...command: unknown[]): void;
  q?: unknown[][];
  l?: number;
}

declare global {
  var ga: CommandQueue | undefined;
}

const { scriptUrl, propertyId } = buildSettings.webAnalytics;
const VISITORS_PER_CENT = 5;

export function isWebAnalyticsBlocked(): boolean {
  return locationService.isCountryAGoogleBlockedCountries();
}

export function sendToWebAnalytics(...command: unknown[]): void {
  globalThis.ga?.(...command);
}

function load(): void {
  if (!scriptUrl || globalThis.ga) return;
  const queue: CommandQueue = (...command) => void (queue.q ??= []).push(command);
  queue.l = Date.now();
  globalThis.ga = queue;
  queue("create", propertyId, { cookieDomain: "auto", sampleRate: VISITORS_PER_CENT });
  // People's own blockers stop it, too.
  loadScript(scriptUrl).catch(() => {});
}

/** Some countries block the service. Where somebody is may turn out differently from what the last visit knew. */
export async function startWebAnalytics(): Promise<void> {
  const wasBlocked = isWebAnalyticsBlocked();
  if (!wasBlocked) load();
  try {
    await locationService.asyncUpdateLocationData();
  } catch {
    return;
  }
  if (!isWebAnalyticsBlocked()) load();
  else if (!wasBlocked && globalThis.ga && willBeBlocked()) window.location.reload();
}

/** A browser that keeps nothing would forget it with each start, and start for ever. */
function willBeBlocked(): boolean {
  return new LocationService().isCountryAGoogleBlockedCountries();
}
