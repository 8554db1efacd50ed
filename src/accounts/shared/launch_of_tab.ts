import { getLtiLaunchId } from "../../core/account/lti_launch";

const ID = "ltiLaunchId";
const CONTINUE_URL = "ltiContinueUrl";

interface KeptLaunch {
  id: string | null;
  continueUrl: string | null;
}

/** Clever and ClassLink lead away from Kivora and back, where their pages find the launch again. */
export function keepLaunch(id: string, continueUrl: string | null): void {
  localStorage.setItem(ID, id);
  sessionStorage.setItem(ID, id);
  if (continueUrl) localStorage.setItem(CONTINUE_URL, continueUrl);
}

/** What a tab that was closed has left behind belongs to whoever sat there, not to the next person who signs in. */
export function launchOfTab(): KeptLaunch {
  const id = localStorage.getItem(ID);
  const isOwn = id !== null && [sessionStorage.getItem(ID), getLtiLaunchId()].includes(id);
  if (id !== null && !isOwn) forgetLaunch();
  return { id: isOwn ? id : null, continueUrl: localStorage.getItem(CONTINUE_URL) };
}

/** It would turn a later sign-in into one for the learning platform. */
export function forgetLaunch(): void {
  localStorage.removeItem(ID);
  localStorage.removeItem(CONTINUE_URL);
  sessionStorage.removeItem(ID);
}
