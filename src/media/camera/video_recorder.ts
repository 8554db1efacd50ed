/*
 * Joins a capturer, which does the recording, to the camera and its preview, so that a recording
 * session can drive them as one device. Starting also sets the poster, which stopping hands to the
 * capturer.
 */
import type { RecordingDevice } from "../recording/recording_device";
import type { CapturedVideo, FrameCapturer, ThumbnailInfo } from "../screen_recorder/frame_capturer";
import type { Camera } from "./camera";
import { captureVideoFrame } from "./capture_video_frame";

/** Films what a camera sees, with sound. The poster shows how it begins. */
export class VideoRecorder implements RecordingDevice<CapturedVideo> {
  onInterrupted?: () => void;
  #poster: ThumbnailInfo | undefined;

  constructor(
    private readonly capturer: FrameCapturer,
    private readonly camera: Camera,
    private readonly getPreview: () => HTMLVideoElement,
  ) {
    // Looks the handler up only when an interruption comes, so it may be set after construction.
    capturer.onInterrupted = () => this.onInterrupted?.();
  }

  isSupported(): Promise<boolean> {
    return this.capturer.isSupported();
  }

  prepare(signal: AbortSignal): Promise<void> {
    // Open may have fallen back to simpler constraints, so the camera's latest ones are passed on.
    return this.capturer.requestPermissions(signal, this.camera.constraints);
  }

  async start(): Promise<void> {
    await this.capturer.start();
    // Rejects while the preview has no picture yet, and the start fails with it.
    const { assetUrl } = await captureVideoFrame(this.getPreview());
    this.#poster = { timestamp: 0, url: assetUrl };
  }

  pause(): Promise<void> {
    return this.capturer.pause(performance.now());
  }

  resume(): Promise<void> {
    return this.capturer.resume(performance.now());
  }

  stop(): Promise<CapturedVideo | undefined> {
    return this.capturer.stop(this.#poster, performance.now());
  }

  cancel(): Promise<void> {
    return this.capturer.stopRecordingTracks();
  }
}
