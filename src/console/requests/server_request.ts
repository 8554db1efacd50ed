import { observable, observableRef, runInAction } from "mobx";
import type { ErrorDict } from "../../core/records/errors";

/** A request on its way: screens bind spinners to it and cancel it when they are left. */
export class ServerRequest<Response = unknown> {
  @observable accessor isLoading = true;
  @observable accessor isCancelled = false;
  @observableRef accessor errorDict: ErrorDict | null = null;
  @observableRef accessor response: Response | null = null;
  readonly #abort = new AbortController();

  constructor(
    readonly url: string,
    /** Of the account that asked, which another may have followed meanwhile. */
    readonly authToken: string | undefined,
  ) {}

  get signal(): AbortSignal {
    return this.#abort.signal;
  }

  /** None of its callbacks runs afterwards. */
  cancel(): void {
    runInAction(() => (this.isCancelled = true));
    this.#abort.abort();
  }
}
