import { observable, observableRef, reaction, runInAction } from "mobx";
import { useState, useSyncExternalStore } from "react";

/**
 * For buttons: a press while the work of the last one lasts does nothing. Spinners follow `isBusy`.
 *
 *     readonly saving = new OneAtATime();
 *     save = () => this.saving.run(async () => { … });
 */
export class OneAtATime<Task = unknown> {
  @observable accessor isBusy = false;
  /** What it does, or for whom, where several buttons wait for each other. */
  @observableRef accessor busyWith: Task | undefined;

  /** Answers what the work does, and nothing when it isn't begun. */
  async run<Outcome>(work: () => Promise<Outcome>, task?: Task): Promise<Outcome | undefined> {
    if (this.isBusy) return undefined;
    runInAction(() => Object.assign(this, { isBusy: true, busyWith: task }));
    try {
      return await work();
    } finally {
      runInAction(() => Object.assign(this, { isBusy: false, busyWith: undefined }));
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
