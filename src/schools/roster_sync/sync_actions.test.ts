/*
 * Checks which actions a school or the district is offered in a given situation, and how a
 * school's progress is worded. The first two tables lay a few overrides over shared defaults, call
 * offeredActions and compare the titles joined into one string, so a changed order fails just as a
 * missing action does. The last test gives stepOf pairs of sync times.
 */
import { expect, test } from "vitest";
import type { SyncedDistrict, SyncedSchool, SyncStatus } from "../../core/records/roster_sync";
import { stepOf } from "./school_sync_table";
import { isActionDisabled, offeredActions, type SyncSituation } from "./sync_actions";

/**
 * hasErrors is true here, yet no school row expects the district's CSV action: a school's own
 * error_count counts instead.
 */
const USUAL: SyncSituation = { isStaff: false, isFullSyncOff: false, isNightlySyncOn: true, hasErrors: true };
const SCHOOL: SyncedSchool = {
  type: "org",
  org_id: "org.1",
  roster_id: "1",
  name: "Oak School",
  sync_status: "connected",
  rostering_sync_status: "complete",
  is_school_roster_sync_paused: false,
  error_count: 0,
  last_successful_sync: null,
};

test.each<[SyncStatus, Partial<SyncSituation & { errors: number }>, string]>([
  ["not_connected", {}, "Run manual sync"],
  ["connected", {}, "Run manual sync, Run nightly sync, Pause nightly sync"],
  ["connected", { isFullSyncOff: true }, "Run nightly sync, Pause nightly sync"],
  [
    "connected",
    { errors: 1, isStaff: true },
    "Run manual sync, Run nightly sync, Download errors CSV, Download most recent log file, Pause nightly sync",
  ],
  ["in_progress", {}, "Run manual sync"],
  ["in_progress", { errors: 1 }, "Run manual sync, Download errors CSV"],
  ["paused", { errors: 1 }, "Run manual sync, Resume nightly sync"],
  ["paused", { isNightlySyncOn: false, isFullSyncOff: true }, "Run manual sync"],
  ["on_hold", {}, "Run manual sync, Download errors CSV"],
  [
    "on_hold",
    { isStaff: true },
    "Run manual sync, Run sync & bypass holds, Download errors CSV, Download most recent log file",
  ],
  ["error", { isFullSyncOff: true }, "Run manual sync, Run nightly sync, Pause nightly sync"],
  [
    "error",
    { isStaff: true },
    "Run manual sync, Run nightly sync, Download most recent log file, Pause nightly sync, Reset sync status",
  ],
])("a school that is %s, with %o", (sync_status, { errors: error_count = 0, ...situation }, titles) => {
  // errors belongs to the school and the other overrides to the situation: { errors: 1, isStaff:
  // true } becomes error_count 1 and { isStaff: true }.
  const school = { ...SCHOOL, sync_status, error_count };
  const offered = offeredActions(school, { ...USUAL, ...situation });
  expect(offered.map(({ title }) => title).join(", ")).toBe(titles);
  expect(isActionDisabled(school)).toBe(["not_connected", "in_progress"].includes(sync_status));
});

test.each<[SyncStatus, boolean, string]>([
  ["connected", true, "Run district nightly sync, Download all errors CSV"],
  ["connected", false, "Run district nightly sync"],
  ["in_progress", true, "Download all errors CSV"],
])("the district that is %s, with errors: %s", (sync_status, hasErrors, titles) => {
  // error_count stays 0 even where hasErrors is true, so the CSV action can come from the
  // situation alone.
  const district: SyncedDistrict = {
    type: "district",
    district_id: "d",
    name: "D",
    sync_status,
    error_count: 0,
  };
  const offered = offeredActions(district, { ...USUAL, hasErrors });
  expect(offered.map(({ title }) => title).join(", ")).toBe(titles);
});

test("a school that waits for its turn doesn't say that it is done", () => {
  // Only the two times vary: with a sync at 100, a success at 100 still waits and one at 101 is
  // final. Without a lastSync even a null success reads as final.
  const step = (last_successful_sync: number | null, lastSync?: number) =>
    stepOf({ ...SCHOOL, last_successful_sync }, lastSync);
  expect(step(null, 100)).toBe("Pending sync (1/10)");
  expect(step(100, 100)).toBe("Pending sync (1/10)");
  expect(step(101, 100)).toBe("Finalizing!");
  expect(step(null)).toBe("Finalizing!");
});
