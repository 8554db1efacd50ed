/*
 * Joins the microphone's sound with a picture from a canvas or the camera in one stream and
 * records it with `MediaRecorder`. Permissions come first, since they create the `Film` that the
 * later steps use; without one those steps do nothing. The film gathers its parts as they arrive,
 * so it can be read while it still grows. Stopping waits for the last part, describes the result
 * as an asset and lets go of the tracks.
 */
import {
  AssetOrigin,
  createAssetFileName,
  getFileFromBlob,
  type AssetData,
} from "../../core/assets/asset_data";
import { getBlobFromDataUrl } from "../../core/assets/data_urls";
import { isAndroidWebviewApp } from "../../core/environment/environment";
import { madeOf } from "../../core/storage/kept_files";
import { openInputs, stopTracks } from "../recording/open_inputs";
import { canFilm, FILM_TYPE } from "./can_film";
import { RecordingType, type CapturedVideo, type FrameCapturer, type ThumbnailInfo } from "./frame_capturer";

/** The browser may then put earlier parts on the disk. */
const PART_MS = 1000;

/** Films with the browser's own recorder. */
export class RecorderFrameCapturer implements FrameCapturer {
  onInterrupted?: () => void;
  /**
   * Present from granted permissions until the tracks are stopped.
   */
  #film: Film | undefined;

  constructor(
    private readonly type: RecordingType,
    /** What is filmed, unless that is the camera. */
    private readonly recordingCanvas: HTMLCanvasElement | undefined,
    private readonly useVp8Codec: boolean,
  ) {}

  async isSupported(): Promise<boolean> {
    if (!canFilm()) return false;
    if (this.type === RecordingType.SCREEN) {
      return "captureStream" in HTMLCanvasElement.prototype || isAndroidWebviewApp();
    }
    // Filming the camera needs both a camera and a microphone; a device with only one of them
    // counts as unsupported.
    const kinds = (await navigator.mediaDevices.enumerateDevices()).map(({ kind }) => kind);
    return kinds.includes("videoinput") && kinds.includes("audioinput");
  }

  async requestPermissions(signal: AbortSignal, constraints?: MediaStreamConstraints): Promise<void> {
    const sound = await openInputs({ audio: true }, signal);
    try {
      const picture = this.recordingCanvas
        ? captureCanvas(this.recordingCanvas)
        : await openInputs(constraints ?? { video: true }, signal);
      const stream = new MediaStream([...sound.getTracks(), ...picture.getTracks()]);
      // The arrow looks the handler up when something happens, so `onInterrupted` may be set after
      // the permissions were granted.
      this.#film = new Film(stream, this.#chooseType(), () => this.onInterrupted?.());
    } catch (error) {
      // The microphone is open already when the picture fails or is refused, and would otherwise
      // stay on.
      stopTracks(sound);
      throw error;
    }
  }

  async start(): Promise<void> {
    // Its "start" event waits for a first frame, which comes only when we go on.
    this.#film?.recorder.start(PART_MS);
  }

  async pause(): Promise<void> {
    this.#film?.recorder.pause();
  }

  async resume(): Promise<void> {
    this.#film?.recorder.resume();
  }

  capture = async () => false;

  async stop(thumbnail?: ThumbnailInfo): Promise<CapturedVideo | undefined> {
    const film = this.#film;
    if (!film) return undefined;
    try {
      const recorded = await film.finish();
      // The asset gets the plain type that posts take, while `codecs` below comes from the type
      // the recorder reports.
      const video = describe(film.read(FILM_TYPE), AssetOrigin.VideoRecording);
      return {
        ...video,
        videoInfo: { codecs: codecsOf(recorded.type), sizeInBytes: recorded.size },
        thumbnail: thumbnail && {
          ...describe(getBlobFromDataUrl(thumbnail.url), AssetOrigin.VideoRecordingThumbnail),
          assetUrl: thumbnail.url,
        },
      };
    } finally {
      // Runs after a failure too, so the microphone and camera are given back either way.
      await this.stopRecordingTracks();
    }
  }

  readSoFar(): Blob | undefined {
    return this.#film?.read(FILM_TYPE);
  }

  async stopRecordingTracks(): Promise<void> {
    if (this.#film) stopTracks(this.#film.recorder.stream);
    this.#film = undefined;
  }

  #chooseType(): string {
    const h264 = `${FILM_TYPE};codecs=h264`;
    // H.264 is used only if the browser supports it and VP8 wasn't asked for; otherwise the type
    // is "video/webm;codecs=vp8,opus".
    return !this.useVp8Codec && MediaRecorder.isTypeSupported(h264) ? h264 : `${FILM_TYPE};codecs=vp8,opus`;
  }
}

class Film {
  readonly recorder: MediaRecorder;
  readonly #parts: Blob[] = [];
  readonly #end: Promise<void>;

  constructor(stream: MediaStream, mimeType: string, onInterrupted: () => void) {
    this.recorder = new MediaRecorder(stream, { mimeType });
    this.recorder.addEventListener("dataavailable", ({ data }) => this.#parts.push(data));
    // Listens from the beginning, because the recorder also stops by itself once its tracks have
    // ended, possibly long before `finish` is called.
    this.#end = new Promise((resolve) => this.recorder.addEventListener("stop", () => resolve()));
    this.recorder.addEventListener("error", onInterrupted);
    // Calling `stop()` on a track fires no "ended" event, so giving the tracks back ourselves
    // doesn't count as an interruption.
    for (const track of stream.getTracks()) track.addEventListener("ended", onInterrupted);
  }

  async finish(): Promise<Blob> {
    if (this.recorder.state !== "inactive") this.recorder.stop();
    // The recorder delivers its last data before its "stop" event, so the parts are complete after
    // this.
    await this.#end;
    return this.read(this.recorder.mimeType);
  }

  read(type: string): Blob {
    return madeOf(this.#parts, new Blob(this.#parts, { type }));
  }
}

function captureCanvas(canvas: HTMLCanvasElement): MediaStream {
  // Some browsers refuse to film a canvas on which nobody can draw yet.
  canvas.getContext("2d");
  return canvas.captureStream();
}

function describe(blob: Blob, origin: AssetOrigin): AssetData {
  const fileName = createAssetFileName(origin, blob.type);
  return {
    assetUrl: URL.createObjectURL(blob),
    file: getFileFromBlob(blob, fileName),
    fileName,
    fileSize: blob.size,
    mimeType: blob.type,
  };
}

export function codecsOf(type: string): string {
  // Takes what follows "codecs=" up to a closing quote or the end: "video/webm;codecs=vp8,opus"
  // gives "vp8,opus".
  return /codecs\s*=\s*"?([^"]+)/i.exec(type)?.[1] ?? "unknown";
}
