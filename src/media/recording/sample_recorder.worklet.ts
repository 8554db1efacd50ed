/** The page's libraries know nothing of this small world, which has a thread of its own. */
declare abstract class AudioWorkletProcessor {
  readonly port: MessagePort;
}
declare function registerProcessor(name: string, processor: new () => AudioWorkletProcessor): void;

/** The page gets a twelfth of a second at a time. */
const PART_LENGTH = 4096;

/** Hands on what it hears as 16-bit samples. While nothing is connected it hears nothing, and leaves no gap. */
class SampleRecorder extends AudioWorkletProcessor {
  #part = new Int16Array(PART_LENGTH);
  #length = 0;

  constructor() {
    super();
    this.port.onmessage = () => {
      this.#send();
      this.port.postMessage(null);
    };
  }

  process([[channel]]: Float32Array[][]): boolean {
    if (!channel) return true;
    for (const sample of channel) {
      this.#part[this.#length++] = Math.max(-1, Math.min(sample, 1)) * 0x7fff;
      if (this.#length === PART_LENGTH) this.#send();
    }
    return true;
  }

  #send(): void {
    const part = this.#part.slice(0, this.#length);
    this.port.postMessage(part, [part.buffer]);
    this.#length = 0;
  }
}

registerProcessor("sample-recorder", SampleRecorder);
