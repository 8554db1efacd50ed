import { action, observable, runInAction } from "mobx";
import { get } from "../../core/api/request";
import type { SubdomainCheck as Reply } from "../../core/records/classes";
import { LatestOnly } from "../../core/utils/latest_only";

const PAUSE_MS = 1000;

/** Says whether a blog's address is still free, once somebody has stopped typing it. */
export class SubdomainCheck {
  @observable accessor isChecking = false;
  @observable accessor isFree = false;
  /** Why it can't be used. */
  @observable accessor fault: string | undefined = undefined;
  /** What stands before it in the address. */
  @observable accessor prefix = `${window.location.origin}/blog/`;
  readonly #checks = new LatestOnly();
  #timer: ReturnType<typeof setTimeout> | undefined;

  /** `saved` is the blog's own, which needs no check. */
  @action follow(typed: string, saved?: string): void {
    this.end();
    this.isFree = false;
    this.fault = undefined;
    this.isChecking = typed !== "" && typed !== saved;
    if (this.isChecking) this.#timer = setTimeout(() => void this.#check(typed), PAUSE_MS);
  }

  @action end(): void {
    clearTimeout(this.#timer);
    this.#checks.start();
    this.isChecking = false;
  }

  async #check(subdomain: string): Promise<void> {
    const isLatest = this.#checks.start();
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
