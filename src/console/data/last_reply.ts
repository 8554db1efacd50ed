import { observableRef } from "mobx";
import { clearWithUser } from "../../core/store/user_data";
import { whileConsoleRuns } from "../lifetime";
import type { Renewal } from "./record_cache";

/**
 * Keeps one answer, the one that was asked for last: going back to something else asks again. It goes with the account.
 */
export class LastReply<Reply> {
  @observableRef accessor #reply: { key: string; value: Reply } | null = null;
  #asked: { key: string; reply: Promise<Reply> } | null = null;

  constructor() {
    clearWithUser({ clearUserData: () => this.clear() });
    whileConsoleRuns(() => this.clear());
  }

  load(key: string, load: () => Promise<Reply>, { fresh = false }: Renewal = {}): Promise<Reply> {
    if (this.#asked?.key === key && !fresh) return this.#asked.reply;
    const asked = { key, reply: load() };
    this.#asked = asked;
    asked.reply.then(
      (value) => {
        if (this.#asked === asked) this.#reply = { key, value };
      },
      () => {
        if (this.#asked === asked) this.#asked = null;
      },
    );
    return asked.reply;
  }

  /** What has come already. */
  peek(key: string): Reply | null {
    return this.#reply?.key === key ? this.#reply.value : null;
  }

  clear(): void {
    this.#asked = null;
    this.#reply = null;
  }
}
