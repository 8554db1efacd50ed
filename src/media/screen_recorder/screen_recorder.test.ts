/*
 * Drives a `ScreenRecorder` by hand, with a fake capturer, a fake canvas and a display whose
 * frames come only when a test asks for them. `setUp` returns a recorder that is already prepared
 * and started; tests then advance the display with `run`, change the page with `draw`, and look at
 * the times that reached the capturer. Single methods of the capturer can be replaced to make the
 * host slow or failing.
 */
import { afterEach, beforeEach, expect, test, vi } from "vitest";
import type { FrameCapturer } from "./frame_capturer";
import { codecsOf } from "./recorder_frame_capturer";
import { ScreenRecorder, type RecordedCanvas } from "./screen_recorder";

/**
 * The callback requested last, standing for the next frame of the display; cancelling clears it.
 */
let showFrame: ((time: number) => void) | undefined;

beforeEach(() => {
  vi.stubGlobal("requestAnimationFrame", (frame: typeof showFrame) => (showFrame = frame));
  vi.stubGlobal("cancelAnimationFrame", () => (showFrame = undefined));
});
afterEach(() => void vi.unstubAllGlobals());

/** A recorder that films a canvas which only counts its pictures. */
async function setUp({
  perChange = false,
  ...failing
}: Partial<FrameCapturer> & { perChange?: boolean } = {}) {
  const frames: number[] = [];
  const video = { assetUrl: "blob:1", mimeType: "video/webm", fileName: "a.webm", fileSize: 5 };
  const capturer: FrameCapturer = {
    isSupported: async () => true,
    requestPermissions: async () => {},
    start: async () => {},
    pause: async () => {},
    resume: async () => {},
    capture: async (time) => {
      frames.push(time);
      return false;
    },
    // Passes the poster's URL out as the file name, so that a test can see which picture was
    // chosen.
    stop: async (thumbnail) => ({ ...video, fileName: thumbnail!.url }),
    stopRecordingTracks: vi.fn<() => Promise<void>>().mockResolvedValue(undefined),
    ...failing,
  };
  const context = { fillRect() {}, drawImage: vi.fn<(...args: unknown[]) => void>() };
  const recordingCanvas = { getContext: () => context } as unknown as HTMLCanvasElement;
  const recorder = new ScreenRecorder(capturer, recordingCanvas, perChange);
  let pictures = 0;
  const changes = new Set<() => void>();
  const layer = { width: 800, height: 600 };
  const canvas = {
    ...layer,
    lowerCanvasEl: layer,
    upperCanvasEl: layer,
    // Numbers each picture, which shows when the poster was taken and whether another one replaced
    // it.
    toDataURL: () => `picture ${++pictures}`,
    on(_name: string, handler: () => void) {
      changes.add(handler);
      return () => changes.delete(handler);
    },
  } as unknown as RecordedCanvas;
  recorder.setCanvas(canvas);
  const { signal } = new AbortController();
  await recorder.prepare(signal);
  await recorder.start();
  /** Shows the frames of a display, sixty a second. */
  const run = async (count: number) => {
    for (let frame = 0; frame < count; frame++) {
      showFrame?.((time += 1000 / 60));
      // Lets the promises of this frame's capture settle before the next frame is shown.
      await new Promise((done) => setImmediate(done));
    }
  };
  // Kept outside `run`, so that time goes on from one call to the next.
  let time = 0;
  const draw = () => changes.forEach((change) => change());
  return { recorder, capturer, canvas, context, frames, run, draw, changes, signal };
}

const gaps = (times: number[]) => times.slice(1).map((time, index) => Math.round(time - times[index]!));

test("a page that gets another shape meanwhile isn't distorted", async () => {
  const { canvas, context, run } = await setUp();
  const layer = canvas.upperCanvasEl;
  layer.width = 300;
  await run(1);
  // The layer is now 300 wide in a film of 800, so it is centred at (800 - 300) / 2 = 250 instead
  // of being stretched.
  expect(context.drawImage).toHaveBeenLastCalledWith(layer, 250, 0, 300, 600);
});

