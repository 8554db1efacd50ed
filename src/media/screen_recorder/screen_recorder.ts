import type { AssetData } from "../../core/assets/asset_data";
import type { RecordingDevice } from "../recording/recording_device";
import { RecordingState } from "../recording/recording_state";
import { RecordingTimeManager } from "../recording/recording_time_manager";
import { RecordingType, type FrameCapturer, type ThumbnailInfo } from "./frame_capturer";
import { NativeFrameCapturer } from "./native_frame_capturer";
import { RecorderFrameCapturer } from "./recorder_frame_capturer";

/** What is recorded: the canvas of a page, with its two layers. */
export interface RecordedCanvas {
  width: number;
  height: number;
  /** The page. */
  lowerCanvasEl: HTMLCanvasElement;
  /** The stroke that is just being drawn. */
  upperCanvasEl: HTMLCanvasElement;
  toDataURL(): string;
  on(name: "after:render" | "kivoraBrush:render", handler: () => void): () => void;
}

export interface ScreenRecording extends AssetData {
  /** It went on while another page was shown. */
  isMultipageRecording: boolean;
}

const FRAME_MS = 1000 / 30;
/** Displays don't keep time to the millisecond. */
const TOLERANCE_MS = 4;

/** Films what somebody draws on a page, with their voice. */
export class ScreenRecorder implements RecordingDevice<ScreenRecording> {
  onInterrupted?: () => void;
  readonly #clock = new RecordingTimeManager();
  #canvas: RecordedCanvas | undefined;
  #state = RecordingState.OFF;
  #stopListening = () => {};
  /** Aborted when the recording is dropped. */
  #signal = new AbortController().signal;

  /** The display's time at its latest frame. */
  #frameTime = 0;
  #frame = 0;
  #frameInterval = FRAME_MS;
  /** The copy that is being made. It rejects when no more can be made. */
  #copying: Promise<void> = Promise.resolve();
  #lastCopyTime = -Infinity;
  #lastChangeTime = Infinity;

  #thumbnail: ThumbnailInfo | undefined;
  #isMultipage = false;

  constructor(
    private readonly capturer: FrameCapturer,
    private readonly recordingCanvas: HTMLCanvasElement,
    /** Films only what changes. */
    private readonly enablePerChangeFrameCapture: boolean,
  ) {
    capturer.onInterrupted = () => this.onInterrupted?.();
  }

  static create(enablePerChangeFrameCapture: boolean, useVp8Codec: boolean): ScreenRecorder {
    const canvas = document.createElement("canvas");
    const capturer = NativeFrameCapturer.canBeUsed()
      ? new NativeFrameCapturer(canvas)
      : new RecorderFrameCapturer(RecordingType.SCREEN, canvas, useVp8Codec);
    return new ScreenRecorder(capturer, canvas, enablePerChangeFrameCapture);
  }

