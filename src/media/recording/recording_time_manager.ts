/** Measures how long a recording is, without its pauses, and tells once a second. */
export class RecordingTimeManager {
  #interval: ReturnType<typeof setInterval> | undefined;
  #startTime = 0;
  /** Of the pauses that are over. */
  #pausedMs = 0;
  #pauseStart: number | undefined;

  constructor(private readonly onIntervalTick?: (elapsedMs: number) => void) {}

  get isStarted(): boolean {
    return this.#interval !== undefined;
  }

  start(): void {
    this.stop();
    // Not the time of day: that may be set right in the middle of a recording.
    this.#startTime = performance.now();
    this.#interval = setInterval(() => this.onIntervalTick?.(this.getElapsedTimeMs()), 1000);
  }

  pause(): void {
    this.#pauseStart ??= performance.now();
  }

  resume(): void {
    this.#pausedMs = this.#pausedMsUntil(performance.now());
    this.#pauseStart = undefined;
  }

  stop(): void {
    clearInterval(this.#interval);
    this.#interval = this.#pauseStart = undefined;
    this.#startTime = this.#pausedMs = 0;
  }

  getElapsedTimeMs(): number {
    if (!this.isStarted) return 0;
    const now = performance.now();
    return Math.round(now - this.#startTime - this.#pausedMsUntil(now));
  }

  #pausedMsUntil(now: number): number {
    return this.#pausedMs + (this.#pauseStart === undefined ? 0 : now - this.#pauseStart);
  }
}
