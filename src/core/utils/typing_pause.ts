import { LatestOnly } from "./latest_only";

/**
 * Waits until somebody has stopped typing:
 *
 *     readonly #typing = new TypingPause(500);
 *     search = (text: string) => this.#typing.after(async (isLatest) => { … });
 */
export class TypingPause {
  #timer?: ReturnType<typeof setTimeout>;
  readonly #runs = new LatestOnly();

  constructor(private readonly milliseconds: number) {}

  /** Voids what was to be done, or is on its way, for what stood there before. */
  after(work: (isLatest: () => boolean) => unknown): void {
    this.cancel();
    const isLatest = this.#runs.start();
    this.#timer = setTimeout(() => void work(isLatest), this.milliseconds);
  }

  cancel(): void {
    clearTimeout(this.#timer);
    this.#runs.cancel();
  }
}
