import { observable, reaction, runInAction } from "mobx";
import { useState, useSyncExternalStore } from "react";

/**
 * For buttons: a press while the work of the last one lasts does nothing. Spinners follow `isBusy`.
 *
 *     readonly saving = new OneAtATime();
 *     save = () => this.saving.run(async () => { … });
 */
export class OneAtATime {
  @observable accessor isBusy = false;

  /** Answers what the work does, and nothing when it isn't begun. */
  async run<Outcome>(work: () => Promise<Outcome>): Promise<Outcome | undefined> {
    if (this.isBusy) return undefined;
    runInAction(() => (this.isBusy = true));
    try {
      return await work();
    } finally {
      runInAction(() => (this.isBusy = false));
    }
  }
}

/** For components without a model. */
export function useOneAtATime(): Pick<OneAtATime, "isBusy" | "run"> {
  const [work] = useState(() => new OneAtATime());
  const isBusy = useSyncExternalStore(
    (notify) => reaction(() => work.isBusy, notify),
    () => work.isBusy,
  );
  return { isBusy, run: (task) => work.run(task) };
}
