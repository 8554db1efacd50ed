import { observableRef, runInAction } from "mobx";
import type { ApiError } from "../core/api/api_error";
import type { RequestState } from "../core/store/request_state";

/**
 * What the service is asked for when somebody first needs it, and which is then kept. A store forgets it by making a
 * new one: a late reply reaches nobody then.
 */
export class LoadOnce<Value> {
  @observableRef accessor value: Value | undefined;
  @observableRef accessor requestState: RequestState = { isLoading: false };
  #running?: Promise<Value | undefined>;

  constructor(private readonly request: () => Promise<Value>) {}

  /** Whoever asks meanwhile waits for the same reply. Resolves to nothing when it failed; the next call tries again. */
  load = async (): Promise<Value | undefined> => this.value ?? this.reload();

  /** What is there stays until the reply comes, and where that fails. */
  reload = (): Promise<Value | undefined> => {
    this.#running ??= this.#ask().finally(() => (this.#running = undefined));
    return this.#running;
  };

  async #ask(): Promise<Value | undefined> {
    runInAction(() => (this.requestState = { isLoading: true }));
    try {
      const value = await this.request();
      runInAction(() => {
        this.value = value;
        this.requestState = { isLoading: false };
      });
      return value;
    } catch (error) {
      const state = { isLoading: false, error: error as ApiError, retry: this.reload };
      runInAction(() => (this.requestState = state));
      return undefined;
    }
  }
}
