import { observable, runInAction } from "mobx";
import { loggingService } from "../../core/logging/logging_service";
import { Camera } from "../camera/camera";
import { captureVideoFrame } from "../camera/capture_video_frame";
import { tellCameraFailure } from "./tell_camera_failure";

/** Shared with the screen: make it observable. */
export interface ImageVars {
  /** The camera, once it is on. */
  localMediaStream?: MediaStream | null;
  /** The photo as a data URL. */
  imageData?: string | null;
  photoTaken?: boolean;
}

/** After that the browser's question may have been overlooked. */
const PATIENCE_MS = 5000;

export class ImageCaptureController {
  readonly camera = new Camera();
  /** The camera shows a picture. */
  @observable accessor isReady = false;
  @observable accessor isOpening = false;
  #video: HTMLVideoElement | null = null;
  #patience: ReturnType<typeof setTimeout> | undefined;

  constructor(private readonly imageVars: ImageVars) {}

  /** Answers the function that switches the camera off. */
  open(): () => void {
    void this.start();
    return () => {
      clearTimeout(this.#patience);
      this.camera.close();
    };
  }

  async start(): Promise<void> {
    this.#update({ localMediaStream: null, imageData: null, photoTaken: false });
    await this.#show(() => this.camera.open());
  }

  async switchCamera(): Promise<void> {
    await this.#show(() => this.camera.switchToNext());
  }

  readonly setVideo = (video: HTMLVideoElement | null): void => {
    this.#video = video;
  };

  readonly onPlaying = (): void => {
    runInAction(() => (this.isReady = true));
  };

  readonly pressShutter = async (): Promise<void> => {
    if (!this.imageVars.photoTaken) {
      const { assetUrl: imageData } = await captureVideoFrame(this.#video!, false, "image/png");
      this.#update({ imageData, photoTaken: true });
    } else if (this.camera.stream?.active) {
      this.#update({ imageData: null, photoTaken: false });
    } else {
      // The screen has switched it off.
      await this.start();
    }
  };

  async #show(openCamera: () => Promise<void>): Promise<void> {
    runInAction(() => Object.assign(this, { isReady: false, isOpening: true }));
    const rest = () => runInAction(() => (this.isOpening = false));
    clearTimeout(this.#patience);
    this.#patience = setTimeout(rest, PATIENCE_MS);
    try {
      await openCamera();
      this.#update({ localMediaStream: this.camera.stream });
    } catch (error) {
      rest();
      const { name, message } = error as Error;
      loggingService.info("Camera error.", { error_name: name, error_message: message });
      void tellCameraFailure(name);
    }
  }

  #update(changes: ImageVars): void {
    runInAction(() => Object.assign(this.imageVars, changes));
  }
}
