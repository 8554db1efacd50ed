import { observableRef, runInAction } from "mobx";
import { loggingService } from "../../core/logging/logging_service";
import { openInputs } from "../recording/open_inputs";

interface PictureSize {
  width: number;
  height: number;
}

/** A camera of the device, and the way to its others. */
export class Camera {
  /** What it sees. */
  @observableRef accessor stream: MediaStream | undefined;
  /** Browsers tell their ids only to those who may use them. */
  @observableRef accessor cameras: readonly MediaDeviceInfo[] = [];

  /** What was asked for last. */
  constraints: MediaStreamConstraints = { video: true };
  #opening = new AbortController();

  constructor(private readonly size?: PictureSize) {}

  get deviceId(): string | undefined {
    return this.stream?.getVideoTracks()[0]?.getSettings().deviceId;
  }

  /** Rejects as the browser does. Does nothing more once it is closed or opens another camera. */
  async open(deviceId?: string): Promise<void> {
    this.close();
    const { signal } = (this.#opening = new AbortController());
    try {
      const stream = await this.#openStream(deviceId, signal);
      const cameras = await listCameras();
      signal.throwIfAborted();
      runInAction(() => Object.assign(this, { stream, cameras }));
    } catch (error) {
      if (!signal.aborted) throw error;
    }
    if (!signal.aborted && deviceId && this.deviceId !== deviceId) {
      loggingService.warn("GetUserMedia failed to get requested device", {
        constraints: this.constraints,
        numberOfCameras: this.cameras.length,
      });
    }
  }

  async switchToNext(): Promise<void> {
    const current = this.cameras.findIndex(({ deviceId }) => deviceId === this.deviceId);
    await this.open(this.cameras[(current + 1) % this.cameras.length]?.deviceId);
  }

  /** Switches it off, also when the permission comes only now. */
  close(): void {
    this.#opening.abort();
    this.stream = undefined;
  }

  async #openStream(deviceId: string | undefined, signal: AbortSignal): Promise<MediaStream> {
    // A mere wish would lose against a camera with a better size.
    const device = deviceId ? { deviceId: { exact: deviceId } } : undefined;
    this.constraints = { video: device || this.size ? { ...device, ...this.size } : true };
    try {
      return await openInputs(this.constraints, signal);
    } catch (error) {
      const isRefused = error instanceof DOMException && error.name === "NotAllowedError";
      if (signal.aborted || isRefused) throw error;
      loggingService.error("GetUserMedia error: Failure to apply constraints", {
        error,
        constraints: this.constraints,
      });
    }
    this.constraints = { video: deviceId ? { deviceId } : true };
    return openInputs(this.constraints, signal);
  }
}

export async function listCameras(): Promise<MediaDeviceInfo[]> {
  const devices = await navigator.mediaDevices.enumerateDevices();
  return devices.filter(({ kind }) => kind === "videoinput");
}
