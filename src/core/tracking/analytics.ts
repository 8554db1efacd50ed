import { buildSettings } from "../build_settings";
import { Collector } from "./collector";
import { toReportedPlatform } from "./platform";
import { getVisitorId } from "./visitor";

interface TrackingEvent {
  /** An area and an action, as in "CreativeTools:Frames", or a single word. */
  eventType: string;
  platform?: string;
  screen?: string;
  [property: string]: unknown;
}

const collector = new Collector(buildSettings.analytics);
const user: { id: string | null; properties: Record<string, unknown> } = { id: null, properties: {} };
let isEnabled = false;

/** Off until the service allows it; what happens before is not kept. */
export function setAmplitudeEnabled(enabled: boolean): void {
  isEnabled = enabled;
}

export function recordEvent({ eventType, ...properties }: TrackingEvent): void {
  if (!eventType) console.error("Tracking events must have an eventType.");
  else if (isEnabled) {
    const visitor = { visitorId: getVisitorId(), userId: user.id, device: readDevice() };
    collector.send("events", { eventType, ...visitor, properties });
  }
}

/** For code outside components, which has no tracking context. */
export function trackScreenEvent(
  eventType: string,
  screen = "",
  properties: Record<string, unknown> = {},
): void {
  recordEvent({ eventType, platform: toReportedPlatform(), ...(screen && { screen }), ...properties });
}

export function setAnalyticsUser(id: string | null, properties: Record<string, unknown>): void {
  Object.assign(user, { id, properties });
  if (isEnabled) collector.send("users", { visitorId: getVisitorId(), ...user });
}

/** Nothing that tells where somebody is. */
function readDevice() {
  return { language: navigator.language, system: navigator.platform, userAgent: navigator.userAgent };
}
