/** Timers by name, so that a new one replaces the last and none outlives its owner. */
export class Timers {
  readonly #timers = new Map<string, ReturnType<typeof setTimeout>>();
  readonly #latest = new Map<string, () => void>();

  restart(name: string, milliseconds: number, work: () => void): void {
    this.cancel(name);
    const timer = setTimeout(() => {
      this.#timers.delete(name);
      work();
    }, milliseconds);
    this.#timers.set(name, timer);
  }

  /** Works at once, then no more than once in that time. The last request is never lost. */
  throttle(name: string, milliseconds: number, work: () => void): void {
    if (this.isRunning(name)) {
      this.#latest.set(name, work);
      return;
    }
    work();
    this.restart(name, milliseconds, () => {
      const latest = this.#latest.get(name);
      this.#latest.delete(name);
      if (latest) this.throttle(name, milliseconds, latest);
    });
  }

  isRunning(name: string): boolean {
    return this.#timers.has(name);
  }

  /** Returns whether it was still to come. */
  cancel(name: string): boolean {
    clearTimeout(this.#timers.get(name));
    this.#latest.delete(name);
    return this.#timers.delete(name);
  }

  cancelAll(): void {
    for (const name of this.#timers.keys()) this.cancel(name);
  }
}
