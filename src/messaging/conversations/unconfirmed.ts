import { action, observableRef } from "mobx";
import type { ApiError } from "../../core/api/api_error";
import type { RequestState } from "../../core/store/request_state";
import type { Message } from "../graphql/records";

/** A message that the service hasn't confirmed yet. */
export class PendingMessage {
  /** It loads from the beginning, also while it waits for its turn. */
  @observableRef accessor requestState: RequestState = { isLoading: true };

  /** Other words that went out under the same id, and may have arrived. */
  readonly #earlierWords: readonly string[];

  /** It looks like any other, but for its id: a temporary one, by which the service knows it again. */
  constructor(
    readonly message: Message,
    last?: PendingMessage,
  ) {
    this.#earlierWords = last ? [...last.#earlierWords, last.message.content] : [];
  }

  /** The message has arrived, but as it was before it was changed. */
  hasOtherWordsThan({ content }: Message): boolean {
    return content !== this.message.content && this.#earlierWords.includes(content);
  }

  get tempId(): string {
    return this.message.id;
  }

  @action wait(): void {
    this.requestState = { isLoading: true };
  }

  @action fail(error: ApiError, send: () => Promise<void>): void {
    const retry = () => {
      this.wait();
      return send();
    };
    this.requestState = { isLoading: false, error, retry };
  }

  @action end(): void {
    this.requestState = { isLoading: false };
  }
}

/** An edit that is on its way or was refused. The message itself shows the new words already. */
export interface UpdatingMessage {
  /** Somebody may remove the message meanwhile, and its words with it. */
  changed: Pick<Message, "content" | "item">;
  /** To which it returns when somebody gives up. */
  confirmed: Pick<Message, "content" | "item">;
  requestState: RequestState;
}
