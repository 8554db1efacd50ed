import { fetchNotificationData } from "../../../console/navigation/badge_polling";
import { post } from "../../../core/api/request";

const SHORTEST = 2000;
const LONGEST = 8000;

/** Tells the service what a family has seen: all of a moment together, and less and less often. */
export class SeenStateBatcher {
  readonly #known = new Set<string>();
  #toSend: string[] = [];
  #period = SHORTEST;
  #timer: ReturnType<typeof setTimeout> | undefined;

  start(): void {
    this.#timer = setTimeout(() => {
      this.#send();
      this.start();
    }, this.#period);
  }

  stop(): void {
    clearTimeout(this.#timer);
  }

  see(itemId: string): void {
    if (this.#known.has(itemId)) return;
    this.#known.add(itemId);
    this.#toSend.push(itemId);
  }

  #send(): void {
    const ids = this.#toSend;
    if (!ids.length) return;
    this.#toSend = [];
    this.#period = Math.min(2 * this.#period, LONGEST);
    post("/api/item/update_seen_state_v2", { item_ids: ids.join(",") }, { onlyNow: true }).then(
      () => void fetchNotificationData(),
      () => {
        // They go out again with the next ones.
        this.#toSend = [...ids, ...this.#toSend];
      },
    );
  }
}
