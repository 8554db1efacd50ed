/** Timers by name, so that a new one replaces the last and none outlives its owner. */
export class Timers {
  readonly #timers = new Map<string, { timer: ReturnType<typeof setTimeout>; work: () => void }>();
  readonly #latest = new Map<string, () => void>();

  restart(name: string, milliseconds: number, work: () => void): void {
    this.cancel(name);
    const timer = setTimeout(() => this.finish(name), milliseconds);
    this.#timers.set(name, { timer, work });
  }

  /** Does at once what was still to come, if anything was. */
  finish(name: string): void {
    const pending = this.#timers.get(name);
    clearTimeout(pending?.timer);
    this.#timers.delete(name);
    pending?.work();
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

  cancel(name: string): void {
    clearTimeout(this.#timers.get(name)?.timer);
    this.#latest.delete(name);
    this.#timers.delete(name);
  }

  cancelAll(): void {
    for (const name of this.#timers.keys()) this.cancel(name);
  }
}
