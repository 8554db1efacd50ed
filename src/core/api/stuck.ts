import { observable, runInAction } from "mobx";
import { isOnline, noteLostReply } from "../network/lost_line";
import { hearNetworkChanges } from "../network/use_online_status";

/** Milliseconds until people wonder. */
const PATIENCE = 3000;

/** What people have sent and nothing gets through. */
class Stuck {
  @observable accessor count = 0;
  /** All of it has arrived after all, as far as that is known. */
  @observable accessor hasArrived = false;
}

export const stuck = new Stuck();

/** Something is on its way, and stuck once the line is known to be lost. Answers what ends that, and tells whether it was. */
export function watchArrival(onStuck: () => void): (hasArrived: boolean) => boolean {
  let isStuck = false;
  let stopHearing = () => {};
  const look = () => {
    if (isStuck || isOnline()) return;
    isStuck = true;
    onStuck();
    const hasArrived = stuck.count === 0 || stuck.hasArrived;
    runInAction(() => Object.assign(stuck, { count: stuck.count + 1, hasArrived }));
  };
  // Whoever presses on a line that is known to be lost may close the tab at once.
  const patience = isOnline() ? PATIENCE : 0;
  const timer = setTimeout(() => {
    if (!globalThis.window) return;
    stopHearing = hearNetworkChanges(look);
    look();
    noteLostReply();
  }, patience);
  return (hasArrived) => {
    clearTimeout(timer);
    stopHearing();
    if (isStuck) {
      runInAction(() => {
        stuck.count--;
        stuck.hasArrived &&= hasArrived;
      });
    }
    return isStuck;
  };
}