test("thirty frames a second are filmed, none while it rests", async () => {
  const { recorder, frames, run } = await setUp();
  await run(7);
  await recorder.pause();
  await run(59);
  await recorder.resume();
  await run(2);
  // Of the first seven display frames, numbers 1, 3, 5 and 7 are filmed, 33 ms apart. After 59
  // frames of rest the next one is number 67, and 60 frames at sixty a second make the gap of
  // 1000.
  expect(gaps(frames)).toEqual([33, 33, 33, 1000]);
});

test("a slow host gets fewer and fewer frames", async () => {
  const times: number[] = [];
  // `push` returns the new length, which is above zero, so each answer asks for fewer frames.
  const { run } = await setUp({ capture: async (time) => times.push(time) > 0 });
  await run(100);
  expect(gaps(times)[0]).toBe(33);
  expect(gaps(times).at(-1)).toBeGreaterThan(60);
});

test("where only changes are filmed, a still page gives one frame", async () => {
  const { recorder, frames, run, draw, changes } = await setUp({ perChange: true });
  await run(10);
  // The first frame is filmed without any change, or the film would have no picture of the page.
  expect(frames).toHaveLength(1);
  draw();
  await run(10);
  expect(frames).toHaveLength(2);
  await recorder.stop();
  // The recorder has to give up its subscription to the canvas when it stops.
  expect(changes.size).toBe(0);
});

test("the poster shows the first page that was left", async () => {
  const { recorder, run } = await setUp();
  await run(1);
  recorder.setIsMultipageRecording();
  // The second call must not take a new poster: the file name below would then be "picture 2".
  recorder.setIsMultipageRecording();
  expect(await recorder.stop()).toMatchObject({
    fileName: "picture 1",
    isMultipageRecording: true,
    videoInfo: { codecs: "unknown", sizeInBytes: 5, width: 800, height: 600 },
  });
});

test("a frame that fails is told at once, and the recorder can start again", async () => {
  const failure = new Error("The host has no memory");
  const { recorder, run, signal } = await setUp({ capture: () => Promise.reject(failure) });
  const onInterrupted = vi.fn<() => void>();
  recorder.onInterrupted = onInterrupted;
  await run(1);
  expect(onInterrupted).toHaveBeenCalledOnce();
  // The failure isn't lost after the interruption: `stop` rejects with the very same error, and
  // afterwards the recorder can be prepared again.
  await expect(recorder.stop()).rejects.toBe(failure);
  await recorder.prepare(signal);
});

test("a start without a page gives the microphone back", async () => {
  const { recorder, capturer, canvas, signal } = await setUp();
  // `setUp` has started a recording already, which must end before another can be prepared.
  await recorder.stop();
  recorder.setCanvas(undefined);
  await recorder.prepare(signal);
  await expect(recorder.start()).rejects.toThrow("Can't start recording while fabricCanvas is null");
  expect(capturer.stopRecordingTracks).toHaveBeenCalled();
  recorder.setCanvas(canvas);
  await recorder.prepare(signal);
  await recorder.start();
});

test("a step at the wrong time changes nothing", async () => {
  const { recorder } = await setUp();
  await recorder.pause();
  // The message is compared with its line break and its sixteen spaces, so reformatting the text
  // in the recorder breaks this test.
  await expect(recorder.pause()).rejects.toThrow(
    `Can't pause recording in state PAUSED,\n${" ".repeat(16)}expected state RECORDING`,
  );
  // Of two stops at once the first gets the video and the second gets undefined; one that comes
  // after the end is refused.
  const [first, second] = await Promise.all([recorder.stop(), recorder.stop()]);
  expect([first?.assetUrl, second]).toEqual(["blob:1", undefined]);
  await expect(recorder.stop()).rejects.toThrow("expected state RECORDING or\n");
});

test.each([
  ["video/webm;codecs=vp8", "vp8"],
  ['video/x-matroska; CODECS = "avc1,opus"', "avc1,opus"],
  ["video/webm", "unknown"],
])("the codecs of %s are %s", (type, codecs) => {
  expect(codecsOf(type)).toBe(codecs);
});
