/*
 * Checks with fake timers that an upload is limited by silence and not by its total length. The
 * fake request never answers by itself, so the test alone decides when something moves.
 */
import { afterEach, expect, test, vi } from "vitest";
import { HttpError } from "./api_error";
import { SILENCE_MS, SilenceError } from "./transfer";
import { uploadXHR } from "./upload";

class SlowRequest extends EventTarget {
  static latest: SlowRequest;
  readonly upload = new EventTarget();
  open = vi.fn<() => void>();
  setRequestHeader = vi.fn<() => void>();
  abort = vi.fn<() => void>();

  /**
   * Keeps the request that `sendFile` creates out of the test's reach.
   */
  send(): void {
    SlowRequest.latest = this;
  }
}

afterEach(() => {
  vi.useRealTimers();
  vi.unstubAllGlobals();
});

test("a large file may take minutes on a slow line, but not on one that hangs", async () => {
  vi.useFakeTimers();
  vi.stubGlobal("XMLHttpRequest", SlowRequest);
  const failure = vi.fn<(error: HttpError) => void>();
  const end = uploadXHR("/upload", "PUT", new Blob(["film"])).catch(failure);
  // Five waits of 39,999 ms make almost 200 seconds, yet each progress event restarts the clock
  // one millisecond before it runs out.
  for (let part = 0; part < 5; part++) {
    await vi.advanceTimersByTimeAsync(SILENCE_MS - 1);
    SlowRequest.latest.upload.dispatchEvent(new Event("progress"));
  }
  expect(failure).not.toHaveBeenCalled();
  await vi.advanceTimersByTimeAsync(SILENCE_MS);
  await end;
  expect(SlowRequest.latest.abort).toHaveBeenCalled();
  const [error] = failure.mock.calls[0]!;
  expect([error.code, error.underlyingError]).toEqual([-1, expect.any(SilenceError)]);
});
