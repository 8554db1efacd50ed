import { open, type FileHandle } from "node:fs/promises";
import { promisify } from "node:util";
import { inflateRaw } from "node:zlib";
import { withIncoming } from "../../files/stored_files";
import type { ApiRequest } from "../../http/api";
import { refused, ServiceError } from "../../http/errors";
import { streamBody } from "../../http/read_body";
import { lanes } from "../../lanes";
import type { Session } from "../../rights";

const LARGEST_UPLOAD = 200_000_000;
const LARGEST_UNPACKED = 250_000_000;
/** A picture, a recording or a PDF. */
const LARGEST_ENTRY = 50_000_000;
const MOST_ENTRIES = 500;

interface Entry {
  header: number;
  length: number;
  isDeflated: boolean;
}

const unpack = promisify<Buffer, { maxOutputLength: number }, Buffer>(inflateRaw);

/** Unpacked posts fill the memory. */
const inTurn = lanes(2);

/** Takes in the zip of a request for as long as the work with it lasts. It lies on the disk, as it may be large. */
export function withUpload<Result>(
  { service, session, context }: ApiRequest<Session>,
  work: (entries: Entries) => Promise<Result>,
): Promise<Result> {
  return withIncoming(service, streamBody(context.req.raw), LARGEST_UPLOAD, (path, size) =>
    inTurn(session.sessionId, async () => {
      const file = await open(path);
      try {
        return await work(new Entries(file, await listEntries(file, size)));
      } finally {
        await file.close();
      }
    }),
  );
}

/**
 * The files of a zip by name. Names only look them up: nothing on the disk is ever called by them. Each is unpacked when it
 * is asked for, on another thread, and not beyond the limits, whatever sizes the zip states.
 */
export class Entries {
  #left = LARGEST_UNPACKED;

  constructor(
    private readonly file: FileHandle,
    private readonly entries: Map<string, Entry>,
  ) {}

  async read(name: unknown, largest = LARGEST_ENTRY): Promise<Buffer | undefined> {
    const entry = this.entries.get(String(name));
    if (!entry) return undefined;
    const { header, length, isDeflated } = entry;
    const most = Math.min(largest, this.#left);
    if (length > most) throw tooLarge();
    const { buffer: start } = await this.file.read(Buffer.alloc(30), 0, 30, header);
    const position = header + 30 + start.readUInt16LE(26) + start.readUInt16LE(28);
    const { buffer: packed, bytesRead } = await this.file.read(Buffer.alloc(length), 0, length, position);
    if (bytesRead < length) throw unreadable();
    const bytes = isDeflated ? await unpack(packed, { maxOutputLength: most }).catch(refuse) : packed;
    this.#left -= bytes.length;
    return bytes;
  }
}

function refuse(error: NodeJS.ErrnoException): never {
  throw error.code === "ERR_BUFFER_TOO_LARGE" ? tooLarge() : unreadable();
}

const END = Buffer.from("PK\x05\x06");
/** With the longest comment. */
const LONGEST_END = 22 + 0xffff;
const ENTRY = 0x02014b50;

/** Reads the list at the end of the zip. */
async function listEntries(file: FileHandle, size: number): Promise<Map<string, Entry>> {
  const entries = new Map<string, Entry>();
  const tail = Buffer.alloc(Math.min(size, LONGEST_END));
  await file.read(tail, 0, tail.length, size - tail.length);
  const end = tail.lastIndexOf(END);
  try {
    const count = tail.readUInt16LE(end + 10);
    if (count > MOST_ENTRIES) throw tooLarge();
    const list = Buffer.alloc(Math.min(tail.readUInt32LE(end + 12), size));
    await file.read(list, 0, list.length, tail.readUInt32LE(end + 16));
    for (let place = 0; entries.size < count;) {
      const [method, nameLength] = [list.readUInt16LE(place + 10), list.readUInt16LE(place + 28)];
      if (list.readUInt32LE(place) !== ENTRY || (method !== 0 && method !== 8)) throw unreadable();
      entries.set(list.toString("utf8", place + 46, place + 46 + nameLength), {
        header: list.readUInt32LE(place + 42),
        length: list.readUInt32LE(place + 20),
        isDeflated: method === 8,
      });
      place += 46 + nameLength + list.readUInt16LE(place + 30) + list.readUInt16LE(place + 32);
    }
  } catch (error) {
    // Its numbers lead beyond its end.
    throw error instanceof RangeError ? unreadable() : error;
  }
  return entries;
}

export function tooLarge(): ServiceError {
  return new ServiceError(413, "This post is too large.", "Please use smaller files or fewer pages.");
}

export function unreadable(): ServiceError {
  return refused("This post could not be read.", "Please try to send it again.");
}

export function isPdf(bytes: Uint8Array): boolean {
  return Buffer.from(bytes.subarray(0, 1024)).includes("%PDF-");
}
