import { observableRef, when } from "mobx";
import { WatchedRequest } from "./graphql/watched_request";

/**
 * What the service is asked for when somebody first needs it, and which is then kept. A store forgets it by making a
 * new one: a late reply reaches nobody then.
 */
export class LoadOnce<Value> {
  @observableRef accessor value: Value | undefined;
  readonly requestState = new WatchedRequest();

  constructor(private readonly request: () => Promise<Value>) {}

  /** Resolves to nothing when it fails; the next call tries again. */
  load = async (): Promise<Value | undefined> => this.value ?? this.reload();

  /** What is there stays until the reply comes. Whoever asks meanwhile waits for the same one. */
  reload = async (): Promise<Value | undefined> => {
    const { requestState } = this;
    if (requestState.isLoading) await when(() => !requestState.isLoading);
    else await requestState.run(this.request, (value) => (this.value = value));
    return requestState.error ? undefined : this.value;
  };
}
