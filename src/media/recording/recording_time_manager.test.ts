/*
 * Runs the clock on fake timers through two pauses and a restart, so that elapsed times and ticks
 * can be compared exactly.
 */
import { afterEach, beforeEach, expect, test, vi } from "vitest";
import { RecordingTimeManager } from "./recording_time_manager";

beforeEach(() => void vi.useFakeTimers());
afterEach(() => void vi.useRealTimers());

test("pauses don't count, and each begins where the last one ended", () => {
  const ticks: number[] = [];
  const clock = new RecordingTimeManager((elapsed) => ticks.push(elapsed));
  clock.start();
  vi.advanceTimersByTime(3000);
  clock.pause();
  vi.advanceTimersByTime(2000);
  clock.resume();
  vi.advanceTimersByTime(3000);
  clock.pause();
  vi.advanceTimersByTime(2000);
  expect(clock.getElapsedTimeMs()).toBe(6000);
  // The interval goes on during a pause and repeats the frozen time: the ticks at 4 and 5 seconds
  // both say 3000, and counting continues with 4000.
  expect(ticks).toEqual([1000, 2000, 3000, 3000, 3000, 4000, 5000, 6000, 6000, 6000]);

  clock.stop();
  clock.start();
  vi.advanceTimersByTime(500);
  expect(clock.getElapsedTimeMs()).toBe(500);
  clock.stop();
});
