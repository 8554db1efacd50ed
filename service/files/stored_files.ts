import { randomBytes } from "node:crypto";
import { createWriteStream, renameSync, rmSync } from "node:fs";
import { mkdir, rm } from "node:fs/promises";
import { dirname, join } from "node:path";
import { Readable, Transform } from "node:stream";
import { pipeline } from "node:stream/promises";
import type { Database } from "../database/database";
import { ServiceError } from "../http/errors";
import { HEARD_OUT } from "../http/read_body";
import type { Session } from "../rights";
import type { Service } from "../service";

const LARGEST_FILE = 200_000_000;
/** A random id and an extension: one of the known ones, unless Kivora's staff have uploaded the file. */
const NAME = /^[0-9a-f]{32}\.[a-z0-9]{1,10}$/;

/** From whom a new file comes, such as a request, and for which class. Files that Kivora makes by itself have no owner. */
export interface FileOrigin {
  service: Service;
  session?: Session | null;
  classId?: string;
}

/** Gives a new file its name and owner. The name can't be guessed: who knows it may read the file. */
export function grantFile({ service, session, classId }: FileOrigin, extension: string): string {
  const { db, now } = service;
  const name = `${randomBytes(16).toString("hex")}.${extension}`;
  // Person or class may have been deleted while the file came in.
  db.run(
    `INSERT INTO stored_file (name, person_id, class_id, grant_date) VALUES (@name,
       (SELECT person_id FROM person WHERE person_id = @personId),
       (SELECT class_id FROM class WHERE class_id = @classId), @now)`,
    {
      name,
      personId: session?.personId,
      classId: classId ?? (session?.kind === "class" ? session.classId : undefined),
      now: now(),
    },
  );
  return name;
}

/**
 * Puts the bytes in place when all have come: a broken upload leaves no trace. Much may have happened until then, so
 * `refuse` looks in that very moment whether they may still go there.
 */
export async function storeFile(
  service: Service,
  name: string,
  bytes: Readable,
  { largest = LARGEST_FILE, refuse = () => {} } = {},
): Promise<void> {
  await withIncoming(service, bytes, largest, async (incoming, size) => {
    const path = pathOf(service, name);
    await mkdir(dirname(path), { recursive: true });
    service.db.transaction(() => {
      refuse();
      service.db.change("stored_file", { name, size });
      renameSync(incoming, path);
    });
  });
}

/** Writes the bytes to a place of their own, does something with all of them, and clears away what is still there. */
export async function withIncoming<Result>(
  service: Service,
  bytes: Readable,
  largest: number,
  work: (path: string, size: number) => Promise<Result>,
): Promise<Result> {
  const incoming = join(incomingFolder(service), randomBytes(16).toString("hex"));
  let size = 0;
  const refusal = () => (size > largest ? new ServiceError(413, "This file is too large.") : null);
  const count = new Transform({
    transform(chunk: Buffer, _encoding, done) {
      size += chunk.length;
      if (size > largest) done(size > largest + HEARD_OUT ? refusal() : null);
      else done(null, chunk);
    },
    flush: (done) => done(refusal()),
  });
  try {
    await mkdir(dirname(incoming), { recursive: true });
    await pipeline(bytes, count, createWriteStream(incoming));
    return await work(incoming, size);
  } finally {
    await rm(incoming, { force: true });
  }
}

/** Clears what a kill in the middle of uploads left behind, before new ones come. */
export function removeBrokenUploads(service: Service): void {
  rmSync(incomingFolder(service), { recursive: true, force: true });
}

function incomingFolder({ filesFolder }: Service): string {
  return join(filesFolder, "incoming");
}

export function isFileName(name: string): boolean {
  return NAME.test(name);
}

/** Only for names that `isFileName` knows. */
export function pathOf({ filesFolder }: Service, name: string): string {
  return join(filesFolder, name.slice(0, 2), name);
}

export function fileUrl({ filesOrigin }: Service, name: string): string {
  return `${filesOrigin}/files/${name}`;
}

/** The name in an address of our own, or a name as it is. Any other text gives nothing. */
export function fileNameIn(text: string): string | undefined {
  const name = /^https?:\/\/[^/]+\/files\/([^/?#]+)/.exec(text)?.[1] ?? text;
  return isFileName(name) ? name : undefined;
}

/** Whether somebody may put a file into something of their own, or of the class. */
export function mayUseFile(db: Database, session: Session, name: string, classId?: string): boolean {
  return db.has(
    `SELECT 1 FROM stored_file WHERE name = @name AND size IS NOT NULL
     AND (person_id = @personId OR class_id = @classId)`,
    {
      name,
      personId: session.personId,
      classId: classId ?? (session.kind === "class" ? session.classId : undefined),
    },
  );
}

/** Whether others are shown it already: whoever knows its name can read it anyway. */
export function isHeld(db: Database, name: string): boolean {
  return db.has("SELECT 1 FROM stored_file WHERE name = @name AND is_held", { name });
}

/** From now on nobody replaces the bytes. */
export function holdFile(db: Database, name: string): void {
  db.change("stored_file", { name, is_held: true });
}
