import { when } from "mobx";
import { afterAll, beforeAll, expect, test } from "vitest";
import type { RunningService } from "../../../service/server";
import { DEMO } from "../../../service/school/demo";
import { startSession } from "../../../service/sessions";
import { startTestService } from "../store/test_service";

let running: RunningService;
beforeAll(async () => {
  running = await startTestService();
});
afterAll(() => running.stop());

test("flags follow the account, and a late reply of the last one is dropped", async () => {
  const { accountStore } = await import("../account/account_store");
  const { flagStore } = await import("./flag_store");
  const seesStaffTools = () => flagStore.variation("view-support-dashboard");
  const stop = flagStore.start();
  expect(flagStore.isReady).toBe(false);
  await accountStore.initializeFromStorage();
  await when(() => flagStore.isReady);
  expect(seesStaffTools()).toBe(false);

  const authToken = startSession(running.service, { personId: DEMO.staff, method: "password" });
  await accountStore.login({ authToken, personId: DEMO.staff });
  await when(() => seesStaffTools() === true);

  const late = flagStore.load();
  await accountStore.logout();
  await late;
  expect(seesStaffTools()).not.toBe(true);
  await when(() => seesStaffTools() === false);
  stop();
});
