import { when } from "mobx";
import { expect, test } from "vitest";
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
