/*
 * Drives Database.open with a stubbed indexedDB and a fake clock, so that the answer comes after
 * the patience has run out.
 */
import { afterEach, expect, test, vi } from "vitest";
import { Database } from "./database";

afterEach(() => {
  vi.useRealTimers();
  vi.unstubAllGlobals();
});

test("nobody waits for ever for a browser that doesn't open its database, and it is used once it does", async () => {
  vi.useFakeTimers();
  const request = Object.assign(new EventTarget(), { result: new EventTarget() });
  const open = vi.fn<() => EventTarget>(() => request);
  vi.stubGlobal("indexedDB", { open });
  const database = new Database("full", ["posts"]);
  const opening = database.open();
  vi.runAllTimers();
  await expect(opening).rejects.toThrow("full");
  // The rejected promise is kept, so this fails at once without a second request.
  await expect(database.open()).rejects.toThrow("full");
  // The late success replaces that promise with the opened database.
  request.dispatchEvent(new Event("success"));
  await expect(database.open()).resolves.toBe(request.result);
  expect(open).toHaveBeenCalledOnce();
});
