import { accountStore } from "../../core/account/account_store";
import { browserHistory } from "../../core/routing/history";

let stopWaiting = () => {};

/**
 * While another account comes in, the page isn't started again for changed flags: that would forget where the person
 * is going.
 */
export function startAccountSwitch(): void {
  stopWaiting();
  accountStore.setIsAccountSwitchInProgress(true);
}

export function endAccountSwitch(): void {
  stopWaiting();
  accountStore.setIsAccountSwitchInProgress(false);
}

/** Once the person has arrived somewhere, and the new screen had a moment to begin. */
export function finishAccountSwitchAfterNavigation(delay = 1000): void {
  stopWaiting();
  const unlisten = browserHistory.listen(() => {
    unlisten();
    const timer = setTimeout(endAccountSwitch, delay);
    stopWaiting = () => clearTimeout(timer);
  });
  stopWaiting = unlisten;
}
