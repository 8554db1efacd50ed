import { accountStore } from "../../core/account/account_store";
import { dropQuestions } from "../../core/api/exchange";
import { setRequestPolicy } from "../../core/api/request";
import { buildSettings } from "../../core/build_settings";
import { isMobileWebviewApp } from "../../core/environment/environment";
import { clockParams } from "../../core/utils/time_zone";
import { onConsoleEnd } from "../lifetime";
import { AccessErrors } from "./access_errors";
import { endInvalidSession } from "./end_session";

/** What the console adds to every request, and does about refusals that concern the whole page. */
export function setRequestPolicies(): void {
  const accessErrors = new AccessErrors();
  setRequestPolicy({
    params: () => consoleParams(accountStore.currentStudentId),
    onNoAccess: () => accessErrors.handle(),
    onSessionEnd: endInvalidSession,
  });
  onConsoleEnd(() => {
    setRequestPolicy({});
    dropQuestions();
  });
}

/** The token of a class's device doesn't say which student has picked their name there. */
export function consoleParams(studentId: string | false) {
  return {
    ...clockParams(),
    _bundle: isMobileWebviewApp() ? undefined : getBundle(),
    user_id: studentId || undefined,
  };
}

/** By this the service tells the test pages from the real one. */
function getBundle(): string {
  const { release, test, testHosts } = buildSettings.webBundles;
  return testHosts.split(" ").includes(window.location.host) ? test : release;
}
