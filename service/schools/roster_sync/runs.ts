/*
 * Drives each sync as a row of roster_sync that moves through RUN_STEPS. Starting a run only marks
 * rows as in progress; followRuns, called by the clock, works out from the time passed which steps
 * are due and takes them. Each step is stored when it is done, so a run outlives a restart of the
 * service. It ends as connected, on hold or in error, and a mail goes to whoever started it.
 */
import { RUN_STEPS, rosterSyncStepLabels, type RosterSyncStep } from "../../../src/core/records/roster_sync";
import { repeat } from "../../background";
import type { Tables } from "../../database/tables";
import { rosterProvider } from "../present_district";
import { newId } from "../../ids";
import { changeDistrictSettings, districtSettings } from "../../people/district_settings";
import { districtRow, personRow, type DistrictRow } from "../../people/rows";
import type { Service } from "../../service";
import { COPY_STEPS, countRosteredStudents, type SchoolCopy } from "./copy";
import type { SyncErrorKind } from "./errors";
import { SHARED_SCHOOLS } from "./provider";

/** Milliseconds. */
const TICK = 1000;

export type SyncRow = Tables["roster_sync"] & { step: RosterSyncStep };

type NewRow = Pick<SyncRow, "scope_id" | "district_id" | "roster_id" | "run_start"> & Partial<SyncRow>;

interface NewRun {
  isFull: boolean;
  bypassesHolds?: boolean;
  /** Nobody asks for the nightly ones. */
  personId?: string;
}

/** One mail tells of all schools that run together. */
const START = `UPDATE roster_sync SET status = 'in_progress', step = 'pending', run_start = @now, log = '',
  is_full = @isFull, bypasses_holds = @bypassesHolds, started_by = iif(scope_id = @scopeId, @personId, NULL)`;

/**
 * Begins again from the first step whatever the row's state, even in the middle of a run, so
 * callers have to check that beforehand. The default for bypassesHolds stands before the run,
 * which may override it.
 */
export function startSchoolRun({ db, now }: Service, scopeId: string, run: NewRun): void {
  db.run(`${START} WHERE scope_id = @scopeId`, { bypassesHolds: false, ...run, scopeId, now: now() });
}

/** The district itself and all schools that can; at night those that are paused sleep on. */
export function startDistrictRun({ db, now }: Service, scopeId: string, run: NewRun): void {
  // Schools on hold or already in progress are left alone. Here bypassesHolds stands after the
  // run, so a district's run can't let a shrunken school through. Without a personId the parameter
  // is NULL, which keeps paused schools out.
  db.run(
    `${START} WHERE district_id = @scopeId
       AND (scope_id = @scopeId OR status IN ('connected', 'error') AND (NOT is_paused OR @personId IS NOT NULL))`,
    { personId: undefined, ...run, bypassesHolds: false, scopeId, now: now() },
  );
}

/** Ends a run that hangs or has failed, as if nothing had been. */
export function resetRun(
  service: Service,
  { scope_id, district_id }: Pick<SyncRow, "scope_id" | "district_id">,
): void {
  // Unlike endRun this leaves last_success as it was and sends no mail.
  service.db.change("roster_sync", { scope_id, status: "connected", step: "complete" });
  if (scope_id === district_id) showDistrictStep(service, district_id, "complete");
}

/** What goes on by itself. Answers how to stop it. */
export function startClock(service: Service): () => void {
  return repeat(TICK, "Following roster syncs", () => {
    startNightlyRuns(service);
    followRuns(service);
  });
}

/** Runs by hand, and those that a stopped service has missed, don't move the next ones into lessons. */
export function lastMidnight({ now }: Pick<Service, "now">): number {
  // now() counts seconds and Date milliseconds, hence both conversions. Midnight is that of the
  // time zone in which the service runs.
  return new Date(1000 * now()).setHours(0, 0, 0, 0) / 1000;
}

export function startNightlyRuns(service: Service): void {
  const due = service.db.all<DistrictRow>(
    `SELECT district.* FROM roster_sync JOIN district USING (district_id)
     WHERE scope_id = district_id AND status != 'in_progress' AND run_start < @midnight`,
    { midnight: lastMidnight(service) },
  );
  for (const district of due) {
    // A paused district keeps its old run_start. It therefore stays due and starts at the first
    // tick after the pause ends.
    if (districtSettings(district).clever_sync_paused) continue;
    startDistrictRun(service, district.district_id, { isFull: false });
  }
}

