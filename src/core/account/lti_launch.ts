import { callbacksService } from "../callbacks/callbacks_service";

export const LTI_CHANGED = "lti.varChange";

/** The launch from a school's learning platform that this page belongs to; it lives as long as the page. */
let ltiLaunchId: string | null = null;

export function setLtiLaunchId(id: string | null): void {
  if (id === ltiLaunchId) return;
  ltiLaunchId = id;
  callbacksService.notify(LTI_CHANGED);
}

/** The address wins, also where the parameter stands behind the hash. */
export function getLtiLaunchId(): string | null {
  const address = globalThis.location?.href.replace("/#/", "/") ?? "";
  const query = address.split("#")[0].split("?")[1];
  return new URLSearchParams(query).getAll("lti_launch_id").at(-1) || ltiLaunchId;
}

/** Accounts of such a session are kept apart from the others. */
export function isLtiSession(): boolean {
  return getLtiLaunchId() !== null;
}
