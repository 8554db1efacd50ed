import { rm } from "node:fs/promises";
import { Readable } from "node:stream";
import { fileUrl, grantFile, holdFile, pathOf, storeFile } from "../files/stored_files";
import type { Session } from "../rights";
import type { Service } from "../service";

const DAY = 24 * 3600;

/**
 * Removes the files of deleted and changed posts: deleted work can't be fetched by an address that somebody kept.
 * The database notes them together with the change, so that a kill in between only delays it until the next start.
 */
export function removeUnusedFiles(service: Service): void {
  const { db, now } = service;
  const names = db.transaction(() => {
    const due = "remove_date <= @now";
    db.run(
      `DELETE FROM unused_file WHERE ${due} AND (
         EXISTS (SELECT 1 FROM item_file WHERE item_file.name = unused_file.name)
         OR EXISTS (SELECT 1 FROM activity_file WHERE activity_file.name = unused_file.name) OR name IN (SELECT photo FROM person)
         OR name IN (SELECT json_extract(settings, '$.icon') FROM class))`,
      { now: now() },
    );
    const unused = db.all<{ name: string }>(`SELECT name FROM unused_file WHERE ${due}`, { now: now() });
    // From here on no post can take the file any more.
    for (const { name } of unused) db.run("DELETE FROM stored_file WHERE name = @name", { name });
    return unused.map(({ name }) => name);
  });
  if (!names.length) return;
  const run = Promise.all(
    names.map(async (name) => {
      await rm(pathOf(service, name), { force: true });
      db.run("DELETE FROM unused_file WHERE name = @name", { name });
    }),
  )
    .then(() => {})
    .catch((error: unknown) => console.error("Unused files are still there:", error))
    .finally(() => service.running.delete(run));
  service.running.add(run);
}

/**
 * From now on these are the files of the page, comment or post `heldBy`. What it showed before stays for a day, as
 * somebody else may be changing the same post and still have it.
 */
export function takeFiles(
  { db, now }: Service,
  item_id: string,
  held_by: string,
  files: (string | null | undefined)[],
): void {
  const names = files.filter((file) => typeof file === "string");
  const present = db.all<{ name: string }>(
    "SELECT name FROM item_file WHERE item_id = @item_id AND held_by = @held_by",
    { item_id, held_by },
  );
  for (const { name } of present.filter((file) => !names.includes(file.name))) {
    db.run("DELETE FROM item_file WHERE item_id = @item_id AND held_by = @held_by AND name = @name", {
      item_id,
      held_by,
      name,
    });
    db.put("unused_file", { name, remove_date: now() + DAY });
  }
  for (const name of names) {
    db.put("item_file", { item_id, held_by, name });
    holdFile(db, name);
  }
}

/** Keeps the bytes of something that is about to join a post. If the post is refused after all, they go in a day. */
export async function keepBytes(
  service: Service,
  session: Session | null,
  extension: string,
  bytes: Uint8Array,
  classId?: string,
): Promise<string> {
  const name = grantFile(service, session, extension, classId);
  service.db.put("unused_file", { name, remove_date: service.now() + DAY });
  await storeFile(service, name, Readable.from([bytes]));
  return name;
}

/** A file made on demand, to be fetched within a day. Answers its address. */
export async function offerFile(
  service: Service,
  session: Session | null,
  extension: string,
  bytes: Readable,
): Promise<string> {
  const name = grantFile(service, session, extension);
  service.db.put("unused_file", { name, remove_date: service.now() + DAY });
  await storeFile(service, name, bytes, Number.POSITIVE_INFINITY);
  removeUnusedFiles(service);
  return fileUrl(service, name);
}
