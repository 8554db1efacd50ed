import { identity } from "../api/exchange";
import { buildSettings } from "../build_settings";
import { isPrEnv } from "../environment/environment";
import { getErrorStack } from "../logging/log_format";
import { openURLInNewWindow } from "../utils/open_url";
import { Collector } from "./collector";
import { traceNavigations } from "./performance_traces";
import { toReportedPlatform } from "./platform";
import { hideSecrets } from "./scrubbing";

const collector = new Collector(buildSettings.errorReporting);
const tags: Record<string, string | null | undefined> = {};
let environment: string | undefined;
let lastReportId = "";

export interface HostBuild {
  build?: string;
  bundleId?: string;
  installId?: string;
}

/** What all reports of this page say of it. */
export function getBuildTags({ build, bundleId, installId }: HostBuild = {}) {
  return {
    "kv.platform": toReportedPlatform(),
    "kv.mobile_build": build,
    "kv.bundle_id": bundleId,
    "kv.is_pr_env": String(isPrEnv()),
    "kv.install_id": installId,
  };
}

/** Once the settings are known; errors that nobody caught are reported from then on. */
export function initErrorReporting(environmentName: string, host?: HostBuild): void {
  environment = environmentName;
  Object.assign(tags, getBuildTags(host));
  if (!collector.isOn) return;
  window.addEventListener("error", ({ error, message }) => captureException(error ?? message));
  window.addEventListener("unhandledrejection", ({ reason }) => captureException(reason));
  traceNavigations();
}

export function isErrorReportingOn(): boolean {
  return collector.isOn && environment !== undefined;
}

export function setErrorReportTag(key: string, value: string | null): void {
  tags[key] = value;
}

export function captureException(error: unknown, extra?: Record<string, unknown>): void {
  if (!isErrorReportingOn()) return;
  lastReportId = crypto.randomUUID();
  collector.send("errors", {
    id: lastReportId,
    stack: withoutReleaseFolders(getErrorStack(error)) || String(error as string),
    url: hideSecrets(location.href),
    release: buildSettings.release,
    environment,
    tags,
    user: { id: identity().personId },
    extra,
  });
}

/** The same file lies in another folder on each server, and would count as another error. */
function withoutReleaseFolders(stack: string): string {
  return stack.replaceAll(/release\/(test|prod_py3|beta|prod)\//g, "");
}

/** The reporting service's own form, about the error that was reported last. */
export function showFeedbackDialog(): void {
  openURLInNewWindow(`${buildSettings.errorReporting.url}/feedback?report=${lastReportId}`);
}
