import { action, observable, runInAction } from "mobx";
import { get } from "../../core/api/request";
import type { SubdomainCheck as Reply } from "../../core/records/classes";
import { TypingPause } from "../../core/utils/typing_pause";

/** Says whether a blog's address is still free, once somebody has stopped typing it. */
export class SubdomainCheck {
  @observable accessor isChecking = false;
  @observable accessor isFree = false;
  /** Why it can't be used. */
  @observable accessor fault: string | undefined = undefined;
  /** What stands before it in the address. */
  @observable accessor prefix = `${window.location.origin}/blog/`;
  readonly #typing = new TypingPause(1000);

  /** `saved` is the blog's own, which needs no check. */
  @action follow(typed: string, saved?: string): void {
    this.end();
    this.isFree = false;
    this.fault = undefined;
    this.isChecking = typed !== "" && typed !== saved;
    if (this.isChecking) this.#typing.after((isLatest) => this.#check(typed, isLatest));
  }

  @action end(): void {
    this.#typing.cancel();
    this.isChecking = false;
  }

  async #check(subdomain: string, isLatest: () => boolean): Promise<void> {
    // The service looks again before it takes the address.
    const reply = await get<Reply>("/api/class/blog/subdomain_available", { subdomain }).catch(() => null);
    if (!isLatest()) return;
    runInAction(() => {
      this.isChecking = false;
      if (!reply) return;
      this.isFree = reply.available;
      this.fault = reply.available ? undefined : reply.message;
      this.prefix = reply.url_prefix;
    });
  }
}
