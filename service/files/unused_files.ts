import { rm } from "node:fs/promises";
import { Readable } from "node:stream";
import { inBackground, repeat } from "../background";
import { DAY } from "../days";
import { lanes } from "../lanes";
import type { Service } from "../service";
import { fileUrl, grantFile, pathOf, storeFile, type FileOrigin } from "./stored_files";

/** Milliseconds. */
const TICK = 5000;
/** Files of one turn: whole schools may be deleted at once. */
const MOST_AT_ONCE = 1000;

/** Nothing that was deleted or replaced can be fetched for long by an address that somebody kept. */
export function startRemoval(service: Service): () => void {
  return repeat(TICK, "Removing unused files", () => removeUnusedFiles(service));
}

/** The database notes the files together with the change, so that a kill in between only delays their end. */
export function removeUnusedFiles(service: Service): void {
  const { db, now } = service;
  const due = db.all<{ name: string }>(
    "SELECT name FROM unused_file WHERE remove_date <= @now LIMIT @MOST_AT_ONCE",
    { now: now(), MOST_AT_ONCE },
  );
  if (!due.length) return;
  const names = db.transaction(() =>
    due.flatMap(({ name }) => {
      if (db.has("SELECT 1 FROM held_file WHERE name = @name", { name })) {
        db.remove("unused_file", { name });
        return [];
      }
      // From here on nothing can take the file any more.
      db.remove("stored_file", { name });
      return [name];
    }),
  );
  inBackground(service, "Removing unused files", async () => {
    for (const name of names) {
      await rm(pathOf(service, name), { force: true });
      db.remove("unused_file", { name });
    }
  });
}

/** Unless something holds it by then, the file goes. */
export function keepForADay({ db, now }: Service, name: string): void {
  db.put("unused_file", { name, remove_date: now() + DAY });
}

/** Keeps the bytes of something that is about to be shown. If it is refused after all, they go in a day. */
export async function keepBytes(origin: FileOrigin, extension: string, bytes: Uint8Array): Promise<string> {
  const { service } = origin;
  const name = grantFile(origin, extension);
  keepForADay(service, name);
  await storeFile(service, name, Readable.from([bytes]));
  return name;
}

const inTurn = lanes(2);

/**
 * A file made on demand, while it is read, to be fetched within a day. Answers its address. Those who ask for `what` is not
 * begun yet get the same one. It belongs to nobody: whoever takes home whole journals can still add photos.
 */
export function offerFile(
  { service, session }: FileOrigin,
  extension: string,
  bytes: Readable,
  what?: string,
): Promise<string> {
  const make = async () => {
    const name = grantFile({ service }, extension);
    keepForADay(service, name);
    await storeFile(service, name, bytes, { largest: Number.POSITIVE_INFINITY });
    return fileUrl(service, name);
  };
  return inTurn(session?.personId ?? session?.sessionId, make, what);
}
