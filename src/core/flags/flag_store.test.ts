/*
 * Checks the flag store together with real account changes, on a test page that is started before
 * the store is loaded. The first test follows the flags through opening, closing and a lost
 * connection; the others count requests and let a class override the account. All of them share
 * one `flagStore`, so what a test sets there is still set in the next.
 */
import { when } from "mobx";
import { afterEach, expect, test, vi } from "vitest";
import { DEMO } from "../../../service/people/demo";
import { startTestPage } from "../store/test_page";

const kivora = await startTestPage();
/**
 * Static imports would run before the test page has started, so these modules are loaded only now.
 */
const { closeAccount, openAccount, openStoredAccount } = await import("../account/open_account");
const { flagStore } = await import("./flag_store");
afterEach(() => void vi.restoreAllMocks());

test("flags follow the account, and a late reply of the last one is dropped", async () => {
  const seesStaffTools = () => flagStore.value("view-support-dashboard");
  const stop = flagStore.start();
  expect(flagStore.isReady).toBe(false);
  await openStoredAccount();
  await when(() => flagStore.isReady);
  expect(seesStaffTools()).toBe(false);

  await openAccount({ authToken: kivora.as(DEMO.staff).token, personId: DEMO.staff });
  await when(() => seesStaffTools() === true);

  // Not awaited, so that the account closes while the request is under way. Its outcome is then
  // ignored, and the promise still resolves.
  const late = flagStore.refresh();
  await closeAccount();
  await late;
  expect(seesStaffTools()).not.toBe(true);
  await when(() => seesStaffTools() === false);

  // A lost connection keeps them back for a while.
  vi.useFakeTimers({ toFake: ["setTimeout"] });
  vi.spyOn(console, "error").mockImplementation(() => {});
  const connection = vi.spyOn(globalThis, "fetch").mockRejectedValue(new TypeError("Failed to fetch"));
  flagStore.clearUserData();
  await vi.advanceTimersByTimeAsync(1000);
  expect(flagStore.isOn("enable-account-switching")).toBe(false);
  connection.mockRestore();
  // The failed load tries again after 10,000 ms. With the 1,000 before, the clock is past that,
  // and `fetch` already works again.
  await vi.advanceTimersByTimeAsync(10_000);
  await when(() => flagStore.isOn("enable-account-switching"));
  vi.useRealTimers();
  stop();
});

test("one request serves all who ask at once, but for those who ask for a school", async () => {
  const fetch = vi.spyOn(globalThis, "fetch");
  flagStore.flags = {};
  // `ask` finds no value and starts a request; `whenLoaded` sees it pending and joins it.
  await Promise.all([flagStore.ask("enable-account-switching"), flagStore.whenLoaded()]);
  expect(fetch).toHaveBeenCalledTimes(1);
  // A school always gets a request of its own, so these two add two to the first: three.
  await Promise.all([flagStore.refresh(), flagStore.refresh(DEMO.school)]);
  expect(fetch).toHaveBeenCalledTimes(3);
});

test("a class may decide for itself, also to have something off", () => {
  flagStore.take({ "enable-feed-state": true, "feed-thumbnail-size": 300 });
  flagStore.ofClass = () => ({ "enable-feed-state": false });
  expect(flagStore.isOn("enable-feed-state")).toBe(false);
  const snapshot = flagStore.snapshot();
  flagStore.take({ "enable-feed-state": true, "feed-thumbnail-size": 720 });
  expect([snapshot.isOn("enable-feed-state"), snapshot.value("feed-thumbnail-size")]).toEqual([false, 300]);
});