  /** Also in the middle of a recording: another page has a canvas of its own. */
  setCanvas(canvas: RecordedCanvas | undefined): void {
    this.#canvas = canvas;
    if (canvas && this.#state.isActive()) this.#listenToChanges();
  }

  isSupported(): Promise<boolean> {
    return this.capturer.isSupported();
  }

  getElapsedTimeMs(): number {
    return this.#clock.getElapsedTimeMs();
  }

  readFilm(): Blob | undefined {
    return this.capturer.readSoFar?.();
  }

  async prepare(signal: AbortSignal): Promise<void> {
    this.#expectState("prepare for", RecordingState.OFF);
    this.#state = RecordingState.STARTING;
    this.#signal = signal;
    try {
      await this.capturer.requestPermissions(signal);
    } catch (error) {
      // Otherwise it is off already, or starts anew.
      if (!signal.aborted) this.#state = RecordingState.OFF;
      throw error;
    }
  }

  async start(): Promise<void> {
    this.#expectState("start", RecordingState.STARTING);
    const signal = this.#signal;
    try {
      const { width, height } = this.#getCanvas("start recording");
      Object.assign(this.recordingCanvas, { width, height });
      this.#copyLayers();
      this.#state = RecordingState.RECORDING;
      await this.capturer.start();
      signal.throwIfAborted();
    } catch (error) {
      if (!signal.aborted) await this.cancel();
      throw error;
    }
    this.#clock.start();
    this.#listenToChanges();
    this.#requestFrame();
  }

  async pause(): Promise<void> {
    this.#expectState("pause", RecordingState.RECORDING);
    this.#clock.pause();
    this.#state = RecordingState.PAUSED;
    await this.capturer.pause(this.#frameTime);
  }

  async resume(): Promise<void> {
    this.#expectState("resume", RecordingState.PAUSED);
    this.#getCanvas("resume recording");
    await this.capturer.resume(this.#frameTime);
    this.#clock.resume();
    this.#state = RecordingState.RECORDING;
  }

  /** Gives nothing when it is stopping already. */
  async stop(): Promise<ScreenRecording | undefined> {
    if (this.#state === RecordingState.STOPPING) return undefined;
    this.#expectState("stop", RecordingState.RECORDING, RecordingState.PAUSED);
    this.#state = RecordingState.STOPPING;
    const durationInSeconds = this.getElapsedTimeMs() / 1000;
    const { width, height } = this.recordingCanvas;
    const isMultipageRecording = this.#isMultipage;
    try {
      await this.#copying;
      this.#thumbnail ??= this.#takeThumbnail();
      // A hidden page has had no frame for a while.
      const video = await this.capturer.stop(this.#thumbnail, performance.now());
      if (!video) return undefined;
      const { codecs = "unknown", sizeInBytes = video.fileSize } = video.videoInfo ?? {};
      return {
        ...video,
        isMultipageRecording,
        duration: video.duration ?? durationInSeconds,
        videoInfo: { codecs, sizeInBytes, durationInSeconds, width, height },
      };
    } finally {
      this.#reset();
    }
  }

  async cancel(): Promise<void> {
    this.#reset();
    await this.capturer.stopRecordingTracks();
  }

  /** Call it before another page is shown: the poster shows the first page that was left. */
  setIsMultipageRecording(): void {
    this.#isMultipage = true;
    this.#thumbnail ??= this.#takeThumbnail();
  }

  #reset(): void {
    cancelAnimationFrame(this.#frame);
    this.#stopListening();
    this.#clock.stop();
    this.#state = RecordingState.OFF;
    this.#isMultipage = false;
    this.#thumbnail = undefined;
    this.#frameInterval = FRAME_MS;
    this.#lastCopyTime = -Infinity;
    this.#copying = Promise.resolve();
  }

  #requestFrame(): void {
    this.#frame = requestAnimationFrame((time) => void this.#onFrame(time));
  }

  /** One after another: a slow capturer gets fewer frames. */
  async #onFrame(time: number): Promise<void> {
    const signal = this.#signal;
    this.#frameTime = time;
    if (this.#state.isRecording() && this.#isFrameDue(time)) {
      this.#copying = this.#captureFrame(time);
      try {
        await this.#copying;
      } catch {
        // `stop` tells why.
        this.onInterrupted?.();
        return;
      }
    }
    if (!signal.aborted && this.#state.isActive()) this.#requestFrame();
  }

  #isFrameDue(time: number): boolean {
    const hasChanged = !this.enablePerChangeFrameCapture || this.#lastChangeTime >= this.#lastCopyTime;
    return hasChanged && time - this.#lastCopyTime >= this.#frameInterval - TOLERANCE_MS;
  }

  async #captureFrame(time: number): Promise<void> {
    this.#lastCopyTime = time;
    this.#copyLayers();
    if (await this.capturer.capture(time)) this.#frameInterval++;
  }

  #copyLayers(): void {
    const { lowerCanvasEl, upperCanvasEl } = this.#getCanvas("capture frame");
    const { width, height } = this.recordingCanvas;
    // Somebody may turn the tablet or hide the tools meanwhile, and circles must stay round.
    const scale = Math.min(width / lowerCanvasEl.width, height / lowerCanvasEl.height);
    const size = [lowerCanvasEl.width * scale, lowerCanvasEl.height * scale] as const;
    const place = [(width - size[0]) / 2, (height - size[1]) / 2] as const;
    const context = this.recordingCanvas.getContext("2d")!;
    // Where the page is see-through, the frame before would shine on.
    context.fillStyle = "white";
    context.fillRect(0, 0, width, height);
    context.drawImage(lowerCanvasEl, ...place, ...size);
    context.drawImage(upperCanvasEl, ...place, ...size);
  }

  #takeThumbnail(): ThumbnailInfo {
    return { timestamp: this.getElapsedTimeMs(), url: this.#getCanvas("take a picture").toDataURL() };
  }

  #listenToChanges(): void {
    this.#stopListening();
    if (!this.enablePerChangeFrameCapture) return;
    this.#lastChangeTime = this.#frameTime;
    const noteChange = () => (this.#lastChangeTime = this.#frameTime);
    const canvas = this.#getCanvas("follow changes");
    const stops = [canvas.on("after:render", noteChange), canvas.on("kivoraBrush:render", noteChange)];
    this.#stopListening = () => stops.forEach((stop) => stop());
  }

  #getCanvas(purpose: string): RecordedCanvas {
    if (!this.#canvas) throw new Error(`Can't ${purpose} while fabricCanvas is null`);
    return this.#canvas;
  }

  #expectState(action: string, ...expected: RecordingState[]): void {
    if (expected.includes(this.#state)) return;
    const lineBreak = `\n${" ".repeat(16)}`;
    const states = expected.map(({ _status }) => _status).join(` or${lineBreak}`);
    throw new Error(
      `Can't ${action} recording in state ${this.#state._status},${lineBreak}expected state ${states}`,
    );
  }
}
