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
         name IN (SELECT name FROM item_file) OR name IN (SELECT photo FROM person)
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

/** Keeps the bytes of something that belongs to a post, which takes it with `holdFiles`. */
export async function keepBytes(
  service: Service,
  session: Session,
  extension: string,
  bytes: Uint8Array,
  classId?: string,
): Promise<string> {
  const name = grantFile(service, session, extension, classId);
  await storeFile(service, name, Readable.from([bytes]));
  return name;
}

/** A file made on demand, to be fetched within a day. Answers its address. */
export async function offerFile(
  service: Service,
  session: Session,
  extension: string,
  bytes: Readable,
): Promise<string> {
  const name = grantFile(service, session, extension);
  await storeFile(service, name, bytes, Number.POSITIVE_INFINITY);
  holdFile(service.db, name);
  service.db.put("unused_file", { name, remove_date: service.now() + DAY });
  removeUnusedFiles(service);
  return fileUrl(service, name);
}
