import { allAnswered } from "../api/press_order";
import { callbacksService } from "../callbacks/callbacks_service";
import { isMobileWebviewApp } from "../environment/environment";
import { hasLostSignIn } from "./open_account";
import { EVENTS } from "./stored_accounts";

/**
 * A page goes with the sign-in that it shows: `loadAnew` follows as soon as the device no longer knows that.
 * Nobody is asked: what people have begun is kept for them. Answers what ends the watch.
 */
export function followSignIn(loadAnew: () => void): () => void {
  // The phone app has one page, and keeps the accounts itself.
  if (isMobileWebviewApp()) return () => {};
  const listeners = new AbortController();
  const { signal } = listeners;
  const check = async () => {
    if (!(await hasLostSignIn()) || signal.aborted) return;
    stop();
    // However slow the line is, nobody reads on. What they had sent arrives first, which a notice tells.
    document.body.style.visibility = "hidden";
    await allAnswered();
    BeforeUnloadEvent.prototype.preventDefault = () => {};
    loadAnew();
  };
  const stopHearing = callbacksService.register(EVENTS.ACCOUNTS_CHANGED, check);
  const stop = () => {
    listeners.abort();
    stopHearing();
  };
  // That may come before what another tab has removed is gone in this one, too.
  window.addEventListener("storage", ({ newValue }) => newValue === null && void check(), { signal });
  // Neither a page that Back brings back nor a tab that slept has heard anything.
  window.addEventListener("pageshow", ({ persisted }) => persisted && void check(), { signal });
  document.addEventListener("visibilitychange", () => document.hidden || void check(), { signal });
  return stop;
}
