/** Several may hold it closed at once; it opens when the last lets go. */
export class UpdateGate {
  #holders = 0;

  constructor(private readonly onOpen: () => void) {}

  get isClosed(): boolean {
    return this.#holders > 0;
  }

  /** Returns what lets go again. */
  hold(): () => void {
    this.#holders++;
    let isHeld = true;
    return () => {
      if (!isHeld) return;
      isHeld = false;
      this.#holders--;
      if (!this.isClosed) this.onOpen();
    };
  }

  during<T>(work: () => T): T {
    const release = this.hold();
    try {
      return work();
    } finally {
      release();
    }
  }
}
