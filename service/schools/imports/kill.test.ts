/*
 * Starts the service as a process of its own, kills it during a roster import, and starts it again
 * on the same data folder to see what is left. The first kill comes while the passwords are still
 * being hashed, and nothing may remain; the second comes once pupils are in the database, and all
 * of them must arrive. Both rounds share the folder, so the first failed import must also leave
 * the school free to import again.
 */
import { mkdtemp, rm } from "node:fs/promises";
import { tmpdir } from "node:os";
import { join } from "node:path";
import { expect, test } from "vitest";
import { DEMO } from "../../people/demo";
import { startServer } from "../../server";
import { startProcess } from "../../test_process";

const HEADER =
  "Teacher Email,Teacher First Name,Teacher Last Name,Class Name,Student Name,Student ID,Student Email,Student Password";

/**
 * Pupil 120 is in Hall 2 (120 / 50, rounded down) with teacher t2 and ID 9120. Hall 0 and Hall 9
 * share teacher t0. `account` fills the last two columns, so its text has to hold one comma.
 */
const roster = (count: number, account: (id: number) => string) =>
  [
    HEADER,
    ...Array.from({ length: count }, (_, id) => {
      const room = Math.floor(id / 50);
      return `t${room % 9}@willowbrook.test,Ana,Lee,Hall ${room},Pupil ${id},${9000 + id},${account(id)}`;
    }),
  ].join("\n");

async function importAndKill(dataFolder: string, file: string, isUnderWay: () => Promise<boolean>) {
  const { url, signIn, kill } = await startProcess(dataFolder);
  const headers = { authorization: `Bearer ${await signIn("schooladmin@kivora.test")}` };
  const body = new FormData();
  body.set("file", new Blob([file]), "roster.csv");
  const reply = await fetch(`${url}/api/org/upload_org?org_id=${DEMO.school}`, {
    method: "POST",
    body,
    headers,
  });
  expect(await reply.json()).toMatchObject({ response: { org: { import_status_code: "importing_roster" } } });
  await expect.poll(isUnderWay, { interval: 1 }).toBe(true);
  await kill();
}

test("a roster import that is killed is finished, or has never been", async () => {
  const dataFolder = await mkdtemp(join(tmpdir(), "kivora-roster-"));
  const restart = async () => {
    const { service, stop } = await startServer({ port: 0, dataFolder });
    const count = () => service.db.count("SELECT count(*) FROM person WHERE display_name LIKE 'Pupil %'");
    // Counted before the running work is awaited, so it shows what the kill left behind, not what
    // the restart made of it.
    const atStart = count();
    await Promise.all(service.running);
    const { code } = service.db.get<{ code: string }>(
      "SELECT json_extract(settings, '$.import_status_code') AS code FROM org WHERE org_id = @school",
      DEMO,
    )!;
    const members = service.db.count(
      "SELECT count(*) FROM class_member JOIN class USING (class_id) WHERE class_name LIKE 'Hall %' AND role = 'student'",
    );
    await stop();
    return { atStart, code, members };
  };

  // Passwords are nowhere but in memory until they are hashed.
  const withPasswords = roster(300, (id) => `p${id}@willowbrook.test,Blue-Kite-77`);
  await importAndKill(dataFolder, withPasswords, () => Promise.resolve(true));
  expect(await restart()).toMatchObject({ code: "error", atStart: 0, members: 0 });

  const SQLite = (await import("better-sqlite3")).default;
  // A second connection, which sees what the other process has committed while that one is still
  // writing.
  const database = new SQLite(join(dataFolder, "kivora.sqlite"), { readonly: true });
  // It may have ended before the kill on a busy machine: then all below holds, too.
  const hasWritten = database.prepare("SELECT 1 FROM person WHERE display_name LIKE 'Pupil %'");
  await importAndKill(
    dataFolder,
    roster(8000, () => ","),
    async () => hasWritten.get() !== undefined,
  );
  database.close();
  const { atStart, ...end } = await restart();
  // The kill may fall after any number of pupils, so just the upper bound is certain here.
  expect(atStart).toBeLessThanOrEqual(8000);
  expect(end).toMatchObject({ code: "activated", members: 8000 });
  await rm(dataFolder, { recursive: true });
});
