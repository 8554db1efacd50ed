import { observable, runInAction } from "mobx";

/**
 * For buttons: a press while the work of the last one lasts does nothing. Spinners follow `isBusy`.
 *
 *     readonly saving = new OneAtATime();
 *     save = () => this.saving.run(async () => { … });
 */
export class OneAtATime {
  @observable accessor isBusy = false;

  async run(work: () => Promise<unknown>): Promise<void> {
    if (this.isBusy) return;
    runInAction(() => (this.isBusy = true));
    try {
      await work();
    } finally {
      runInAction(() => (this.isBusy = false));
    }
  }
}
