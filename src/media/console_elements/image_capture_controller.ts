/*
 * Runs the camera behind the capture view: it opens or switches it, takes a frame as the photo,
 * and keeps the flags from which the view picks spinner, help or picture. `open` has to be called
 * first and its returned function last. Readiness comes from the video's playing event, not from
 * the opening call.
 */
import { observable, runInAction } from "mobx";
import { loggingService } from "../../core/logging/logging_service";
import { Camera } from "../camera/camera";
import { captureVideoFrame } from "../camera/capture_video_frame";
import type { Photo } from "./photo";
import { tellCameraFailure } from "./tell_camera_failure";

/** After that the browser's question may have been overlooked. */
const PATIENCE_MS = 5000;

export class ImageCaptureController {
  readonly camera = new Camera();
  /** The camera shows a picture. */
  @observable accessor isReady = false;
  @observable accessor isOpening = false;
  #video: HTMLVideoElement | null = null;
  #patience: ReturnType<typeof setTimeout> | undefined;

  constructor(private readonly photo: Photo) {}

  /** Answers the function that switches the camera off. */
  open(): () => void {
    void this.start();
    return () => {
      clearTimeout(this.#patience);
      this.camera.close();
    };
  }

  async start(): Promise<void> {
    this.photo.take(undefined);
    await this.#show(() => this.camera.open());
  }

  async switchCamera(): Promise<void> {
    await this.#show(() => this.camera.switchToNext());
  }

  readonly setVideo = (video: HTMLVideoElement | null): void => {
    this.#video = video;
  };

  readonly onPlaying = (): void => {
    this.isReady = true;
  };

  /**
   * Without a photo it captures a frame. With one and a live stream it only drops the photo, and
   * the preview shows again. With a dead stream it starts the camera anew, which also drops the
   * photo.
   */
  readonly pressShutter = async (): Promise<void> => {
    if (!this.photo.url) {
      this.photo.take((await captureVideoFrame(this.#video!, false, "image/png")).assetUrl);
    } else if (this.camera.stream?.active) {
      this.photo.take(undefined);
    } else {
      // Phones switch it off, for a call or another app.
      await this.start();
    }
  };

  async #show(openCamera: () => Promise<void>): Promise<void> {
    runInAction(() => Object.assign(this, { isReady: false, isOpening: true }));
    // Ends the waiting display, not the opening itself: a permission given after six seconds can
    // still lead to `onPlaying` and a ready camera.
    const rest = () => (this.isOpening = false);
    // A timer left from an earlier attempt would otherwise cut short the waiting time of this one.
    clearTimeout(this.#patience);
    this.#patience = setTimeout(rest, PATIENCE_MS);
    try {
      await openCamera();
    } catch (error) {
      rest();
      const { name, message } = error as Error;
      loggingService.info("Camera error.", { error_name: name, error_message: message });
      void tellCameraFailure(name);
    }
  }
}
