/*
 * Hums made from a sine wave go through the MP3 conversion directly, through `transcodeToMp3` and
 * through `finishRecording`. Nothing is decoded again: length is judged by the size of the result,
 * the rest by its type, its identity or the error.
 */
import { expect, test } from "vitest";
import { createWavFile } from "../recording/wav_file";
import { convertWavToMp3 } from "./convert_wav_to_mp3";
import { finishRecording } from "./finish_recording";
import { transcodeToMp3 } from "./transcode_to_mp3";

function hum(seconds: number, sampleRate: number): Blob {
  const samples = Int16Array.from(
    { length: seconds * sampleRate },
    (_, index) => 8000 * Math.sin(index / 20),
  );
  return createWavFile([samples], sampleRate);
}

// 64 kilobits are 8000 bytes, so 2.5 seconds should take about 20,000 bytes, give or take 1,600.
// The lowest rate is kept, the other two are brought down to 24,000 Hz.
test.each([
  ["a headset", 8000],
  ["a laptop", 44100],
  ["a studio device", 192000],
])("the voice from %s keeps its length", async (_, sampleRate) => {
  const mp3 = await convertWavToMp3(hum(2.5, sampleRate), sampleRate);
  expect(mp3.type).toBe("audio/mp3");
  // 64 kilobits a second, in frames of up to 72 ms.
  expect(Math.abs(mp3.size / 8000 - 2.5)).toBeLessThan(0.2);
});

test("a web view without workers converts on the page", async () => {
  // With workers at hand, `transcodeToMp3` would post to one, and the conversion on the page would
  // go untested.
  expect(globalThis).not.toHaveProperty("Worker");
  expect((await transcodeToMp3(hum(1, 8000), 8000)).type).toBe("audio/mp3");
});

test("a voice that was cut off becomes an MP3, and the sound file of somebody else stays", async () => {
  const own = hum(1, 8000);
  expect((await finishRecording(own)).type).toBe("audio/mp3");
  const bytes = new Uint8Array(await own.arrayBuffer());
  // Two channels.
  bytes[22] = 2;
  const other = new Blob([bytes], { type: "audio/wav" });
  expect(await finishRecording(other)).toBe(other);
});

// Five seconds at 8000 Hz are 80,000 bytes, taken 16,000 at a time, so progress rounds to 2, 4 and
// 6 tenths. The third call aborts, and the check before the fourth second throws.
test("it tells how far it is, and stops when it is no longer wanted", async () => {
  const cancellation = new AbortController();
  const heard: number[] = [];
  const onProgress = (progress: number) => {
    heard.push(Math.round(progress * 10));
    if (heard.length === 3) cancellation.abort();
  };
  const conversion = convertWavToMp3(hum(5, 8000), 8000, { onProgress, signal: cancellation.signal });
  await expect(conversion).rejects.toThrow("Transcoding cancelled");
  expect(heard).toEqual([2, 4, 6]);
});
