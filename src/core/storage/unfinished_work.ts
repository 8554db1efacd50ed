import { hasArrived } from "../api/request";
import { allOf, Database } from "./database";
import { bytesToFiles, filesToBytes, takeOut } from "./file_bytes";
import { keptFiles } from "./kept_files";
import { forgetUnsentWords, hasUnsentWords } from "./unsent_words";

const STORES = ["posts", "activities", "voices"] as const;
const database = new Database("kivora-unfinished-posts", STORES);

/**
 * What people have begun and not yet sent, in the browser's own database, shared by all tabs. Each piece has an id of its own,
 * names in itself what it is for, and holds all that it takes to go on once that has gone: files and whole drawings, too, for
 * which other storage is too small. It ends when it has arrived or when its author throws it away: an ended session, others who
 * use the device, and other tabs leave it.
 */
export class UnfinishedWork<Work extends object> {
  /** The last word about each piece. */
  readonly #changes = new Map<string, symbol>();

  constructor(private readonly store: (typeof STORES)[number]) {}

  async get(personId: string, id: string): Promise<Work | undefined> {
    const [work] = await database.run(this.store, "readonly", (pieces) => [pieces.get([personId, id])]);
    return (await this.#isOpen(work, personId, id)) ? ((await takeOut(work)) as Work) : undefined;
  }

  /** Also one that is damaged. */
  async has(personId: string, id: string): Promise<boolean> {
    const [count] = await database.run(this.store, "readonly", (pieces) => [pieces.count([personId, id])]);
    return count !== 0;
  }

  /**
   * All that is theirs. A page may have ended while it sent a piece. Files that are `onlyShown` stay in the storage, as there
   * may be many: whoever goes on with a piece gets it anew.
   */
  async find(
    personId: string,
    { onlyShown = false } = {},
  ): Promise<{ id: string; work: Work; wasSent: boolean }[]> {
    const found: { id: string; work: Work; wasSent: boolean }[] = [];
    for (const [key, work] of await database.readAll(this.store, allOf(personId))) {
      const [, id] = key as [string, string];
      if (!(await this.#isOpen(work, personId, id))) continue;
      const shown = onlyShown ? bytesToFiles(work) : await takeOut(work);
      found.push({ id, work: shown as Work, wasSent: "sentAs" in (work as object) });
    }
    return found;
  }

  /** The key under which a piece is about to be sent. Should the page end before the answer, it is looked up there. */
  async nameSending(personId: string, id: string): Promise<string> {
    const sentAs = crypto.randomUUID();
    const place = [personId, id];
    try {
      const [work] = await database.run(this.store, "readonly", (pieces) => [pieces.get(place)]);
      if (work) {
        // As bytes: Safari's private tabs would refuse the files.
        const sent = { ...((await filesToBytes(work)) ?? work), sentAs };
        await database.run(this.store, "readwrite", (pieces) => [pieces.put(sent, place)]);
      }
    } catch {
      // What the browser refuses to keep can be sent all the same.
    }
    return sentAs;
  }

  /** Nobody is offered what has arrived while its page ended. */
  async #isOpen(work: unknown, personId: string, id: string): Promise<boolean> {
    const { sentAs } = (work ?? {}) as { sentAs?: string };
    if (!sentAs || !(await hasArrived(sentAs))) return work !== undefined;
    await this.remove(personId, id);
    return false;
  }

  async save(work: Work, personId: string, id: string): Promise<void> {
    const isLatest = this.#noteChange(personId, id);
    const put = (piece: unknown) =>
      database.run(this.store, "readwrite", (pieces) => [pieces.put(piece, [personId, id])]);
    try {
      await put(work);
    } catch (error) {
      // Safari's private tabs refuse whatever holds a file. Others get it as it is: where a page ends, none can be read.
      const withBytes = await filesToBytes(work);
      if (!withBytes) throw error;
      if (isLatest()) await put(withBytes);
    }
  }

  async remove(personId: string, id: string): Promise<void> {
    this.#noteChange(personId, id);
    await database.run(this.store, "readwrite", (pieces) => [pieces.delete([personId, id])]);
  }

  #noteChange(personId: string, id: string): () => boolean {
    const key = `${personId} ${id}`;
    const change = Symbol(key);
    this.#changes.set(key, change);
    return () => this.#changes.get(key) === change;
  }
}

/** Who leaves this device takes along what is theirs. Nothing else ends the work of somebody. */
export async function forgetUnfinishedWork(personId: string): Promise<void> {
  forgetUnsentWords(personId);
  await Promise.all([
    ...STORES.map((store) => database.run(store, "readwrite", (pieces) => [pieces.delete(allOf(personId))])),
    keptFiles.forget(personId),
  ]);
}

export async function hasUnfinishedWork(personId: string): Promise<boolean> {
  if (hasUnsentWords(personId)) return true;
  const counts = await Promise.all(
    STORES.map((store) => database.run(store, "readonly", (pieces) => [pieces.count(allOf(personId))])),
  );
  return counts.flat().some((count) => count !== 0);
}

/** Whoever knows that work will soon be asked for calls it ahead: in a browser just started it takes a while. */
export const openUnfinishedWork = (): Promise<unknown> => database.open();
