/*
 * Kills a server in the middle of a large import of students, starts another on the same data
 * folder, and checks that nobody is missing or there twice. The first server is a process of its
 * own, reached over HTTP, so that it can be killed. The second runs inside the test, which can
 * then wait for its tasks and query its database directly.
 */
import { mkdtemp, rm } from "node:fs/promises";
import { tmpdir } from "node:os";
import { join } from "node:path";
import { expect, test } from "vitest";
import { DEMO } from "../../people/demo";
import { startServer } from "../../server";
import { startProcess } from "../../test_process";

/**
 * The more rows there are, the likelier it is that the kill comes before the last one is written.
 */
const PUPILS = 8000;
const SCHOOL = `org_id=${DEMO.school}&model_type=student`;

test("an import that is killed in the middle ends with the next start, and adds nobody twice", async () => {
  const dataFolder = await mkdtemp(join(tmpdir(), "kivora-kill-"));
  const { url, signIn, kill } = await startProcess(dataFolder);
  const headers = { authorization: `Bearer ${await signIn("schooladmin@kivora.test")}` };
  const ask = async (path: string, init: RequestInit = {}) =>
    (await (await fetch(`${url}/api/${path}`, { ...init, headers })).json()).response;

  // The student IDs run from 9000 to 16999, so no two rows share one.
  const rows = Array.from({ length: PUPILS }, (_, index) => `Pupil,Number ${index},${9000 + index}`);
  const body = new FormData();
  body.set("file", new Blob([["First Name,Last Name,Student ID", ...rows].join("\n")]), "students.csv");
  const { result } = await ask(`org/upload_bulk_updater_csv?${SCHOOL}`, { method: "POST", body });
  const preview = () => ask(`task_info/poll?task_info_id=${result.task_info_id}`);
  // An upload without a finished preview can't be imported, so the test waits for it first.
  await expect.poll(async () => (await preview()).status).toBe("SUCCEED");
  await ask(`org/import_bulk_updater_csv?${SCHOOL}&csv_s3_id=${result.csv_s3_id}`, { method: "POST" });
  const added = async () => (await ask(`org/student_list_v2?${SCHOOL}&search_term=Pupil`)).student_count;
  // Asks again after a millisecond: with longer pauses the import could get further, or end,
  // before the kill.
  await expect.poll(added, { interval: 1 }).toBeGreaterThan(0);
  await kill();

  const { service, stop } = await startServer({ port: 0, dataFolder });
  const count = () => service.db.count("SELECT count(*) FROM person WHERE first_name = 'Pupil'");
  // On a busy machine the import may have ended before the kill: then nothing is left to do, and all below holds, too.
  await Promise.all(service.running);
  // Fewer would mean that rows were lost, more that the second run had added some again.
  expect(count()).toBe(PUPILS);
  const { settings } = service.db.get<{ settings: string }>(
    "SELECT settings FROM org WHERE org_id = @school",
    DEMO,
  )!;
  expect(JSON.parse(settings)).toMatchObject({ import_status_code: "activated" });
  // The mail counts those, too, that were added before.
  const task = service.db.get<{ result: string }>(
    "SELECT result FROM task WHERE kind = 'bulk_update_import'",
  )!;
  expect(JSON.parse(task.result).counts.created).toBe(PUPILS);
  await stop();
  await rm(dataFolder, { recursive: true });
});
