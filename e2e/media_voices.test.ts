/*
 * Follows a voice in media/voices.tsx from the microphone to the finished MP3. The page keeps two
 * lists on window: heard has what the recorder reported, each entry beginning with a name, and
 * microphones has the streams that were handed out. The helpers reduce them to the names and to
 * the number of streams still active, so 0 shows that no microphone was left on. Tests that change
 * how the microphone answers do so before they press the button that asks for it.
 */
import type { Page } from "playwright-core";
import type { VoiceRecording } from "../src/media/recording/voice_recorder";
import type {} from "./workbench/media/voices";
import { expectAccessible } from "./accessibility";
import { PHONE } from "./kivora";
import { expect, testServed as test, type SharedPages } from "./shared_pages";
import { tapTwice } from "./fast_presses";
import { pass } from "./post_page";

const open = async (shared: SharedPages, piece: string) => {
  const page = await shared.open(`media/voices.tsx#${piece}`);
  await page.getByRole("button").first().waitFor();
  return page;
};

const heard = (page: Page) => page.evaluate(() => window.heard.map(([name]) => name));
const openMicrophones = (page: Page) =>
  page.evaluate(() => window.microphones.filter((stream) => stream.active).length);

test("a voice leaves out its pauses, becomes an MP3 and can be played and deleted", async ({ shared }) => {
  const page = await open(shared, "caption");
  // Taken before the recorder opens, so wholeTime is longer than everything that can have been
  // recorded, pause included.
  const start = Date.now();
  await page.getByTestId(":add-voice-caption").click();
  const pause = page.getByTestId(":pause-voice-caption");
  await pause.waitFor();
  await pass(page, 1000);
  // Two quick presses have to count as one and leave the recorder paused. If they cancelled each
  // other, it would record for the next 1.5 seconds and rest only for the last one, and the
  // duration would miss the limit below.
  await tapTwice(pause);
  await pass(page, 1500);
  await pause.click();
  await pass(page, 1000);
  await page.getByTestId(":done-recording").click();
  const wholeTime = (Date.now() - start) / 1000;
  await page.getByTestId(":play-pause-media").click();
  await page.getByText(/^0:0[1-9] \/ 0:0[2-9]$/).waitFor();
  await expect.poll(() => openMicrophones(page)).toBe(0);

  const { duration, mp3Duration, loudest } = await page.evaluate(async () => {
    const [, recording] = window.heard.find(([name]) => name === "save")!;
    const { file, sampleRate, duration: seconds } = recording as Required<VoiceRecording>;
    const mp3 = await window.transcodeToMp3(file, sampleRate);
    // This context only decodes, hence a single channel and a single sample. It gets the
    // recording's sample rate because decodeAudioData converts to the rate of its context.
    const sound = await new OfflineAudioContext(1, 1, sampleRate).decodeAudioData(await mp3.arrayBuffer());
    const samples = sound.getChannelData(0);
    return {
      duration: seconds,
      mp3Duration: sound.duration,
      loudest: samples.reduce((most, sample) => Math.max(most, sample), 0),
    };
  });
  expect(duration).toBeGreaterThan(1.9);
  // The two recorded parts last a second each, and the pause between them 1.5. A duration that
  // counted the pause would come closer to wholeTime than 1.4 seconds.
  expect(duration).toBeLessThan(wholeTime - 1.4);
  expect(Math.abs(mp3Duration - duration)).toBeLessThan(0.15);
  // The loudest sample shows that the MP3 holds sound and not just silence of the right length.
  expect(loudest).toBeGreaterThan(0.1);

  await page.getByTestId(":delete-audio-caption").click();
  await page.getByTestId(":add-voice-caption").waitFor();
});

test("a microphone that is granted too late is given back", async ({ shared }) => {
  const page = await open(shared, "caption");
  await page.evaluate(() => (window.permissionTakes = 500));
  await page.getByTestId(":add-voice-caption").click();
  await page.getByRole("button", { name: "Take away" }).click();
  // First wait until the microphone has been granted. Before that no stream is active either, and
  // the next line would pass without anything having been given back.
  await expect.poll(() => page.evaluate(() => window.microphones.length)).toBe(1);
  await expect.poll(() => openMicrophones(page)).toBe(0);
});

