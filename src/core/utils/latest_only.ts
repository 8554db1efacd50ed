/**
 * Tells the reply that is still wanted from those that come too late: of an earlier account, page or search.
 *
 *     const isLatest = this.#searches.start();
 *     const { result } = await get("/api/search", { text });
 *     if (!isLatest()) return;
 */
export class LatestOnly {
  #number = 0;

  /** Voids what was started before. */
  start(): () => boolean {
    const mine = ++this.#number;
    return () => mine === this.#number;
  }

  cancel(): void {
    this.#number++;
  }
}
