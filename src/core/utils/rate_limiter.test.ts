/*
 * Runs the limiter on a clock that moves only when told to, and compares the moments at which
 * calls start. The fake timers replace `Date` too, so the times come out exact.
 */
import { afterEach, beforeEach, expect, test, vi } from "vitest";
import { rateLimiter } from "./rate_limiter";

beforeEach(() => void vi.useFakeTimers());
afterEach(() => void vi.useRealTimers());

test("calls run in order, with a pause after each", async () => {
  const started: [number, number][] = [];
  const start = Date.now();
  const limited = rateLimiter(
    async (n: number) => {
      started.push([n, Date.now() - start]);
      return n * 2;
    },
    500,
    5,
  );
  const results = Promise.all([limited(1), limited(2), limited(3)]);
  // The first call starts within `limited(1)` itself, before any timer has run.
  expect(started).toEqual([[1, 0]]);
  await vi.runAllTimersAsync();
  expect(await results).toEqual([2, 4, 6]);
  expect(started).toEqual([
    [1, 0],
    [2, 500],
    [3, 1000],
  ]);
});

test("a failing call has five attempts, then the next one has its turn", async () => {
  const times: number[] = [];
  const start = Date.now();
  const limited = rateLimiter(
    async (fails: boolean) => {
      times.push(Date.now() - start);
      if (fails) throw new Error("No");
      return "done";
    },
    500,
    5,
  );
  const results = Promise.allSettled([limited(true), limited(false)]);
  await vi.runAllTimersAsync();
  expect((await results).map(({ status }) => status)).toEqual(["rejected", "fulfilled"]);
  // The pause doubles with each failure: 1000, 2000, 4000, 8000. The fifth failure rejects and
  // resets it to 500, hence 15500.
  expect(times).toEqual([0, 1000, 3000, 7000, 15000, 15500]);
});
