/*
 * Runs on a faked clock: an address reads back after 5 minutes, and as empty after 15, past its
 * ten-minute life.
 */
import { expect, test, vi } from "vitest";
import { lastTyped } from "./forgot_password";

test("who comes to a shared computer later doesn't find the address of whoever forgot their password there", () => {
  vi.useFakeTimers();
  lastTyped.email = "teacher@kivora.test";
  vi.advanceTimersByTime(5 * 60_000);
  expect(lastTyped.email).toBe("teacher@kivora.test");
  vi.advanceTimersByTime(10 * 60_000);
  expect(lastTyped.email).toBe("");
});
