/*
 * Turns the steps of a recording into messages for the host, with the canvas as a JPEG data URL
 * wherever a frame belongs to the step. The messages go through `send`, which gives undefined when
 * the host can't take them. Starting, resuming, capturing and stopping wait for the answer, while
 * pausing and cancelling don't.
 */
import type { AssetData } from "../../core/assets/asset_data";
import { AssetType } from "../../core/assets/file_types";
import { getHubkitAssetFileData } from "../../core/host/hubkit_asset";
import { NativeBridge, NativeNamespace } from "../../core/host/native_bridge";
import type { CapturedVideo, FrameCapturer, ThumbnailInfo } from "./frame_capturer";

const FRAME_QUALITY = 0.85;

/** Sends each frame to the phone app, which records the microphone and makes the film. */
export class NativeFrameCapturer implements FrameCapturer {
  constructor(private readonly recordingCanvas: HTMLCanvasElement) {}

  static canBeUsed(): boolean {
    return NativeBridge.canSendMessage(messageOf("requestDrawingRecordingPermission"));
  }

  isSupported = async () => true;

  async requestPermissions(): Promise<void> {
    await send("requestDrawingRecordingPermission");
  }

  async start(): Promise<void> {
    const { width, height } = this.recordingCanvas;
    await send("startDrawingRecording", { canvasSize: { width, height } });
  }

  // Not every host answers these two.

  async pause(timeMs: number): Promise<void> {
    // The frame is still drawn before this returns; only the answer is left alone. The empty catch
    // keeps a refusal from becoming an unhandled rejection.
    void send("pauseDrawingRecording", this.#frame(timeMs)).catch(() => {});
  }

  async stopRecordingTracks(): Promise<void> {
    void send("cancelDrawingRecording").catch(() => {});
  }

  async resume(timeMs: number): Promise<void> {
    await send("resumeDrawingRecording", this.#frame(timeMs));
  }

  async capture(timeMs: number): Promise<boolean> {
    return (await send("processDrawingRecordingFrame", this.#frame(timeMs))) === "requestLowerFrameRate";
  }

  async stop(thumbnail: ThumbnailInfo | undefined, timeMs: number): Promise<CapturedVideo | undefined> {
    // Two units travel together here: the poster's `timestamp` stays in milliseconds, while
    // `recordingFrameTimestamp` is in seconds. Without a poster the spread adds nothing.
    const parameters = { ...thumbnail, ...this.#frame(timeMs) };
    const video = (await send("stopDrawingRecording", parameters)) as AssetData | undefined;
    return video && getHubkitAssetFileData(video, AssetType.Video);
  }

  #frame(timeMs: number) {
    return {
      recordingFrame: this.recordingCanvas.toDataURL("image/jpeg", FRAME_QUALITY),
      recordingFrameTimestamp: timeMs / 1000,
    };
  }
}

const messageOf = (action: string, parameters?: Record<string, unknown>) => ({
  namespace: NativeNamespace.DrawAndRecord,
  action,
  parameters,
});

async function send(action: string, parameters?: Record<string, unknown>): Promise<unknown> {
  const message = messageOf(action, parameters);
  // A message the host doesn't know is no error: the caller gets undefined, which `capture` reads
  // as no wish for fewer frames and `stop` as no video.
  return NativeBridge.canSendMessage(message) ? NativeBridge.sendMessage(message) : undefined;
}
