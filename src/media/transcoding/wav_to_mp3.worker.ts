/*
 * Runs the MP3 conversion off the page's thread. Each request brings its own port, which carries
 * progress and then either the MP3 or the error, so answers to several requests can't mix.
 */
import { convertWavToMp3 } from "./convert_wav_to_mp3";

export interface TranscodeRequest {
  audioBlob: Blob;
  sampleRate: number;
}

/** What comes back on the request's own port. A message the other way cancels. */
export type TranscodeAnswer = { progress: number } | { mp3: Blob } | { error: unknown };

addEventListener("message", async ({ data, ports: [port] }: MessageEvent<TranscodeRequest>) => {
  const answer = (message: TranscodeAnswer) => port.postMessage(message);
  const cancellation = new AbortController();
  // Setting `onmessage` also starts the port, so a cancel posted before this line is still
  // delivered. The conversion notices it before its next second of sound.
  port.onmessage = () => cancellation.abort();
  try {
    const mp3 = await convertWavToMp3(data.audioBlob, data.sampleRate, {
      signal: cancellation.signal,
      onProgress: (progress) => answer({ progress }),
    });
    answer({ mp3 });
  } catch (error) {
    answer({ error });
  }
});
