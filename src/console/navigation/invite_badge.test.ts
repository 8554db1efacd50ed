/*
 * Plays the reminder to invite colleagues from start to end in a test console: no badge before the
 * flag is on, one after it, and none once the choice of school was opened.
 */
import { expect, test } from "vitest";
import { setFeatureFlag } from "../../../service/core/feature_flags";
import { DEMO } from "../../../service/people/demo";
import { startTestConsole } from "../test_console";

/**
 * The console has to run before the modules below load. Static imports would be evaluated ahead of
 * this line, so these are dynamic.
 */
const { kivora } = await startTestConsole();
const { loadDashboard } = await import("../account/dashboard");
const { openAccount } = await import("../../core/account/open_account");
const { badgeCountsService } = await import("./badge_counts_service");
const { features } = await import("../features");
const { MenuController } = await import("./menu_controller");

test("a teacher is reminded to invite colleagues until they have seen where", async () => {
  const personId = DEMO.teacher;
  await openAccount({ personId, authToken: kivora.as(personId).token, role: "teacher" });
  await loadDashboard();
  expect(badgeCountsService.schoolBadgeCount).toBe(0);
  setFeatureFlag(kivora.service, "teacher-invite-banner-in-school-selection", "ON");
  await loadDashboard();
  await expect.poll(() => badgeCountsService.schoolBadgeCount).toBe(1);
  features.openSchoolSelectionModal = () => ({}) as never;
  new MenuController().openViewSchoolModal();
  const seen = () => localStorage.getItem("teacher-invite-banner-in-school-selection");
  await expect.poll(seen).toBe('["priya"]');
  await loadDashboard();
  // One turn of the timers gives a badge that wrongly returned the time to show.
  await new Promise((resolve) => setTimeout(resolve));
  expect(badgeCountsService.schoolBadgeCount).toBe(0);
});
