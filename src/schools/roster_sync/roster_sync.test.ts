/*
 * Runs the roster sync's state and operations against a test console with its own service and
 * database. One console and one demo district serve all tests, and what a test changes stays for
 * the next, so their order matters; the last one signs in somebody else and thereby drops the
 * shared state.
 */
import { reaction } from "mobx";
import { beforeAll, expect, test } from "vitest";
import { DEMO } from "../../../service/people/demo";
import { followRuns } from "../../../service/schools/roster_sync/runs";
import { startTestConsole } from "../../console/test_console";
import { loadi18nNamespaces } from "../../strings";

const { kivora, answers, holdReplies } = await startTestConsole();
const { db } = kivora.service;
/**
 * Loaded dynamically because static imports would be evaluated before the test console has
 * started.
 */
const { openAccount } = await import("../../core/account/open_account");
const { rosterSyncOf } = await import("./roster_sync");
const { findKeptSummary } = await import("./kept_summary");
const { startDeltaSyncAllSchools, toggleDistrictNightlySync, togglePauseSyncOnSchool } =
  await import("./operations");

const signIn = (personId: string) => openAccount({ personId, authToken: kivora.as(personId).token });
const school = (name: string) => rosterSyncOf(DEMO.district).schools.find((other) => other.name === name);

beforeAll(async () => {
  await loadi18nNamespaces();
  await signIn(DEMO.districtAdmin);
  await rosterSyncOf(DEMO.district).open();
  // `open` doesn't wait for the poll it starts, so this one makes sure that the states have come.
  await rosterSyncOf(DEMO.district).poll();
});

test("a state that was asked for before an action doesn't come back after it", async () => {
  const sync = rosterSyncOf(DEMO.district);
  const alder = school("Alder Creek Elementary")!;
  const states: string[] = [];
  const stop = reaction(
    () => alder.sync_status,
    (status) => states.push(status),
  );
  // The poll is asked first and answered last, after the pause. Were its reply taken, "connected"
  // would appear among the states.
  const letGo = holdReplies("/api/district/all_org_sync_statuses");
  const early = sync.poll();
  await togglePauseSyncOnSchool(sync, alder);
  letGo();
  await early;
  await sync.poll();
  stop();
  expect(states).toEqual(["paused"]);
});

test("a school that two colleagues pause stays paused", async () => {
  const sync = rosterSyncOf(DEMO.district);
  const alder = school("Alder Creek Elementary")!;
  // Set only on this side, so that the toggle asks for a pause again although the service already
  // has the school paused.
  alder.sync_status = "connected";
  await togglePauseSyncOnSchool(sync, alder);
  await sync.poll();
  expect(alder.sync_status).toBe("paused");
  // Makes the toggle below ask to resume, not to pause.
  sync.info.clever_sync_paused = true;
  await toggleDistrictNightlySync(sync);
  expect(sync.isNightlySyncOn).toBe(true);
});

test("a school that a sync has brought joins the table, and is counted when it has ended", async () => {
  const sync = rosterSyncOf(DEMO.district);
  answers.push("ok");
  await startDeltaSyncAllSchools(sync);
  // Moves the start of the runs back instead of waiting: after 30 and then 90 seconds they seem
  // 120 seconds older.
  const wait = (seconds: number) => {
    db.run("UPDATE roster_sync SET run_start = run_start - @seconds WHERE pace = 12", { seconds });
    followRuns(kivora.service);
    return sync.poll();
  };
  await wait(30);
  // `poll` doesn't wait for the counts it sets off, and those bring the new school, hence the
  // repeated check.
  await expect.poll(() => school("Orchard Street School")?.sync_status).toBe("in_progress");
  await wait(90);
  await expect.poll(() => school("Orchard Street School")).toMatchObject({ student_count: 8 });
});

test("a reload begins with what was on show", async () => {
  const kept = findKeptSummary(DEMO.district)!;
  expect(kept.districtSummaryResults.orgs).toEqual(rosterSyncOf(DEMO.district).schools);
  expect(kept).toMatchObject({ isFullSyncOff: false, lacksCounts: false });
});

test("the next administrator in this tab finds nothing of the last one's district", async () => {
  const sync = rosterSyncOf(DEMO.district);
  await signIn(DEMO.staff);
  expect(rosterSyncOf(DEMO.district)).not.toBe(sync);
  expect(rosterSyncOf(DEMO.district).schools).toEqual([]);
  expect(findKeptSummary(DEMO.district)).toBeUndefined();
});
