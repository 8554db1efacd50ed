/*
 * Takes in a school's roster file, tells what it would do or carries it out as a background task
 * that can go on after a restart. uploadRoster plans the import and begin records it; the task
 * then stores the steps as rows, takes them in order and marks them done. An import goes from
 * "arriving" over "ready" to "done", or to "failed", and then its done steps are undone from the
 * last to the first. Before "ready" the steps are just in the `arriving` map, which a restart
 * empties.
 */
import { readFile } from "node:fs/promises";
import { Readable } from "node:stream";
import type { ImportStarted, RosterDryRunReport } from "../../../src/core/records/school_imports";
import { keepConsents } from "../../accounts/consents";
import { inBackground } from "../../background";
import { orgInfo } from "../present_school";
import { writeInSlices } from "../../core/slices";
import { startTask, taskKind } from "../../core/tasks";
import { fileNameIn, pathOf } from "../../files/stored_files";
import { offerFile } from "../../files/unused_files";
import type { ApiRequest } from "../../http/api";
import { gone, overtaken, refused } from "../../http/errors";
import { fileIn, readForm } from "../../http/form_file";
import { newId } from "../../ids";
import { hashInBackground } from "../../passwords";
import { allow, type PersonSession } from "../../rights";
import { administeredSchool } from "../../people/administered_school";
import { changedClassSettings } from "../../people/class_settings";
import { isStaff } from "../../people/rights";
import type { Service } from "../../service";
import { isFollowed, refuseSecondImport, runImport, runningImports, setImportStatus } from "../import_status";
import { readRosterFile } from "./roster_file";
import { checkReusedPasswords, planRoster, RosterPlan } from "./roster_plan";
import type { Step } from "./import_step";
import { takeBack, takeStep } from "./roster_steps";

const MOST_BYTES = 30_000_000;
const STATUS = "import_status_code";
/**
 * How many rows stepsOf reads with one query.
 */
const STEPS_AT_ONCE = 200;
/** Steps that aren't in the database yet: they hold passwords, so a kill until then ends the import. */
const arriving = new Map<string, Step[]>();

interface ImportParam extends Pick<RosterDryRunReport, "new_classes" | "new_teachers" | "new_students"> {
  import_id: string;
}

/** With `dry_run` only tells what an import would do. */
export async function uploadRoster(request: ApiRequest<PersonSession>): Promise<ImportStarted | Response> {
  const { service, db, parameters, session, context } = request;
  const orgId = administeredSchool(request);
  // Asked before the large file is read, to refuse early. begin asks again, since another import
  // may have started during the awaits in between.
  refuseSecondImport(db, orgId, STATUS);
  const bytes = await fileIn(await readForm(context, MOST_BYTES), "file");
  if (!bytes) throw refused("This file is empty.", "Please choose another one.");
  const roster = await readRosterFile(bytes);
  const plan = await planRoster(service, roster, {
    orgId,
    defaults: changedClassSettings(parameters),
    mailsTeachers: parameters.flag("email_teachers"),
    archivesOthers: parameters.flag("archive_students"),
  });
  if (parameters.flag("dry_run")) {
    await checkReusedPasswords(plan);
    // A question, whose long answer nobody needs to keep.
    return context.json({ status: "OK", response: { result: plan.report } });
  }
  const { report } = plan;
  // The key of the report that the user has seen. Without one the plan is compared with itself,
  // and just errors can stop the import.
  const seenKey = parameters.optionalText("report_key") ?? report.report_key;
  // A differing key means that the plan is no longer the one shown. Repeated IDs are looked for
  // separately because they are listed under their class, not in `errors`.
  const hasChanged =
    seenKey !== report.report_key ||
    Object.keys(report.errors).length > 0 ||
    Object.values(report.class_data).some(({ errors }) => errors.repeated_student_ids.length > 0);
  if (hasChanged) {
    throw overtaken(
      "Your school has changed.",
      "Please choose the file again to see what its import would do now.",
    );
  }
  // Stored before begin, which needs the file's name for its row and can't wait for a stream
  // inside its transaction.
  const address = await offerFile({ service }, "csv", Readable.from(roster.keptLines()));
  begin(request, plan, { orgId, csvName: fileNameIn(address)! });
  if (parameters.has("data_protection_org_admin_id"))
    keepConsents(service, session.personId, ["parental_consent"]);
  return { org: orgInfo(request) };
}