test("a refused microphone is explained, and leaves the choice", async ({ shared }) => {
  const page = await open(shared, "caption");
  await page.evaluate(() => (window.isMicrophoneRefused = true));
  await page.getByTestId(":add-voice-caption").click();
  await page.getByRole("dialog", { name: "Please Allow Access to Microphone" }).waitFor();
  await page.getByRole("button", { name: "OK" }).click();
  await page.getByTestId(":add-voice-caption").waitFor();
});

test("only who confirms it loses a recording", async ({ shared }) => {
  const page = await open(shared, "comment");
  const exit = page.getByTestId(":recording-bar-exit-button").getByRole("button");
  await exit.click();
  await page.getByRole("button", { name: "Keep Recording" }).click();
  // After "Keep Recording" the exit button must ask again. Up to the confirmation nothing may have
  // been reported as cancelled.
  await exit.click();
  expect(await heard(page)).not.toContain("cancel");
  await page.getByRole("button", { name: "Cancel Recording" }).click();
  await expect.poll(() => heard(page)).toContain("cancel");
  await expect.poll(() => openMicrophones(page)).toBe(0);
});

test("the recorder of an object stays open while it records", async ({ shared }) => {
  const page = await open(shared, "object");
  await page.getByTestId(":done-recording").waitFor();
  await page.keyboard.press("Escape");
  // Neither Escape nor a press outside may close the recorder while it records; either would show
  // up as an entry in heard.
  await page.mouse.click(600, 500);
  await expect.poll(() => heard(page)).toEqual([]);
  await pass(page, 300);
  await page.getByTestId(":done-recording").click();
  await page.getByTestId(":delete-audio-caption").waitFor();
  await page.keyboard.press("Escape");
  // Once the recording is done Escape does close it. The order matters: the voice is saved before
  // the exit is reported.
  await expect.poll(() => heard(page)).toEqual(["stopped", "save", "exit"]);
});

test("a sound file that can't be played is taken back", async ({ shared }) => {
  const page = await open(shared, "caption");
  await page.getByTestId(":upload-audio").click();
  await page.getByRole("dialog", { name: "Error Loading Audio File" }).waitFor();
  await page.getByRole("button", { name: "OK" }).click();
  await page.getByTestId(":upload-audio").waitFor();
});

test("while the page is recorded no voice is", async ({ shared }) => {
  const page = await open(shared, "caption,RECORDING");
  await expect.poll(() => page.getByTestId(":add-voice-caption").getAttribute("aria-disabled")).toBe("true");
});

test("an encoder that crashes lets go of its work, and the next one works", async ({ shared }) => {
  const page = await open(shared, "nothing");
  const outcomes = await page.evaluate(async () => {
    // 8000 samples at 8000 per second make one second of silence.
    const recording = window.createWavFile([new Int16Array(8000)], 8000);
    // Turns success and failure alike into a string, the type or the message, so that a rejection
    // doesn't end the evaluate before the second try.
    const convert = () =>
      window.transcodeToMp3(recording, 8000).then(
        ({ type }) => type,
        (error: Error) => error.message,
      );
    const { Worker: SoundWorker } = window;
    // Whatever script is asked for, this worker loads one that doesn't exist and so fails at its
    // start.
    window.Worker = class extends SoundWorker {
      constructor() {
        super("/no_such_script.js");
      }
    };
    const crashed = await convert();
    // The real Worker has to be back before the second try, which then shows that the crash left
    // nothing behind that blocks the next encoder.
    window.Worker = SoundWorker;
    return [crashed, await convert()];
  });
  expect(outcomes).toEqual([expect.stringContaining("has stopped"), "audio/mp3"]);
});

test("everyone can use the recorder and the player", async ({ shared }) => {
  const page = await shared.open("media/voices.tsx#caption", PHONE);
  await page.getByTestId(":add-voice-caption").click();
  await page.getByTestId(":pause-voice-caption").waitFor();
  await expectAccessible(page, "#root");
  // The buttons are pressed by key here, and the page is checked in three states: recording,
  // paused and finished.
  await page.getByTestId(":pause-voice-caption").press("Enter");
  await page.getByRole("button", { name: "Resume voice recording" }).waitFor();
  await expectAccessible(page, "#root");
  await page.getByTestId(":done-recording").press("Enter");
  await page.getByTestId(":delete-audio-caption").waitFor();
  await expectAccessible(page, "#root");
});
