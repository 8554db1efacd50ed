import { getObserverTree, observable, observableRef, runInAction, when } from "mobx";
import { OutdatedError, type ApiError } from "../api/api_error";
import { nextChance } from "../network/next_chance";
import { LatestOnly } from "../utils/latest_only";
import type { RequestState } from "./request_state";

export interface LoadedOptions {
  whenNeeded?: boolean;
  /** For what `Show` doesn't draw: is called once, however often it is asked for again. */
  tell?: (error: ApiError) => unknown;
}

/**
 * What is asked of the service, and how that went. `Show` draws it:
 *
 *     students = new Loaded(() => get<StudentList>("/api/class/students", { class_id }));
 *
 *     <Show loaded={students} empty={<NoStudents />}>{({ objects }) => <Rows of={objects} />}</Show>
 *
 * It asks at once, or `whenNeeded`: when `Show` draws it, or somebody calls `ensure`. So must what a component makes, as
 * React may begin a component several times; `useLoaded` sees to that. A store forgets a value by making a new one: a
 * late reply reaches nobody then.
 *
 * What didn't come is asked for again as long as somebody would see it.
 */
export class Loaded<Value> implements RequestState {
  @observableRef accessor value: Value | undefined;
  @observableRef accessor error: ApiError | undefined;
  @observable accessor isLoading = false;
  readonly #loads = new LatestOnly();

  constructor(
    private readonly request: () => Promise<Value>,
    private readonly options: LoadedOptions = {},
  ) {
    if (!options.whenNeeded) void this.load();
  }

  /** What is there, or else what comes: all who want it meanwhile wait for the same reply. Nothing after a failure. */
  ensure = async (): Promise<Value | undefined> => {
    if (this.value === undefined) await (this.isLoading ? when(() => !this.isLoading) : this.load());
    return this.value;
  };

  /** Asks again. What is there stays until the reply comes, and where it fails. */
  load = async (): Promise<void> => {
    runInAction(() => {
      this.isLoading = true;
      this.error = undefined;
    });
    const isLatest = this.#loads.start();
    await this.#ask(isLatest);
    if (!this.error || !isLatest()) return;
    this.options.tell?.(this.error);
    void this.#askAgain(isLatest);
  };

  retry = this.load;

  async #ask(isLatest: () => boolean): Promise<void> {
    // Whatever owns it may still be in its constructor.
    const outcome = await Promise.resolve()
      .then(this.request)
      .then(
        (value) => ({ value, error: undefined }),
        // Whoever waited for an outdated one has gone.
        (error: unknown) => ({ error: error instanceof OutdatedError ? undefined : (error as ApiError) }),
      );
    if (isLatest()) runInAction(() => Object.assign(this, outcome, { isLoading: false }));
  }

  get #isSeen(): boolean {
    return (["value", "error"] as const).some((name) => getObserverTree(this, name).observers);
  }

  /** Behind what says that it is missing. */
  async #askAgain(isLatest: () => boolean): Promise<void> {
    for (let failures = 1; this.error?.suggestedAction === "retry"; failures++) {
      await nextChance(failures);
      if (!isLatest() || !this.#isSeen) return;
      await this.#ask(isLatest);
    }
  }
}