function begin(
  { service, session }: ApiRequest<PersonSession>,
  { report, first, later }: RosterPlan,
  { orgId, csvName }: { orgId: string; csvName: string },
): void {
  const { db, now } = service;
  const { new_classes, new_teachers, new_students } = report;
  const importId = newId("roster");
  const param: ImportParam = { import_id: importId, new_classes, new_teachers, new_students };
  // Status, row and task are written together, so a school can't be left importing with no task
  // behind it.
  db.transaction(() => {
    refuseSecondImport(db, orgId, STATUS);
    setImportStatus(service, orgId, STATUS, "importing_roster");
    // Only the newest file of a school is kept.
    db.run("UPDATE roster_import SET csv_name = '' WHERE org_id = @orgId AND csv_name != ''", { orgId });
    db.put("roster_import", { import_id: importId, org_id: orgId, csv_name: csvName, create_date: now() });
    // The place in this list becomes the step's position, so all of `first` is taken before
    // `later`. Set before the task starts, as keepSteps looks for it there.
    arriving.set(importId, [...first, ...later]);
    startTask(service, {
      personId: session.personId,
      param: { ...param },
      isMailed: true,
      work: importRoster,
    });
  });
}

/** All or nothing: after a restart it goes on, and what can't be finished is taken back. */
const importRoster = taskKind({
  name: "roster_import",

  async work(service, task) {
    const { db } = service;
    const { import_id: importId } = JSON.parse(task.param) as ImportParam;
    // Decides how a restarted task goes on: "ready" takes the steps not yet done, "arriving" fails
    // in keepSteps because the map is empty, and "done" finds no steps left.
    const { org_id: orgId, state } = importRow(service, importId);
    await runImport(
      service,
      { orgId, field: STATUS, takeBack: () => takeAllBack(service, importId) },
      async () => {
        // Thrown inside runImport, so that an undoing which was broken off is taken up again.
        if (state === "failed") throw new Error("An earlier start has given it up.");
        if (state === "arriving") await keepSteps(service, importId);
        // Taking a step and marking it belong together. A step marked but not taken would be
        // skipped after a restart, and one taken but not marked would be taken twice.
        await writeInSlices(db, stepsOf(service, importId, false), ({ position, step }) => {
          takeStep(service, orgId, step);
          db.change("roster_step", { import_id: importId, position, is_done: true });
        });
        // Comes before the rows are dropped: a stop in between leaves rows to clear, not an import
        // to undo.
        setState(service, importId, "done");
      },
    );
    inBackground(service, "Clearing a roster import", () => dropSteps(service, importId));
    return {};
  },

  mail({ pageOrigin }, { status, param }) {
    const { new_classes, new_teachers, new_students } = JSON.parse(param) as ImportParam;
    const link = `${pageOrigin}/#/`;
    return status === "SUCCEED"
      ? {
          subject: "Your roster import is complete",
          text: `New classes: ${new_classes}. New teachers: ${new_teachers}. New students: ${new_students}.`,
          link,
        }
      : {
          subject: "Your roster import has failed",
          text: "Nothing has changed at your school. Please import your file again.",
          link,
        };
  },
});

async function keepSteps(service: Service, importId: string): Promise<void> {
  const { db } = service;
  const steps = arriving.get(importId);
  if (!steps) throw new Error("The service stopped before the roster was kept.");
  try {
    // Swaps each password for its hash in the step itself, before the steps are written as JSON,
    // so no plain password gets into the table.
    await Promise.all(
      steps.map(async (step) => {
        if (!("password" in step) || step.password === undefined) return;
        step.password_hash = await hashInBackground(step.password);
        delete step.password;
      }),
    );
    await writeInSlices(db, steps.entries(), ([position, step]) =>
      db.put("roster_step", { import_id: importId, position, step: JSON.stringify(step) }),
    );
    // Set once all steps are stored. A stop before this leaves "arriving", so a partly stored list
    // is never carried out.
    setState(service, importId, "ready");
  } finally {
    // Also after a failure, so that the passwords don't stay in memory.
    arriving.delete(importId);
  }
}

function* stepsOf({ db }: Service, importId: string, isDone: boolean) {
  // Pages by position, not by offset, because the caller changes `is_done` while reading and an
  // offset would then skip rows. Positions begin at 0, hence -1. With 450 steps the pages hold
  // 200, 200 and 50, and the short one ends the loop; with 400 a third, empty page does.
  for (let after = -1; ;) {
    const rows = db.all<{ position: number; step: string }>(
      `SELECT position, step FROM roster_step
       WHERE import_id = @importId AND position > @after AND is_done = @isDone ORDER BY position LIMIT @count`,
      { importId, after, isDone, count: STEPS_AT_ONCE },
    );
    for (const { position, step } of rows) yield { position, step: JSON.parse(step) as Step };
    if (rows.length < STEPS_AT_ONCE) return;
    after = rows.at(-1)!.position;
  }
}

