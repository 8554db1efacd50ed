/*
 * Uploads posts from six parallel loops to a service started on a temporary folder, kills it
 * mid-upload, then opens the same folder with a second server to see what survived. The ids
 * confirmed before the kill are compared with the listed items and their page counts, and each
 * file named in the database is looked up on disk. The kill must come before the second start, so
 * that only one server works on the folder.
 */
import { existsSync } from "node:fs";
import { mkdtemp, readdir, rm } from "node:fs/promises";
import { tmpdir } from "node:os";
import { join } from "node:path";
import { zipSync } from "fflate";
import { expect, test } from "vitest";
import { pathOf } from "../files/stored_files";
import { DEMO } from "../people/demo";
import { startServer } from "../server";
import { startProcess } from "../test_process";
import { packPost } from "./test_posts";

test("a service that is killed while posts come in has whole posts only, and every file of them", async () => {
  const dataFolder = await mkdtemp(join(tmpdir(), "kivora-kill-"));
  const { url, signIn, kill } = await startProcess(dataFolder);
  const token = await signIn("teacher@kivora.test");

  const answered: string[] = [];
  // Has no exit of its own: a loop ends when the killed service makes `fetch` or reading the reply
  // throw. An id is noted only after an OK reply, so `answered` never holds an unconfirmed post.
  const send = async () => {
    for (;;) {
      const { item_id, entries } = packPost(DEMO.room12, { a: {}, b: {}, c: {} });
      const posted = await fetch(`${url}/api/item/add_zip?type=new_item`, {
        method: "POST",
        headers: { authorization: `Bearer ${token}`, "content-type": "application/zip" },
        body: new Uint8Array(zipSync(entries, { level: 0 })),
      });
      expect(await posted.json()).toMatchObject({ status: "OK" });
      answered.push(`item.${item_id}`);
    }
  };
  // Turning the rejection into a value lets `Promise.all` below wait for all six loops instead of
  // failing at the first broken connection.
  const senders = Array.from({ length: 6 }, () => send().catch((error: unknown) => error));
  await expect.poll(() => answered.length, { interval: 1 }).toBeGreaterThan(20);
  await kill();
  await Promise.all(senders);

  const { service, stop } = await startServer({ port: 0, dataFolder });
  const { db } = service;
  const posts = db.all<{ item_id: string; pages: number }>(
    "SELECT item_id, (SELECT count(*) FROM item_page WHERE item_page.item_id = item.item_id) AS pages FROM item WHERE is_listed = 1",
  );
  const stored = new Map(posts.map(({ item_id, pages }) => [item_id, pages]));
  // A lost post gives `undefined`, which also differs from 3, so this finds missing posts as well
  // as incomplete ones.
  expect(answered.filter((id) => stored.get(id) !== 3)).toEqual([]);
  const isDemo = (itemId: string) => itemId.startsWith("item.00000000");
  // A post cut off before its reply may be stored or absent, but if it is listed it needs all
  // three pages.
  expect(posts.filter(({ item_id, pages }) => !isDemo(item_id) && pages !== 3)).toEqual([]);
  const files = db.all<{ name: string }>("SELECT name FROM item_file");
  expect(files.filter(({ name }) => !existsSync(pathOf(service, name)))).toEqual([]);
  // The folder itself must be gone after the restart: even an empty one would let `readdir`
  // succeed and fail the test.
  await expect(readdir(join(dataFolder, "files", "incoming"))).rejects.toThrow("ENOENT");
  await stop();
  await rm(dataFolder, { recursive: true });
});
