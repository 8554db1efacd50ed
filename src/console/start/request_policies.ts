import { buildSettings } from "../../core/build_settings";
import { isMobileWebviewApp } from "../../core/environment/environment";
import { INVALID_SESSION_CODES } from "../../core/records/errors";
import { clearBrowserCookies } from "../../core/storage/cookies";
import { serverService } from "../requests/server_service";
import { utilService } from "../utils/util_service";
import { AccessErrors } from "./access_errors";
import { updateAppConfig } from "./app_config";
import { endInvalidSession } from "./end_session";

/** What the console adds to every request, and does about refusals that concern the whole page. */
export function setRequestPolicies(): void {
  const accessErrors = new AccessErrors();

  serverService.setConfigureAccountParamsCallback((params) => {
    if (!isMobileWebviewApp()) params._bundle = getBundle();
  });
  serverService.setLogoutCallback(() => {
    clearBrowserCookies();
    utilService.closeAllModals();
    updateAppConfig({ showClassNav: true });
  });
  serverService.setHandleAuthErrorCallback(() => accessErrors.handle());
  serverService.setAPIErrorCallback(({ error_code }, { authToken }) => {
    if (INVALID_SESSION_CODES.includes(error_code)) endInvalidSession(authToken);
    // The caller has a spinner to stop, at least.
    return false;
  });
}

/** By this the service tells the test pages from the real one. */
function getBundle(): string {
  const { release, test, testHosts } = buildSettings.webBundles;
  return testHosts.split(" ").includes(window.location.host) ? test : release;
}
