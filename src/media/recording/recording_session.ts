import { observable, observableRef, runInAction } from "mobx";
import { pausePlayers } from "../../core/environment/one_sound";
import { isNativeError } from "../../core/host/native_bridge";
import { loggingService } from "../../core/logging/logging_service";
import { tell } from "../../design/dialogs/ask";
import { isSecondPress } from "../../design/gestures/second_press";
import { ALERT_HANDLED, showMediaStartErrorAlert, type CaptureDevices } from "./media_start_error_alert";
import type { RecordingDevice } from "./recording_device";
import { RecordingState } from "./recording_state";
import { RecordingTimeManager } from "./recording_time_manager";

export interface RecordingSessionOptions<Recording> {
  /** What is recorded, for the log. */
  name: string;
  /** What the device asks for. */
  devices: CaptureDevices;
  /** The recording ends by itself then, as if somebody had pressed Done. */
  maxTimeMs: number;
  showUnsupportedAlert(): Promise<unknown>;
  /** Runs once the device is ready. False when somebody broke it off; the signal tells that it is no longer wanted. */
  countDown?(signal: AbortSignal): Promise<boolean>;
  onRecorded(recording: Recording, elapsedTimeMs: number): void;
  /** It is a good part longer, for whoever keeps it before its end. */
  onGrown?(): void;
  /** It has ended without a recording: somebody broke it off, or it failed. */
  onGivenUp?(hasFailed: boolean): void;
  /** Runs before the device acts on the new state. */
  onStateChanged?(state: RecordingState, previous: RecordingState): void;
}

const GROWTH_MS = 5000;

/**
 * One recorder with its state, clock and limit. It lives apart from the buttons that steer it, and may outlive them.
 * Failures are shown and logged here.
 */
export class RecordingSession<Recording> {
  @observableRef accessor state = RecordingState.OFF;
  /** Follows once a second. */
  @observable accessor elapsedTimeMs = 0;

  readonly #clock = new RecordingTimeManager((elapsed) => this.#onTick(elapsed));
  /** Aborted when nobody wants the recording any more. */
  #current = new AbortController();
  #lastStep: Promise<unknown> = Promise.resolve();
  #nextGrowthMs = GROWTH_MS;

  constructor(
    readonly device: RecordingDevice<Recording>,
    private options: RecordingSessionOptions<Recording>,
  ) {
    device.onInterrupted = () => {
      // What goes wrong at the start is told there.
      if (this.state.isActive()) void this.stop();
    };
  }

  /** For an owner that has changed, or took the session over from another in the middle of a recording. */
  setOptions(options: RecordingSessionOptions<Recording>): void {
    this.options = options;
  }

  get maxTimeMs(): number {
    return this.options.maxTimeMs;
  }

  /** For the last half minute the bar warns. */
  get isAboutToEnd(): boolean {
    return this.maxTimeMs - this.elapsedTimeMs < 30_000;
  }

