/*
 * Runs the batcher on fake timers against a mocked post, which notes what it is sent or fails
 * while isOnline is false.
 */
import { afterEach, beforeEach, expect, test, vi } from "vitest";
import { SeenStateBatcher } from "./seen_state_batcher";

const sent: string[] = [];
let isOnline = true;
vi.mock("../../../core/api/request", () => ({
  async post(_path: string, { item_ids }: { item_ids: string }) {
    if (!isOnline) throw new Error("offline");
    sent.push(item_ids);
  },
}));

beforeEach(() => vi.useFakeTimers());
afterEach(() => vi.useRealTimers());

test("what a family sees is told in batches, once, and not lost without a connection", async () => {
  const batcher = new SeenStateBatcher();
  batcher.start();
  for (const id of ["a", "b", "a"]) batcher.see(id);
  await vi.advanceTimersByTimeAsync(2000);
  expect(sent).toEqual(["a,b"]);
  isOnline = false;
  batcher.see("c");
  // The first batch doubled the wait from 2000 to 4000, so this reaches the second one, which
  // fails and puts "c" back. The next wait is 8000.
  await vi.advanceTimersByTimeAsync(4000);
  isOnline = true;
  batcher.see("d");
  batcher.see("a");
  await vi.advanceTimersByTimeAsync(8000);
  expect(sent).toEqual(["a,b", "c,d"]);
  batcher.see("e");
  batcher.stop();
  await vi.advanceTimersByTimeAsync(60_000);
  expect(sent).toHaveLength(2);
});
