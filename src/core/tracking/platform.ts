import { isAndroidWebviewApp, isIOSWebviewApp } from "../environment/environment";

/** The build calls itself "mobile"; in the phone app reports name the phone. */
export function toReportedPlatform(platform = "mobile"): string {
  if (platform !== "mobile") return platform;
  if (isIOSWebviewApp()) return "ios";
  return isAndroidWebviewApp() ? "android" : platform;
}
