import { isLtiSession } from "../../core/account/lti_launch";
import { COOKIES, LTI_COOKIE_OPTIONS, get, remove, set } from "../../core/storage/cookies";

const CHARACTERS = "0123456789ABCDEFGHIJKLMNOPQRSTUVWXYZabcdefghijklmnopqrstuvwxyz";
const STATE_LENGTH = 32;

/** Random and hard to guess. */
export function generateStateParam(length = STATE_LENGTH): string {
  let text = "";
  while (text.length < length) {
    for (const byte of crypto.getRandomValues(new Uint8Array(length))) {
      // The last few values would favour the first characters.
      if (byte < 248 && text.length < length) text += CHARACTERS[byte % CHARACTERS.length];
    }
  }
  return text;
}

/** Goes to the provider and comes back with the code, by which we know our own sign-in again. */
export function startState(inFrame = isLtiSession()): string {
  const state = generateStateParam();
  set(COOKIES.STATE_PARAM, state, inFrame ? LTI_COOKIE_OPTIONS : undefined);
  return state;
}

/** Whose code was checked in this tab: the phone app's link may bring it back without a state. */
const CHECKED_CODE = "oauth:checkedCode";

/**
 * "again": the first return without the right state. Sign-ins that began at the provider have none, so the page starts
 * one of its own. "refused": that didn't help, or the browser keeps no cookies.
 */
export function checkState({
  code,
  state,
}: {
  code?: string;
  state?: string;
}): "passed" | "again" | "refused" {
  const isOurs = Boolean(state) && state === get(COOKIES.STATE_PARAM);
  const isChecked = !state && Boolean(code) && code === sessionStorage.getItem(CHECKED_CODE);
  const hasMissed = get(COOKIES.HAS_MISSED_STATE_PARAM) === true;
  forgetState();
  sessionStorage.removeItem(CHECKED_CODE);
  if (isOurs && code) sessionStorage.setItem(CHECKED_CODE, code);
  if (isOurs || isChecked) return "passed";
  if (hasMissed) return "refused";
  set(COOKIES.HAS_MISSED_STATE_PARAM, true, isLtiSession() ? LTI_COOKIE_OPTIONS : undefined);
  return get(COOKIES.HAS_MISSED_STATE_PARAM) === true ? "again" : "refused";
}

function forgetState(): void {
  for (const name of [COOKIES.STATE_PARAM, COOKIES.HAS_MISSED_STATE_PARAM]) {
    remove(name);
    remove(name, LTI_COOKIE_OPTIONS);
  }
}