/** Each run does all steps whose time has come, also those that a stopped service has missed. */
export function followRuns(service: Service): void {
  // A district ends after its schools: its mail says that all is done.
  const runs = service.db.all<SyncRow>(
    "SELECT * FROM roster_sync WHERE status = 'in_progress' ORDER BY scope_id = district_id",
  );
  // The list is read once. Schools that a district adds during this loop are followed from the
  // next call on.
  for (const run of runs) {
    try {
      follow(service, run);
    } catch (error) {
      // On a full disk that can't be written either: then the run goes on as soon as there is room.
      service.db.transaction(() => {
        writeLog(service, run, `Failed: ${String(error)}`);
        endRun(service, run, "error", "error");
      });
      console.error(`The roster sync of ${run.scope_id} failed:`, error);
    }
  }
}

/**
 * The pace is the seconds for each step. With a pace of 12 and a start 30 seconds ago, 2 is
 * reached: a run that has stored place 0 now takes places 1 and 2. A step that isn't in RUN_STEPS
 * gives -1, so the run begins at place 0. Past the last place the run is complete.
 */
function follow(service: Service, run: SyncRow): void {
  const reached = Math.floor((service.now() - run.run_start) / run.pace);
  for (let place = RUN_STEPS.indexOf(run.step as never) + 1; place <= reached; place++) {
    const step = RUN_STEPS[place];
    if (!step) {
      endRun(service, run, "connected", "complete");
      return;
    }
    // The step's work, its log lines and its mark belong together in one transaction. A hold
    // answers false instead of throwing, so that its report and log line are kept.
    const isHeld = service.db.transaction(() => !takeStep(service, run, step));
    if (isHeld) {
      endRun(service, run, "on_hold", step);
      return;
    }
  }
}

/** False when somebody has to look at the roster first. */
function takeStep(service: Service, run: SyncRow, step: RosterSyncStep): boolean {
  const { db } = service;
  const { scope_id, district_id } = run;
  const isSchool = scope_id !== district_id;
  writeLog(service, run, rosterSyncStepLabels[step]);
  // Clears the faults of the last run before this one reports its own. isSchool is asked first
  // because copyOf throws for a row whose roster_id is no shared school.
  if (step === "processing") {
    db.remove("roster_sync_error", { scope_id });
    if (isSchool && !run.bypasses_holds && losesMany(copyOf(service, run))) {
      writeLog(service, run, "On hold: far fewer students are shared than before");
      return false;
    }
  }
  if (isSchool) {
    // Steps without an entry in COPY_STEPS give undefined and no log line, while a count of 0 is
    // still logged.
    const count = COPY_STEPS[step]?.(copyOf(service, run));
    if (count !== undefined) writeLog(service, run, `${count} taken over`);
  } else {
    if (step === "sync_schools") addSchools(service, run);
    showDistrictStep(service, district_id, step);
  }
  db.change("roster_sync", { scope_id, step });
  return true;
}

function writeLog({ db, now }: Service, { scope_id }: SyncRow, text: string): void {
  const line = `${new Date(now() * 1000).toISOString()} ${text}\n`;
  // Appended in the database, because the run was read before its steps began and its own log is
  // out of date.
  db.run("UPDATE roster_sync SET log = log || @line WHERE scope_id = @scope_id", { line, scope_id });
}

/** Most likely a fault at the provider, and nobody's wish. */
function losesMany({ service, provider, orgId, shared, report }: SchoolCopy): boolean {
  // With 40 rostered students, 19 shared ones are held and 20 pass. A school that has none yet is
  // never held, since no count is below 0.
  const isShrunk = shared.students.length < countRosteredStudents(service, provider, orgId) / 2;
  if (isShrunk) report("roster_shrunk", shared);
  return isShrunk;
}

export function copyOf(
  service: Service,
  {
    scope_id,
    district_id,
    roster_id,
    is_full,
  }: Pick<SyncRow, "scope_id" | "district_id" | "roster_id" | "is_full">,
): SchoolCopy {
  const shared = SHARED_SCHOOLS.find(({ id }) => id === roster_id);
  const provider = rosterProvider(service.db, district_id);
  // followRuns catches this and ends the school's run in error, with the message in its log.
  if (!shared || !provider) throw new Error(`Nobody shares the school ${roster_id} any longer.`);
  const report = reporterOf(service, scope_id);
  return { service, provider, orgId: scope_id, shared, isFull: Boolean(is_full), report };
}

