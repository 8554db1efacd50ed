/*
 * Checks with a stubbed bridge that pausing and cancelling send their messages without waiting for
 * an answer.
 */
import { expect, test, vi } from "vitest";
import { NativeBridge } from "../../core/host/native_bridge";
import { NativeFrameCapturer } from "./native_frame_capturer";

test("a phone app that never answers a pause or the end of a recording doesn't hold it up", async () => {
  vi.spyOn(NativeBridge, "canSendMessage").mockReturnValue(true);
  // This promise never settles, so a method that awaited it would make the test time out.
  const send = vi.spyOn(NativeBridge, "sendMessage").mockReturnValue(new Promise(() => {}));
  const capturer = new NativeFrameCapturer({ toDataURL: () => "data:" } as unknown as HTMLCanvasElement);
  await capturer.pause(1500);
  await capturer.stopRecordingTracks();
  // The 1500 milliseconds given to `pause` leave as 1.5 seconds.
  expect(send.mock.calls.map(([{ action, parameters }]) => [action, parameters])).toEqual([
    ["pauseDrawingRecording", { recordingFrame: "data:", recordingFrameTimestamp: 1.5 }],
    ["cancelDrawingRecording", undefined],
  ]);
});
