/*
 * Checks what a district administrator sees of the schools' roster syncs. One test starts a sync
 * by hand and follows its status to the end; the other reads and downloads a school's errors, then
 * syncs it again. Both reach into the service's database, to hurry a run along or to take errors
 * away.
 */
import { DEMO } from "../service/people/demo";
import { expectAccessible } from "./accessibility";
import { expect, test } from "./kivora";
import { openAs } from "./sign_in";

/**
 * Milliseconds by which the page's own clock is run on, enough for it to ask for the statuses once
 * more.
 */
const POLL = 20_000;

test("a school syncs, and its end shows although a look at it has failed", async ({ kivora }) => {
  const { db } = kivora.service;
  const page = await openAs(kivora, "districtadmin", `/district/${DEMO.district}`, { hasOwnClock: true });
  await page.getByRole("button", { name: "Manage Roster Sync" }).click();
  const school = page.getByRole("row", { name: "Alder Creek Elementary" });
  const status = () => school.getByTestId(":sync-status").textContent();
  // textContent joins neighbouring elements without a space, hence "nightlyLast".
  await expect.poll(status).toBe("Syncing nightlyLast data changes: 8 hours ago");
  await expectAccessible(page);

  await school.getByRole("button", { name: "More options" }).click();
  await page.getByRole("menuitem", { name: "Run manual sync" }).click();
  await page.getByRole("button", { name: "Sync this School" }).click();
  await expect.poll(status).toBe("In progress...Pending sync (1/10)");

  // Moving the start back makes the run old enough to end, so that the test needn't sit through
  // it.
  db.run("UPDATE roster_sync SET run_start = run_start - 120 WHERE scope_id = 'org.alder-creek'");
  const hasEnded = () =>
    db.has("SELECT 1 FROM roster_sync WHERE scope_id = 'org.alder-creek' AND step = 'complete'");
  // The service has to be done before the page looks again; otherwise the old status below would
  // prove nothing about the failed look.
  await expect.poll(hasEnded).toBe(true);
  const looks = "**/api/district/all_org_sync_statuses*";
  const lost = page.waitForEvent("requestfailed");
  await page.route(looks, (route) => route.abort());
  await page.clock.runFor(POLL);
  await lost;
  // A failed look leaves the last known status standing, though the sync is complete by now.
  await expect.poll(status).toBe("In progress...Pending sync (1/10)");
  await page.unroute(looks);
  await page.clock.runFor(POLL);
  await expect.poll(status).toMatch(/^Syncing nightlyLast data changes: .*(seconds|minute) ago$/);
});

test("an administrator reads a school's errors and syncs it again", async ({ kivora }) => {
  const page = await openAs(kivora, "districtadmin", `/district/${DEMO.district}/rosterSyncDashboard`);
  const school = page.getByRole("row", { name: "Fern Valley School" });
  await school.getByRole("button", { name: "View errors" }).click();
  await page.getByText("There were errors in your data").waitFor();
  await page.getByText("Far fewer students are shared than before").waitFor();
  await expectAccessible(page);
  const download = page.waitForEvent("download");
  await page.getByRole("button", { name: "download-csv" }).click();
  expect((await download).suggestedFilename()).toBe("Kivora_Roster_Sync_Errors.csv");
  kivora.service.db.remove("roster_sync_error", { scope_id: "org.fern-valley" });
  await page.reload();
  await page.getByText("The last sync found no errors in your data.").waitFor();

  await page.getByRole("button", { name: "Re-run sync" }).click();
  await page.getByRole("button", { name: "Sync this School" }).click();
  await expect.poll(() => school.getByTestId(":sync-status").textContent()).toContain("In progress...");
});
