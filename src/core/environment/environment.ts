import { buildSettings } from "../build_settings";

/** The phone app adds a mark of its own to the web view's user agent. */
function userAgentHolds(mark: string): boolean {
  return (globalThis.navigator?.userAgent ?? "").toLowerCase().includes(mark);
}

export function isIOSWebviewApp(): boolean {
  return userAgentHolds("kivoraioswebview");
}

export function isAndroidWebviewApp(): boolean {
  return userAgentHolds("kivoraandroidwebview");
}

/** Decides everywhere between the phone app's facilities and those of the browser. */
export function isMobileWebviewApp(): boolean {
  return isIOSWebviewApp() || isAndroidWebviewApp();
}

/** The host with its port, as `location.host` gives it. */
export function isTestEnvironment(host: string): boolean {
  const name = buildSettings.webDomain.split(".")[0];
  const testHosts = ["localhost", "127.0.0.1", "192.168", `beta.${name}`, `qa.${name}`, `schoolsqa.${name}`];
  return testHosts.some((start) => host.startsWith(start)) || host.includes(`latest.${name}`);
}

export function isPrEnv(setting = buildSettings.isPullRequest): boolean {
  return setting.trim().toLowerCase() === "true";
}
