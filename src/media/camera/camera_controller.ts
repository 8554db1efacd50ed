/*
 * Runs the camera screen behind its view: opens a camera, takes presses, and hands the finished
 * photo or video to the host. Each visit has an abort signal that slow steps check after waiting,
 * so that a late result does not reach a screen that has closed. A photo goes from count-down to
 * preview frame, resizing and upload; for a video the session drives the recorder and calls back
 * here. The view must supply the video element before anything is captured.
 */
import { observable } from "mobx";
import type { Flags } from "../../core/flags/flags";
import {
  AssetOrigin,
  convertFileToAssetData,
  createAssetFileName,
  type AssetData,
} from "../../core/assets/asset_data";
import { assetUploader } from "../../core/assets/asset_uploader";
import { getBlobFromDataUrl } from "../../core/assets/data_urls";
import { imageResizeMaxDimension, resizeImageAsset } from "../../core/assets/resize_image";
import { loggingService } from "../../core/logging/logging_service";
import { tabStorage } from "../../core/store/tab_storage";
import { ask, tell } from "../../design/dialogs/ask";
import { showMediaStartErrorAlert } from "../recording/media_start_error_alert";
import { RecordingSession } from "../recording/recording_session";
import { RecordingState } from "../recording/recording_state";
import { RecordingType, type CapturedVideo } from "../screen_recorder/frame_capturer";
import { RecorderFrameCapturer } from "../screen_recorder/recorder_frame_capturer";
import { Camera, listCameras } from "./camera";
import { captureVideoFrame } from "./capture_video_frame";
import { SelfTimer } from "./self_timer";
import shutter from "./shutter.mp3";
import { VideoRecorder } from "./video_recorder";

/** What the screen around the camera gives and takes. */
export interface CameraHost {
  cameraType: "photo_camera" | "video_camera";
  videoResolution?: "hd" | "sd";
  /** By camel-case names. */
  flags: Flags;
  /** The upload has begun, and resolves however it ends. */
  onPictureTaken(photoUrl: string, upload: Promise<void>): void;
  /** Not uploaded yet. */
  onVideoTaken(video: AssetData): void;
  onExit(event: unknown, skipConfirmation: boolean): void;
  /** While a video is recorded, leaving would lose it. */
  onRecording?(isRecording: boolean): void;
  /** What there is of a video that still goes on. */
  onFilming?(film?: Blob): void;
}

const HD = { width: 1280, height: 720 };
const SD = { width: 640, height: 480 };
const LONGEST_VIDEO_S = 300;
const MIRROR = "photoMirrorCamera";
const SHUTTER_VOLUME = 0.7;

/** Takes a photo or records a video with the camera of the browser. */
export class CameraController {
  readonly camera: Camera;
  readonly timer: SelfTimer;
  readonly session: RecordingSession<CapturedVideo>;
  @observable accessor isPreviewPlaying = false;
  @observable accessor isMirrored = tabStorage.get(MIRROR) === "true";

  #preview: HTMLVideoElement | null = null;
  /** Aborted when the screen goes. */
  #visit = new AbortController();
  #isTakingPhoto = false;

  constructor(private host: CameraHost) {
    const { flags } = host;
    // Only a video that is not asked for in hd gets the small size: a missing videoResolution
    // means 640 by 480, while photos ask for 1280 by 720 whatever it says.
    const isSmall = this.isVideo && host.videoResolution !== "hd";
    this.camera = new Camera(isSmall ? SD : HD);
    this.timer = new SelfTimer(this.isVideo ? "video" : "photo");
    const capturer = new RecorderFrameCapturer(
      RecordingType.VIDEO,
      undefined,
      flags.isOn("use-v8-codec-for-web-videos"),
    );
    // The preview is passed as a function because no element exists yet when the controller is
    // built. The callbacks look up this.host when they fire, since setHost may have replaced it by
    // then. With a limit of 300 seconds, maxTimeMs is 300,000.
    this.session = new RecordingSession(new VideoRecorder(capturer, this.camera, () => this.#preview!), {
      name: "Video Screen",
      devices: { audio: true, video: true },
      maxTimeMs: flags.number("max-video-recording-duration", LONGEST_VIDEO_S) * 1000,
      showUnsupportedAlert: () =>
        tell({
          title: "Video Recording Not Supported",
          message: "Please use Chrome or Firefox to record videos.",
          isOverWork: true,
        }),
      countDown: (signal) => this.timer.countDown(signal),
      onGrown: () => this.host.onFilming?.(capturer.readSoFar()),
      onStateChanged: (state) => this.host.onRecording?.(!state.isOff()),
      // The session counts milliseconds and the host gets seconds: 12,500 arrives as 12.5.
      onRecorded: (video, elapsedTimeMs) => this.#handOver(video, elapsedTimeMs / 1000),
    });
  }

  setHost(host: CameraHost): void {
    this.host = host;
  }

  get isVideo(): boolean {
    return this.host.cameraType === "video_camera";
  }

  get hasMirrorButton(): boolean {
    return !this.isVideo && this.host.flags.isOn("enable-mirrorcam-button");
  }

  /** For how long the space bar is recommended. */
  get hintMs(): number {
    return this.host.flags.number("camera-keyboard-shortcut-tooltip", 0);
  }