export function reporterOf({ db, now }: Service, scope_id: string): SchoolCopy["report"] {
  return (kind: SyncErrorKind, { id, name }) =>
    db.put("roster_sync_error", { scope_id, kind, record_id: id, record_name: name, create_date: now() });
}

/** Also one that belongs to another district by now. */
const KNOWN_SCHOOL =
  "SELECT 1 FROM outside_id JOIN org ON org_id = owner_id WHERE provider = @provider AND outside_id = @id";

/** Schools that the district shares for the first time run along from here. */
function addSchools(service: Service, run: SyncRow): void {
  const { db, now } = service;
  const { district_id, run_start, pace, is_full } = run;
  const provider = rosterProvider(db, district_id);
  for (const { id, name } of SHARED_SCHOOLS) {
    if (db.has(KNOWN_SCHOOL, { id, provider })) continue;
    if (!name) {
      // Reported under the district, since the school has no org that could carry the fault.
      reporterOf(service, district_id)("school_without_name", { id, name });
      continue;
    }
    const org_id = newId("org");
    db.put("org", { org_id, district_id, name, create_date: now() });
    // Takes over the start and pace of the district's run, so steps already due are caught up at
    // the next call. With no started_by it sends no mail of its own.
    connectSchool(service, {
      scope_id: org_id,
      district_id,
      roster_id: id,
      status: "in_progress",
      step: "pending",
      run_start,
      pace,
      is_full,
    });
  }
}

/**
 * The district must have a provider. The first row lets later runs recognise the school, the
 * second holds the state of its sync.
 */
export function connectSchool({ db }: Service, row: NewRow): void {
  const provider = rosterProvider(db, row.district_id)!;
  db.put("outside_id", { provider, outside_id: row.roster_id, owner_id: row.scope_id });
  db.put("roster_sync", { ...row });
}

/** The district's own screen tells it. While large syncs are switched off, it tells that. */
function showDistrictStep({ db, now }: Service, districtId: string, step: RosterSyncStep): void {
  const { clever_sync_status_code: shown } = districtSettings(districtRow(db, districtId));
  // The same setting holds the mark that large syncs are off, and writing a step over it would
  // lose that mark.
  if (shown === "disable_full_sync") return;
  changeDistrictSettings(db, districtId, {
    clever_sync_status_code: step,
    clever_sync_status_timestamp: Math.floor(now()),
  });
}

function endRun(service: Service, run: SyncRow, status: SyncRow["status"], step: RosterSyncStep): void {
  const { db, now } = service;
  const { scope_id, district_id } = run;
  // Only a connected end passes a time; otherwise coalesce keeps the last success. The update has
  // to come before mailEnd, which reads the states from the table.
  db.run(
    `UPDATE roster_sync SET status = @status, step = @step, last_success = coalesce(@success, last_success)
     WHERE scope_id = @scope_id`,
    { scope_id, status, step, success: status === "connected" ? now() : undefined },
  );
  if (scope_id === district_id) showDistrictStep(service, district_id, step);
  mailEnd(service, run);
}

function mailEnd({ db, outbox, pageOrigin }: Service, { scope_id, district_id, started_by }: SyncRow): void {
  const email = started_by && personRow(db, started_by)?.email;
  if (!email) return;
  // The state is put into the query as SQL, so it must be a fixed condition from this function. A
  // school's id matches its own row alone, a district's id matches its own and those of all its
  // schools.
  const namesOf = (state: string) =>
    db
      .column(
        `SELECT coalesce(org.name, district.name) AS name
         FROM roster_sync AS run JOIN district USING (district_id) LEFT JOIN org ON org_id = scope_id
         WHERE @scope_id IN (scope_id, run.district_id) AND ${state} ORDER BY name`,
        { scope_id },
      )
      .join(", ");
  const held = namesOf("status IN ('on_hold', 'error')");
  const incomplete = namesOf(
    "status = 'connected' AND EXISTS (SELECT 1 FROM roster_sync_error WHERE scope_id = run.scope_id)",
  );
  const faults = [
    held && `On hold: ${held}. The roster sync page tells why.`,
    incomplete &&
      `Some records have errors and were left out: ${incomplete}. "View errors" on the roster sync page lists them.`,
  ].filter(Boolean);
  outbox.send({
    to: email,
    subject: faults.length ? "Your roster sync needs a look" : "Your roster sync is complete",
    text: faults.join("\n") || "Your schools match the data that you share.",
    link: `${pageOrigin}/#/district/${encodeURIComponent(district_id)}/rosterSyncDashboard`,
  });
}