  async start(): Promise<void> {
    if (!this.state.isOff()) return;
    pausePlayers();
    this.#setState(RecordingState.STARTING);
    const { signal } = (this.#current = new AbortController());
    const { device, options } = this;
    /** Whatever ends after the recording was broken off leads nowhere. */
    const step = async <Result>(work: Promise<Result>) => {
      const result = await work;
      signal.throwIfAborted();
      return result;
    };
    try {
      if (!(await step(device.isSupported()))) {
        await step(options.showUnsupportedAlert());
        this.#giveUp(true);
        return;
      }
      await step(device.prepare(signal));
      if (options.countDown && !(await step(options.countDown(signal)))) {
        this.cancel();
        return;
      }
      await step(device.start());
      this.#clock.start();
      this.#setState(RecordingState.RECORDING);
    } catch (error) {
      if (signal.aborted) return;
      this.#giveUp(true);
      await this.#reportStartError(error);
    }
  }

  async pause(): Promise<void> {
    if (!this.state.isRecording()) return;
    this.#clock.pause();
    this.#setState(this.state.pause());
    await this.#inTurn(() => {
      // A device that was only going on has just started it again.
      this.#clock.pause();
      return this.device.pause();
    }).catch(() => {});
  }

  /** No second counts before the device hears. When it fails, the recording rests and can still be finished. */
  async resume(): Promise<void> {
    if (!this.state.isPaused()) return;
    const { signal } = this.#current;
    this.#setState(this.state.resume());
    try {
      await this.#inTurn(async () => {
        await this.device.resume();
        this.#clock.resume();
      });
    } catch (error) {
      if (signal.aborted) return;
      if (this.state.isRecording()) this.#setState(RecordingState.PAUSED);
      await this.#reportStartError(error);
    }
  }

  /** For the button that does both: children tap it twice, and would speak to a recorder that rests. */
  async pauseOrResume(): Promise<void> {
    if (isSecondPress()) return;
    await (this.state.isPaused() ? this.resume() : this.pause());
  }

  /** Ends the recording and hands it to `onRecorded`. What is only starting is broken off. */
  async stop(): Promise<void> {
    if (this.state === RecordingState.STARTING) this.cancel();
    if (!this.state.isActive()) return;
    const { signal } = this.#current;
    const elapsed = Math.min(this.#clock.getElapsedTimeMs(), this.maxTimeMs);
    this.#resetClock();
    this.#setState(this.state.stop());
    try {
      const recording = await this.#inTurn(() => this.device.stop());
      if (signal.aborted) return;
      if (!recording) throw new Error("The recorder gave no recording.");
      runInAction(() => {
        // The owner shows the recording at the moment when the bar goes.
        this.options.onRecorded(recording, elapsed);
        this.#setState(RecordingState.OFF);
      });
    } catch (error) {
      if (signal.aborted) return;
      this.#giveUp(true);
      await this.#reportStopError(error);
    }
  }

  /** Gives the microphone and camera back at once and drops what was recorded. */
  cancel(): void {
    this.#giveUp(false);
  }

  /** Like `cancel`, for an owner that goes away and wants to hear nothing more. */
  dispose(): void {
    if (this.state.isOff()) return;
    this.#current.abort();
    this.#resetClock();
    this.device.cancel().catch(() => {});
    // A step that never ends must not keep the next recording waiting.
    this.#lastStep = Promise.resolve();
    this.#setState(RecordingState.OFF);
  }

  #giveUp(hasFailed: boolean): void {
    if (this.state.isOff()) return;
    this.dispose();
    this.options.onGivenUp?.(hasFailed);
  }

  /** A device that is still resuming can't be paused yet. */
  #inTurn<Result>(step: () => Promise<Result>): Promise<Result> {
    const { signal } = this.#current;
    const result = this.#lastStep.then(() => {
      signal.throwIfAborted();
      return step();
    });
    this.#lastStep = result.catch(() => {});
    return result;
  }

  #onTick(elapsed: number): void {
    if (elapsed >= this.maxTimeMs) void this.stop();
    else this.elapsedTimeMs = elapsed;
    if (elapsed < this.#nextGrowthMs) return;
    this.#nextGrowthMs = elapsed + GROWTH_MS;
    this.options.onGrown?.();
  }

  #resetClock(): void {
    this.#clock.stop();
    this.#nextGrowthMs = GROWTH_MS;
    this.elapsedTimeMs = 0;
  }

  #setState(state: RecordingState): void {
    const previous = this.state;
    this.state = state;
    this.options.onStateChanged?.(state, previous);
  }

  async #reportStartError(error: unknown): Promise<void> {
    if (error instanceof Error && error.message === ALERT_HANDLED) return;
    const { name, devices } = this.options;
    loggingService.error(`GetUserMedia error: ${name}`, { error, constraints: devices });
    await showMediaStartErrorAlert(error, devices);
  }

  async #reportStopError(error: unknown): Promise<void> {
    const { name, devices } = this.options;
    loggingService.error(`Recording failed: ${name}`, { error });
    if (isNativeError(error)) await showMediaStartErrorAlert(error, devices);
    else await tell({ title: { i18nKey: "common:genericErrorTitle" }, isOverWork: true });
  }
}
