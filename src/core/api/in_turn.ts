import { OutdatedError } from "./api_error";
import { watchVisit } from "./exchange";

/**
 * For switches and stars, on which people press again at once. Each request waits for the one before: the last press counts,
 * also when a reply gets lost and its request is sent once more.
 */
export class InTurn {
  /** Those that wait or are on their way. */
  count = 0;
  #last: Promise<unknown> = Promise.resolve();

  async send<Reply>(request: () => Promise<Reply>): Promise<Reply> {
    const isSameVisit = watchVisit();
    const before = this.#last;
    let end = () => {};
    this.#last = new Promise<void>((resolve) => (end = resolve));
    this.count++;
    try {
      await before;
      // What one person wanted isn't done in the name of the next.
      if (!isSameVisit()) throw new OutdatedError();
      return await request();
    } finally {
      this.count--;
      end();
    }
  }
}
