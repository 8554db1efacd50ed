import { buildSettings } from "../build_settings";
import { isPrEnv } from "../environment/environment";
import type { AppInitFlags } from "../flags/app_init_flags";
import { getBuildTags, type HostBuild } from "./error_reporting";
import { isInSample } from "./visitor";

/** Percentages of sessions. In production one in a hundred is enough, unless somebody asked for this very account. */
function getSampleRates(environment: string, flags: AppInitFlags) {
  if (flags["enable-datadog-rum-replay"]) return { session: 100, replay: 100 };
  const rate = flags["datadog-rum-session-sample-rate"];
  return { session: environment === "prod" ? Math.min(rate, 1) : rate, replay: 0 };
}

/** Watches how the page fares with real users, in a sample of sessions. */
export function initDatadog(environmentName: string, flags: AppInitFlags, host?: HostBuild): void {
  const { url, environment: pullRequestEnvironment } = buildSettings.monitoring;
  const { session, replay } = getSampleRates(environmentName, flags);
  if (!url || !isInSample(session)) return;
  const environment = (isPrEnv() && pullRequestEnvironment) || environmentName;
  void import("./monitoring_client").then(({ startMonitoring }) =>
    startMonitoring({
      environment,
      tracksInteractions: environmentName !== "prod",
      sessionReplaySampleRate: replay,
      context: getBuildTags(host),
    }),
  );
}
