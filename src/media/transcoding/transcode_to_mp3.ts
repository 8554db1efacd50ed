import type { ConversionOptions } from "./convert_wav_to_mp3";
import type { TranscodeAnswer, TranscodeRequest } from "./wav_to_mp3.worker";

interface Transcoder {
  worker: Worker;
  /** Aborted when it has crashed: it will answer nothing more. */
  crash: AbortController;
}

let transcoder: Transcoder | undefined;

/** Loads the encoder, so that it is there even if the connection breaks before it is needed. */
export function prepareTranscoding(): void {
  if ("Worker" in globalThis) transcoder ??= startTranscoder();
}

/** Converts a recording of the browser's microphone without disturbing the page. */
export async function transcodeToMp3(
  audioBlob: Blob,
  sampleRate: number,
  options: ConversionOptions = {},
): Promise<Blob> {
  prepareTranscoding();
  if (!transcoder) {
    const { convertWavToMp3 } = await import("./convert_wav_to_mp3");
    return convertWavToMp3(audioBlob, sampleRate, options);
  }
  const { worker, crash } = transcoder;
  const { port1: port, port2 } = new MessageChannel();
  const cancel = () => port.postMessage("cancel");
  /** Else the worker's listeners would hold on to every recording. */
  const end = new AbortController();
  const untilEnd = { signal: end.signal };
  try {
    return await new Promise<Blob>((resolve, reject) => {
      port.onmessage = ({ data }: MessageEvent<TranscodeAnswer>) => {
        if ("progress" in data) options.onProgress?.(data.progress);
        else if ("mp3" in data) resolve(data.mp3);
        else reject(data.error as Error);
      };
      crash.signal.addEventListener("abort", () => reject(crash.signal.reason as Error), untilEnd);
      options.signal?.addEventListener("abort", cancel, untilEnd);
      worker.postMessage({ audioBlob, sampleRate } satisfies TranscodeRequest, [port2]);
      if (options.signal?.aborted) cancel();
    });
  } finally {
    end.abort();
    port.close();
  }
}

function startTranscoder(): Transcoder {
  const worker = new Worker(new URL("./wav_to_mp3.worker.ts", import.meta.url), { type: "module" });
  const crash = new AbortController();
  worker.addEventListener("error", ({ message }) => {
    worker.terminate();
    transcoder = undefined;
    crash.abort(new Error(`The MP3 encoder has stopped: ${message}`));
  });
  return { worker, crash };
}