/** What nobody goes on with is taken back, so that the school can import again. */
export function endForsakenImports(service: Service): void {
  for (const forsaken of runningImports(service)) {
    // These have a task that goes on with them or takes them back itself.
    if (isFollowed(service, forsaken)) continue;
    const { org_id: orgId, field, name } = forsaken;
    const takeBack = async () => {
      // Imports under another status field have no roster steps to undo; for them it is enough
      // that runImport ends them.
      if (field !== STATUS) return;
      // This finds earlier failed imports, too. Their steps are gone already, so taking them back
      // again changes nothing.
      const begun = "SELECT import_id FROM roster_import WHERE org_id = @orgId AND state != 'done'";
      for (const importId of service.db.column(begun, { orgId })) await takeAllBack(service, importId);
    };
    // The work fails at once, which sends runImport down the same path as an import that broke.
    inBackground(service, `An import of ${name}`, () =>
      runImport(service, { orgId, field, takeBack }, () => Promise.reject(new Error("Nobody follows it."))),
    );
  }
}

function importRow({ db }: Service, importId: string): { org_id: string; state: string } {
  return db.get("SELECT org_id, state FROM roster_import WHERE import_id = @importId", { importId })!;
}

function setState({ db }: Service, importId: string, state: "ready" | "failed" | "done"): void {
  db.change("roster_import", { import_id: importId, state });
}

/** Beginning with the last. What has been taken back counts as not done, so it can break off and go on. */
async function takeAllBack(service: Service, importId: string): Promise<void> {
  const { db } = service;
  // Marked first, so that a restart midway goes on undoing and doesn't take the steps again.
  setState(service, importId, "failed");
  // stepsOf reads forwards, so the whole list is gathered before it is turned round: steps 0, 1
  // and 2 are undone as 2, 1, 0, since later ones may build on earlier ones.
  await writeInSlices(db, [...stepsOf(service, importId, true)].reverse(), ({ position, step }) => {
    takeBack(service, step);
    db.change("roster_step", { import_id: importId, position, is_done: false });
  });
  // Last, because these rows are the record of what is still to be undone.
  await dropSteps(service, importId);
}

/** There is one for each student: all at once would keep everybody waiting. */
async function dropSteps({ db }: Service, importId: string): Promise<void> {
  const positions = db.column<number>("SELECT position FROM roster_step WHERE import_id = @importId", {
    importId,
  });
  await writeInSlices(db, positions, (position) =>
    db.remove("roster_step", { import_id: importId, position }),
  );
}

/** For Kivora's staff, who help when an import went wrong. */
export async function lastRosterFile(request: ApiRequest<PersonSession>): Promise<{ csv_file: string }> {
  const { service, db, parameters, session } = request;
  allow(isStaff(db, session.personId));
  // The newest row is the one whose file is kept; begin blanks the name in older ones.
  const row = db.get<{ csv_name: string }>(
    "SELECT csv_name FROM roster_import WHERE org_id = @orgId ORDER BY create_date DESC",
    { orgId: parameters.text("org_id") },
  );
  if (!row) throw gone("This school has not imported a roster.");
  return { csv_file: await readFile(pathOf(service, row.csv_name), "utf8") };
}

/** How each import of the school went, the newest first. */
export function rosterLog({ db, parameters, session }: ApiRequest<PersonSession>): { log_file: string } {
  allow(isStaff(db, session.personId));
  // The left join keeps imports whose steps have been dropped. They count 0 steps, and coalesce
  // turns their empty sum into 0, so a finished one reads "done, 0 of 0 steps".
  const rows = db.all<{ create_date: number; state: string; steps: number; done: number }>(
    `SELECT create_date, state, count(position) AS steps, coalesce(sum(is_done), 0) AS done
     FROM roster_import LEFT JOIN roster_step USING (import_id) WHERE org_id = @orgId
     GROUP BY import_id ORDER BY create_date DESC`,
    { orgId: parameters.text("org_id") },
  );
  // `create_date` is in seconds and Date takes milliseconds. An import under way may read "ready,
  // 120 of 450 steps" after its time.
  const lines = rows.map(
    ({ create_date, state, steps, done }) =>
      `${new Date(create_date * 1000).toISOString()} ${state}, ${done} of ${steps} steps`,
  );
  return { log_file: lines.join("\n") || "This school has not imported a roster." };
}
