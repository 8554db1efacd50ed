/*
 * Checks, on a faked clock, that throttled work neither piles up nor gets lost, and that a gate
 * with several holders opens once, after the last of them has let go.
 */
import { afterEach, beforeEach, expect, test, vi } from "vitest";
import { Timers } from "./timers";
import { UpdateGate } from "./update_gate";

beforeEach(() => void vi.useFakeTimers());
afterEach(() => void vi.useRealTimers());

test("throttled work runs at once, then once for all that came meanwhile, the last of it", () => {
  const timers = new Timers();
  const done: number[] = [];
  // 2 and 3 come while the timer that 1 started is running, so 3 overwrites the waiting 2 and is
  // alone when the time is up.
  for (const value of [1, 2, 3]) timers.throttle("report", 200, () => done.push(value));
  expect(done).toEqual([1]);
  vi.advanceTimersByTime(200);
  expect(done).toEqual([1, 3]);
  timers.throttle("report", 200, () => done.push(4));
  // Drops the waiting 4 along with the timer, so 5 finds nothing running and works at once.
  timers.cancelAll();
  timers.throttle("report", 200, () => done.push(5));
  vi.advanceTimersByTime(1000);
  expect(done).toEqual([1, 3, 5]);
});

test("the gate opens when the last who closed it lets go, and once only", () => {
  const onOpen = vi.fn<() => void>();
  const gate = new UpdateGate(onOpen);
  const release = gate.hold();
  expect(() =>
    gate.during(() => {
      throw new Error("A page without objects");
    }),
  ).toThrow("without objects");
  expect([gate.isClosed, onOpen.mock.calls.length]).toEqual([true, 0]);
  release();
  release();
  expect([gate.isClosed, onOpen.mock.calls.length]).toEqual([false, 1]);
});
