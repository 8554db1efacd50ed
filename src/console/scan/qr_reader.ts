import { observable, observableRef, runInAction } from "mobx";
import { loggingService } from "../../core/logging/logging_service";
import { LatestOnly } from "../../core/utils/latest_only";
import { loadOnDemand } from "../../core/utils/load_on_demand";
import { tell } from "../../design/dialogs/ask";
import { tellFailure } from "../../design/dialogs/tell_failure";
import { t } from "../../strings";
import { features } from "../features";

type ScanHandler = (text: string) => void;

/** Every screen that scans holds one video element with this id meanwhile. */
export const QR_VIDEO_ID = "kv-qr-reader-video";

/** Reads QR codes with the camera of a browser. The phone app has a scanner of its own. */
export class QrReader {
  @observable accessor videoOn = false;
  /** The screen should tell how to allow the camera. */
  @observable accessor isRefused = false;
  /** The one in use comes first. */
  @observableRef accessor #cameras: readonly string[] = [];
  #onScan: ScanHandler = () => {};
  #endStream = () => {};
  readonly #starts = new LatestOnly();

  get hasMultipleCameras(): boolean {
    return this.#cameras.length > 1;
  }

  /** False when there will be no picture, of which the person has been told. It comes a little later. */
  start(onScan: ScanHandler): Promise<boolean> {
    this.#onScan = onScan;
    return this.#begin();
  }

  async #begin(camera?: string): Promise<boolean> {
    this.stop();
    const isLatest = this.#starts.start();
    this.isRefused = !navigator.mediaDevices?.getUserMedia;
    if (this.isRefused) {
      void tell({ message: t("qrReader:unsupportedBrowser") });
      return false;
    }
    const scanner = await loadOnDemand(() => import("./qr_scanner")).catch(() => null);
    if (!isLatest()) return true;
    if (scanner) void this.#play(scanner.scanVideo, isLatest, camera);
    else void tellFailure();
    return scanner !== null;
  }

  switchCamera = (): void => void this.#begin(this.#cameras[1]);

  stop(): void {
    this.#starts.cancel();
    this.#endStream();
    this.#endStream = () => {};
    this.videoOn = false;
  }

  async #play(
    scanVideo: (video: HTMLVideoElement, onScan: ScanHandler) => () => void,
    isLatest: () => boolean,
    camera?: string,
  ): Promise<void> {
    const video = document.getElementById(QR_VIDEO_ID) as HTMLVideoElement | null;
    if (!video) return;
    try {
      // At first the one that looks away from the person.
      const choice = camera ? { deviceId: { exact: camera } } : { facingMode: "environment" };
      const stream = await navigator.mediaDevices.getUserMedia({ video: choice });
      const stopTracks = () => stream.getTracks().forEach((track) => track.stop());
      if (!isLatest()) {
        stopTracks();
        return;
      }
      const stopScanning = scanVideo(video, this.#onScan);
      this.#endStream = () => {
        stopScanning();
        stopTracks();
        video.srcObject = null;
      };
      video.srcObject = stream;
      await video.play();
      const cameras = await findCameras(stream);
      if (!isLatest()) return;
      runInAction(() => {
        this.#cameras = cameras;
        this.videoOn = true;
      });
    } catch (error) {
      if (isLatest()) this.#tellRefusal(error);
    }
  }

  #tellRefusal(error: unknown): void {
    this.stop();
    this.isRefused = true;
    const constraints = { video: true };
    void features.showMediaStartErrorAlert(error, constraints);
    loggingService.error("GetUserMedia error: QR Scanner", { error, constraints });
  }
}

/** In their order, from the one in use on. */
async function findCameras(stream: MediaStream): Promise<string[]> {
  const devices = await navigator.mediaDevices.enumerateDevices();
  const cameras = devices.filter(({ kind }) => kind === "videoinput").map(({ deviceId }) => deviceId);
  const { deviceId = "" } = stream.getVideoTracks()[0]?.getSettings() ?? {};
  const inUse = Math.max(0, cameras.indexOf(deviceId));
  return [...cameras.slice(inUse), ...cameras.slice(0, inUse)];
}
