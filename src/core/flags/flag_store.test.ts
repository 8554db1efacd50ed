import { when } from "mobx";
import { expect, test, vi } from "vitest";
import { DEMO } from "../../../service/school/demo";
import { startTestPage } from "../store/test_page";

const kivora = await startTestPage();

test("flags follow the account, and a late reply of the last one is dropped", async () => {
  const { accountStore } = await import("../account/account_store");
  const { flagStore } = await import("./flag_store");
  const seesStaffTools = () => flagStore.variation("view-support-dashboard");
  const stop = flagStore.start();
  expect(flagStore.isReady).toBe(false);
  await accountStore.initializeFromStorage();
  await when(() => flagStore.isReady);
  expect(seesStaffTools()).toBe(false);

  await accountStore.login({ authToken: kivora.as(DEMO.staff).token, personId: DEMO.staff });
  await when(() => seesStaffTools() === true);

  const late = flagStore.load();
  await accountStore.logout();
  await late;
  expect(seesStaffTools()).not.toBe(true);
  await when(() => seesStaffTools() === false);
  stop();
});

test("flags that a lost connection kept back come by themselves", async () => {
  vi.useFakeTimers({ toFake: ["setTimeout"] });
  vi.spyOn(console, "error").mockImplementation(() => {});
  const connection = vi.spyOn(globalThis, "fetch").mockRejectedValue(new TypeError("Failed to fetch"));
  const { flagStore } = await import("./flag_store");
  const load = flagStore.load();
  await vi.advanceTimersByTimeAsync(1000);
  await load;
  expect(flagStore.featureFlags).toBeUndefined();
  connection.mockRestore();
  await vi.advanceTimersByTimeAsync(10_000);
  await when(() => flagStore.variation("enable-account-switching") === true);
  vi.useRealTimers();
});
