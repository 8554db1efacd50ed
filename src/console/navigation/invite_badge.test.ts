import { expect, test } from "vitest";
import { setFeatureFlag } from "../../../service/core/feature_flags";
import { DEMO } from "../../../service/school/demo";
import { startTestConsole } from "../test_console";

const { kivora } = await startTestConsole();
const { accountStore } = await import("../../core/account/account_store");
const { accountService } = await import("../account/account_service");
const { badgeCountsService } = await import("./badge_counts_service");
const { features } = await import("../features");
const { MenuController } = await import("./menu_controller");

test("a teacher is reminded to invite colleagues until they have seen where", async () => {
  const personId = DEMO.teacher;
  await accountStore.login({ personId, authToken: kivora.as(personId).token, role: "teacher" });
  await accountService.loadDashboard();
  expect(badgeCountsService.schoolBadgeCount).toBe(0);
  setFeatureFlag(kivora.service, "teacher-invite-banner-in-school-selection", "ON");
  await accountService.loadDashboard();
  await expect.poll(() => badgeCountsService.schoolBadgeCount).toBe(1);
  features.openSchoolSelectionModal = () => ({}) as never;
  new MenuController().openViewSchoolModal();
  const seen = () => localStorage.getItem("teacher-invite-banner-in-school-selection");
  await expect.poll(seen).toBe('["priya"]');
  await accountService.loadDashboard();
  await new Promise((resolve) => setTimeout(resolve));
  expect(badgeCountsService.schoolBadgeCount).toBe(0);
});
