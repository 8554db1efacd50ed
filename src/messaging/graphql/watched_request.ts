import { observable, observableRef, reaction, runInAction, when } from "mobx";
import { ApiError, OutdatedError } from "../../core/api/api_error";
import type { RequestState } from "../../core/store/request_state";
import { LatestOnly } from "../../core/utils/latest_only";
import { tellApiError } from "../../design/dialogs/tell_api_error";
import { watchPerson } from "./ask";

const RETRY_MS = 5000;

/** What somebody waits for: spinners follow `isLoading`, and alerts show the `error` and offer the `retry`. */
export class WatchedRequest implements RequestState {
  @observable accessor isLoading = false;
  @observableRef accessor error: ApiError | undefined;
  retry: () => Promise<boolean> = async () => false;

  readonly #runs = new LatestOnly();

  /** Does nothing while it runs. `done` takes the answer over; resolves to whether it came to that. */
  async run<Reply>(send: () => Promise<Reply>, done: (reply: Reply) => void = () => {}): Promise<boolean> {
    return !this.isLoading && this.restart(send, done);
  }

  /** Takes the place of one that runs, whose answer no longer counts. */
  async restart<Reply>(send: () => Promise<Reply>, done: (reply: Reply) => void): Promise<boolean> {
    const isLatest = this.#runs.start();
    // What one person wanted is not done in the name of the next.
    const isSamePerson = watchPerson();
    this.retry = async () => isSamePerson() && this.run(send, done);
    this.#end(true);
    let reply: Reply;
    try {
      reply = await send();
    } catch (error) {
      if (isLatest()) this.#end(false, error instanceof OutdatedError ? undefined : (error as ApiError));
      if (error instanceof ApiError) return false;
      throw error;
    }
    if (!isLatest()) return false;
    runInAction(() => {
      this.isLoading = false;
      done(reply);
    });
    return true;
  }

  /** As `run`, but a failure isn't the end: resolves once a later try has an answer, or somebody closes the error. */
  async insist<Reply>(send: () => Promise<Reply>): Promise<Reply | undefined> {
    if (this.isLoading) return undefined;
    const replies: Reply[] = [];
    await this.run(send, (reply) => replies.push(reply));
    await when(() => !this.isLoading && !this.error);
    return replies[0];
  }

  /** As `run`, for what somebody chose in a menu that has closed since: a failure is told, and can be tried again. */
  async runOrTell<Reply>(send: () => Promise<Reply>, done: (reply: Reply) => void): Promise<boolean> {
    if (await this.run(send, done)) return true;
    const { error } = this;
    if (!error) return false;
    const action = await tellApiError(error, { retry: () => {} });
    this.forget();
    return action === "retry" && this.runOrTell(send, done);
  }

  /** Nobody waits for it any more, or somebody has closed its error. */
  forget(): void {
    this.#runs.cancel();
    this.#end(false);
  }

  #end(isLoading: boolean, error?: ApiError): void {
    runInAction(() => Object.assign(this, { isLoading, error }));
  }
}

/** One for each person, message or the like. */
export class WatchedRequests<Key extends string = string> {
  readonly #requests = new Map<Key, WatchedRequest>();

  of(key: Key): WatchedRequest {
    let request = this.#requests.get(key);
    if (!request) this.#requests.set(key, (request = new WatchedRequest()));
    return request;
  }

  forget(): void {
    for (const request of this.#requests.values()) request.forget();
  }
}

/** For what nobody waits for, so that nobody would try again either. Answers the function that ends it. */
export function retryQuietly(request: WatchedRequest, isQuiet: () => boolean = () => true): () => void {
  let timer: ReturnType<typeof setTimeout>;
  const stop = reaction(
    () => request.error?.suggestedAction === "retry" && isQuiet(),
    (isFailed) => {
      clearTimeout(timer);
      if (isFailed) timer = setTimeout(() => void request.retry(), RETRY_MS);
    },
    { fireImmediately: true },
  );
  return () => {
    stop();
    clearTimeout(timer);
  };
}
