import { LatestOnly } from "../../core/utils/latest_only";

/**
 * The microphone and camera of one recorder or preview. Whoever releases them can't leave one on: also a permission
 * that is only given afterwards comes to nothing.
 */
export class MediaInputs {
  readonly #requests = new LatestOnly();
  readonly #streams = new Set<MediaStream>();

  /** Rejects as the browser does when there is no device or no permission. */
  async open(constraints: MediaStreamConstraints): Promise<MediaStream> {
    const isWanted = this.#requests.start();
    const stream = await navigator.mediaDevices.getUserMedia(constraints);
    if (!isWanted()) {
      stopTracks(stream);
      throw new DOMException("The device is no longer wanted.", "AbortError");
    }
    this.#streams.add(stream);
    return stream;
  }

  release(): void {
    this.#requests.cancel();
    for (const stream of this.#streams) stopTracks(stream);
    this.#streams.clear();
  }
}

export function stopTracks(stream: MediaStream): void {
  for (const track of stream.getTracks()) track.stop();
}
