/*
 * Opens a camera stream in the page's video element, scans it and hands the texts it finds to the
 * handler given last. A setup or a switch of camera ends the stream that runs, loads the scanner
 * script and then leaves the wait for the camera to a separate step, so callers get their answer
 * before there is a picture. Each start gets its own check of whether it is still the latest,
 * which keeps one that was overtaken from changing what the screen sees. A reset ends the stream
 * and forgets the cameras, and the observable fields tell the screen how things stand.
 */
import { computed, observable, observableRef, runInAction } from "mobx";
import { loggingService } from "../../core/logging/logging_service";
import { LatestOnly } from "../../core/utils/latest_only";
import { loadOnDemand } from "../../core/utils/load_on_demand";
import { tell } from "../../design/dialogs/ask";
import { t } from "../../strings";
import { features } from "../features";
import { whileConsoleRuns } from "../lifetime";

type ScanHandler = (text: string) => void;

/** Every screen that scans holds one video element with this id meanwhile. */
export const QR_VIDEO_ID = "kv-qr-reader-video";

/** Reads QR codes with the camera of a browser. The phone app has a scanner of its own. */
class QrReaderService {
  /** False while a screen handles a code: it ignores others, this service doesn't. */
  @observable accessor canScanCode = true;
  @observable accessor videoOn = false;
  /** False when the screen should tell how to allow the camera. */
  @observable accessor hideCameraDeniedPermissionText = true;
  @observableRef accessor #cameras: readonly string[] = [];
  /**
   * An index into the list of cameras, which has the one first opened at 0.
   */
  #camera = 0;
  #onScan?: ScanHandler;
  #stop?: () => void;
  readonly #starts = new LatestOnly();

  constructor() {
    whileConsoleRuns(() => () => this.resetQRReader());
  }

  setCanScanCode(canScanCode: boolean): void {
    runInAction(() => (this.canScanCode = canScanCode));
  }

  setVideoOn(videoOn: boolean): void {
    runInAction(() => (this.videoOn = videoOn));
  }

  setHideCameraDeniedPermissionText(isHidden: boolean): void {
    runInAction(() => (this.hideCameraDeniedPermissionText = isHidden));
  }

  showCameraQRCodeScanner(): boolean {
    return Boolean(navigator.mediaDevices?.getUserMedia);
  }

  @computed get #hasChoice(): boolean {
    return this.#cameras.length > 1;
  }

  hasMultipleCameras(): boolean {
    return this.#hasChoice;
  }

  /** False when this browser can't scan, of which the person has been told. The camera starts a little later. */
  async setupQRReader(onScan: ScanHandler): Promise<boolean> {
    this.setHideCameraDeniedPermissionText(true);
    this.#onScan = onScan;
    return this.#start();
  }

  async switchScannerCamera(): Promise<void> {
    // The list is filled only once a picture has played, so a switch before that does nothing.
    if (!this.#stop || !this.#cameras.length) return;
    // Goes round: with three cameras the index runs 0, 1, 2 and then 0 again.
    this.#camera = (this.#camera + 1) % this.#cameras.length;
    await this.#start(this.#cameras[this.#camera]);
  }

  resetQRReader(): void {
    // Comes first, so that a start still waiting for the script or the camera finds itself
    // overtaken and shows nothing later.
    this.#starts.cancel();
    this.#stop?.();
    this.#stop = undefined;
    this.#camera = 0;
    runInAction(() => {
      this.#cameras = [];
      this.videoOn = false;
    });
  }

  async #start(camera?: string): Promise<boolean> {
    this.#stop?.();
    this.setVideoOn(false);
    const isLatest = this.#starts.start();
    const scanner = this.showCameraQRCodeScanner()
      ? await loadOnDemand(() => import("./qr_scanner")).catch(() => null)
      : null;
    if (!scanner) {
      this.setHideCameraDeniedPermissionText(false);
      void tell({ message: t("qrReader:unsupportedBrowser") });
      return false;
    }
    // A start overtaken while the script loaded still answers true, because the browser can scan.
    if (isLatest()) void this.#play(scanner.scanVideo, isLatest, camera);
    return true;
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
      const endStream = () => stream.getTracks().forEach((track) => track.stop());
      // The person may allow the camera only after the screen has gone. Nothing else holds this
      // stream yet, so it must be ended here or the camera would stay on.
      if (!isLatest()) {
        endStream();
        return;
      }
      // The handler is looked up at each scan, so a later one takes effect without a new stream.
      const stopScanning = scanVideo(video, (text) => this.#onScan?.(text));
      // Set before the waits below, so that a reset during them can already end the stream.
      this.#stop = () => {
        stopScanning();
        endStream();
        video.srcObject = null;
      };
      video.srcObject = stream;
      await video.play();
      const cameras = await findCameras(stream);
      if (!isLatest()) return;
      runInAction(() => {
        // The first list stays, or the index would no longer fit it. After a switch from A to B a
        // new list would be B, A, and the next step, to index 0, would open B again.
        if (!this.#cameras.length) this.#cameras = cameras;
        this.videoOn = true;
      });
    } catch (error) {
      // An overtaken start fails silently, since its error no longer concerns what is on show.
      if (isLatest()) this.#tellFailure(error);
    }
  }

  #tellFailure(error: unknown): void {
    this.#stop?.();
    this.setVideoOn(false);
    this.setHideCameraDeniedPermissionText(false);
    const constraints = { video: true };
    void features.showMediaStartErrorAlert(error, constraints);
    loggingService.error("GetUserMedia error: QR Scanner", { error, constraints });
  }
}

/** The one in use comes first. */
async function findCameras(stream: MediaStream): Promise<string[]> {
  const current = stream.getVideoTracks()[0]?.getSettings().deviceId;
  const devices = await navigator.mediaDevices.enumerateDevices();
  const cameras = devices.filter(({ kind }) => kind === "videoinput").map(({ deviceId }) => deviceId);
  // With b in use, a, b, c becomes b, a, c. When the stream names no device, the order stays as it
  // was.
  return [...cameras.filter((id) => id === current), ...cameras.filter((id) => id !== current)];
}

export const qrReaderService = new QrReaderService();
