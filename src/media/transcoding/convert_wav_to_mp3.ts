import { createMp3Encoder } from "wasm-media-encoders";
import { WAV_HEADER_LENGTH } from "../recording/wav_file";

export interface ConversionOptions {
  /** Hears how much is done, from 0 to 1. */
  onProgress?: (progress: number) => void;
  /** Rejects with "Transcoding cancelled". */
  signal?: AbortSignal;
}

/** Speech needs no more. */
const KILOBITS_A_SECOND = 64;
/** Twice as fast on a cheap tablet as the rate of the microphone. */
const SAMPLE_RATE = 24_000;

/**
 * Converts what the browser's microphone recorded. It takes a second of sound at a time and lets others work in
 * between, so that it may also run beside the page's own work.
 */
export async function convertWavToMp3(
  recording: Blob,
  sampleRate: number,
  { onProgress, signal }: ConversionOptions = {},
): Promise<Blob> {
  const encoder = await createMp3Encoder();
  encoder.configure({
    sampleRate,
    channels: 1,
    bitrate: KILOBITS_A_SECOND,
    outputSampleRate: sampleRate > SAMPLE_RATE ? SAMPLE_RATE : undefined,
  });
  const parts: Uint8Array<ArrayBuffer>[] = [];
  const bytesOfStep = 2 * sampleRate;
  for (let start = WAV_HEADER_LENGTH; start < recording.size; start += bytesOfStep) {
    if (signal?.aborted) throw new Error("Transcoding cancelled");
    const samples = new Int16Array(await recording.slice(start, start + bytesOfStep).arrayBuffer());
    // The encoder uses the same memory again.
    parts.push(encoder.encode([toFloats(samples)]).slice());
    onProgress?.(Math.min((start + bytesOfStep) / recording.size, 1));
  }
  parts.push(encoder.finalize().slice());
  return new Blob(parts, { type: "audio/mp3" });
}

/** A loop: `Float32Array.from` takes as long as the encoder itself. */
function toFloats(samples: Int16Array): Float32Array {
  const floats = new Float32Array(samples.length);
  for (let index = 0; index < samples.length; index++) floats[index] = samples[index]! / 0x8000;
  return floats;
}