  /** Answers the function that closes it. It can be opened again. */
  open(): () => void {
    // An aborted signal never recovers, so each opening needs a fresh one. The same signal takes
    // the devicechange listener away again on closing.
    const { signal } = (this.#visit = new AbortController());
    const { mediaDevices } = navigator;
    // Outside a secure page mediaDevices is undefined. The listener is skipped then, and listing
    // the cameras fails inside #orLeave, which shows the error and leaves.
    mediaDevices?.addEventListener("devicechange", () => void this.#followDevices(), { signal });
    void this.#openFirstCamera();
    return () => {
      // Comes first, so that an opening which fails because of the next two steps already finds
      // the signal aborted and shows no dialog.
      this.#visit.abort();
      this.session.dispose();
      this.camera.close();
    };
  }

  readonly setPreview = (video: HTMLVideoElement | null): void => {
    this.#preview = video;
  };

  readonly onPlaying = (): void => {
    this.isPreviewPlaying = true;
  };

  toggleMirror(): void {
    this.isMirrored = !this.isMirrored;
    tabStorage.set(MIRROR, String(this.isMirrored));
  }

  async switchCamera(): Promise<void> {
    await this.#orLeave(() => this.camera.switchToNext());
  }

  async pressCameraButton(): Promise<void> {
    if (!this.isVideo) await this.#takePhoto();
    else if (this.session.state.isOff()) await this.session.start();
    else await this.session.pauseOrResume();
  }

  /** A recording is dropped only when somebody confirms it, and the camera stays open then. */
  async exit(event: unknown): Promise<void> {
    // It leaves by itself in a moment.
    if (this.session.state === RecordingState.STOPPING) return;
    if (!this.session.state.isActive()) {
      this.host.onExit(event, true);
      return;
    }
    const isSure = await ask({
      title: "Exit Recording?",
      message: "Are you sure you want to exit recording?",
      ok: "Exit Recording",
      tone: "DANGER",
      isOverWork: true,
    });
    // The recording may have ended while the question stood open, and then there is nothing left
    // to cancel.
    if (isSure && this.session.state.isActive()) this.session.cancel();
  }

  async #openFirstCamera(): Promise<void> {
    const { signal } = this.#visit;
    await this.#orLeave(async () => {
      const [first] = await listCameras();
      // Listing takes time, and the screen may have closed meanwhile. The throw lands in #orLeave,
      // which says nothing once the visit is over.
      signal.throwIfAborted();
      if (first) await this.camera.open(first.deviceId);
      else throw new DOMException("", "NotFoundError");
    });
  }

  /** Somebody has plugged one in, or out. What is being recorded goes on. */
  async #followDevices(): Promise<void> {
    const known = this.camera.cameras.map(({ deviceId }) => deviceId);
    const cameras = await listCameras();
    // Comparing lengths alone would miss a swap: from a, b to a, c both lists have 2 entries, but
    // c is unknown. A mere change of order does not count.
    const hasChanged =
      cameras.length !== known.length || cameras.some(({ deviceId }) => !known.includes(deviceId));
    // Browsers also tell it while the first one is being opened.
    if (known.length && hasChanged && this.session.state.isOff()) await this.#openFirstCamera();
  }

  /** Without a camera there is nothing to do here. */
  async #orLeave(openCamera: () => Promise<void>): Promise<void> {
    const { signal } = this.#visit;
    // Puts the waiting sign in place of the buttons until the new picture plays, so nobody can
    // press for a photo of nothing.
    this.isPreviewPlaying = false;
    try {
      await openCamera();
    } catch (error) {
      if (signal.aborted) return;
      loggingService.error("GetUserMedia error: Camera Screen", {
        error,
        constraints: this.camera.constraints,
      });
      if (error instanceof DOMException && error.name === "NotFoundError") {
        await tell({
          title: "This device has no camera",
          message: "Please try to add a photo on a device with a camera.",
          isOverWork: true,
        });
      } else {
        await showMediaStartErrorAlert(error, { video: true });
      }
      // The dialog may stay open for long, so the signal is asked again: a host that has already
      // closed the screen is not told to leave once more.
      if (!signal.aborted) this.host.onExit(undefined, true);
    }
  }

  async #takePhoto(): Promise<void> {
    // Holds from the count-down until the photo is handed over, so further presses in that time
    // are dropped, not queued. The finally block frees it, also after a count-down that was broken
    // off.
    if (this.#isTakingPhoto) return;
    this.#isTakingPhoto = true;
    const { signal } = this.#visit;
    try {
      if (!(await this.timer.countDown(signal))) return;
      playShutter();
      const { assetUrl } = await captureVideoFrame(this.#preview!, this.isMirrored);
      const frame = getBlobFromDataUrl(assetUrl);
      // The page and the upload know the photo by the same address.
      const photo = await resizeImageAsset(
        convertFileToAssetData(frame, createAssetFileName(AssetOrigin.CameraPhoto, frame.type)),
        imageResizeMaxDimension(this.host.flags.value("image-resize-max-dimension")),
      );
      // The upload starts only inside this condition, so a photo whose screen closed during
      // resizing is neither sent nor handed over.
      if (!signal.aborted) this.host.onPictureTaken(photo.assetUrl, assetUploader.upload(photo));
    } catch (error) {
      loggingService.error("The photo could not be taken", { error });
      await tell({ title: { i18nKey: "common:genericErrorTitle" }, isOverWork: true });
    } finally {
      this.#isTakingPhoto = false;
    }
  }

  #handOver(video: CapturedVideo, duration: number): void {
    // Has to be read before the camera closes: without a stream the element would report 0 by 0.
    const { videoWidth: width, videoHeight: height } = this.#preview!;
    const { codecs = "unknown", sizeInBytes = video.fileSize } = video.videoInfo ?? {};
    this.camera.close();
    this.host.onVideoTaken({
      ...video,
      duration,
      videoInfo: { codecs, sizeInBytes, durationInSeconds: duration, width, height },
    });
  }
}

function playShutter(): void {
  const sound = new Audio(shutter);
  sound.volume = SHUTTER_VOLUME;
  // Some browsers allow no sound so long after a press. The photo is taken all the same.
  sound.play().catch(() => {});
}
