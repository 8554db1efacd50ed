import { bytesToFiles, filesToBytes } from "./file_bytes";
import { forgetUnsentWords, hasUnsentWords } from "./unsent_words";

const DATABASE = "kivora-unfinished-posts";
const STORES = ["posts", "activities", "voices"] as const;

/**
 * What people have begun and not yet sent, in the browser's own database, shared by all tabs. Each piece has an id of its own,
 * names in itself what it is for, and holds all that it takes to go on once that has gone: files and whole drawings, too, for
 * which other storage is too small. It ends when it has arrived or when its author throws it away: an ended session, others who
 * use the device, and other tabs leave it.
 */
export class UnfinishedWork<Work> {
  /** The last word about each piece. */
  readonly #changes = new Map<string, symbol>();

  constructor(private readonly store: (typeof STORES)[number]) {}

  async get(personId: string, id: string): Promise<Work | undefined> {
    const [work] = await run(this.store, "readonly", (pieces) => [pieces.get([personId, id])]);
    return bytesToFiles(work) as Work | undefined;
  }

  /** All that is theirs. */
  async find(personId: string): Promise<{ id: string; work: Work }[]> {
    const [keys, works] = await run(this.store, "readonly", (pieces) => [
      pieces.getAllKeys(allOf(personId)),
      pieces.getAll(allOf(personId)),
    ]);
    return (keys as [string, string][]).map(([, id], index) => ({
      id,
      work: bytesToFiles((works as unknown[])[index]) as Work,
    }));
  }

  async save(work: Work, personId: string, id: string): Promise<void> {
    const isLatest = this.#noteChange(personId, id);
    const put = (piece: unknown) =>
      run(this.store, "readwrite", (pieces) => [pieces.put(piece, [personId, id])]);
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
    await run(this.store, "readwrite", (pieces) => [pieces.delete([personId, id])]);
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
  await Promise.all(
    STORES.map((store) => run(store, "readwrite", (pieces) => [pieces.delete(allOf(personId))])),
  );
}

export async function hasUnfinishedWork(personId: string): Promise<boolean> {
  if (hasUnsentWords(personId)) return true;
  const counts = await Promise.all(
    STORES.map((store) => run(store, "readonly", (pieces) => [pieces.count(allOf(personId))])),
  );
  return counts.flat().some((count) => count !== 0);
}

/** Whatever the id: lists come after all texts. */
const allOf = (personId: string) => IDBKeyRange.bound([personId], [personId, []]);

let opening: Promise<IDBDatabase> | undefined;

/** Whoever knows that work will soon be asked for calls it ahead: in a browser just started it takes a while. */
export function openUnfinishedWork(): Promise<IDBDatabase> {
  // After a failure the next call tries again.
  opening ??= open().catch((error: unknown) => {
    opening = undefined;
    throw error;
  });
  return opening;
}

/** All questions of one call meet the same state. */
async function run(
  store: string,
  mode: IDBTransactionMode,
  ask: (pieces: IDBObjectStore) => IDBRequest[],
): Promise<unknown[]> {
  const database = await openUnfinishedWork();
  return new Promise((resolve, reject) => {
    const transaction = database.transaction(store, mode);
    const requests = ask(transaction.objectStore(store));
    // The page may be about to end, and would otherwise be waited for.
    transaction.commit();
    // Only now is the record on the disk, which may have been full.
    transaction.addEventListener("complete", () => resolve(requests.map(({ result }) => result as unknown)));
    // Safari completes all the same.
    transaction.addEventListener("error", ({ target }) => reject((target as IDBRequest).error as Error));
    transaction.addEventListener("abort", () => reject(transaction.error as Error));
  });
}

function open(): Promise<IDBDatabase> {
  return new Promise((resolve, reject) => {
    const request = indexedDB.open(DATABASE, STORES.length);
    request.addEventListener("upgradeneeded", () => {
      const { result: database } = request;
      for (const store of STORES) {
        if (!database.objectStoreNames.contains(store)) database.createObjectStore(store);
      }
    });
    request.addEventListener("error", () => reject(request.error as Error));
    request.addEventListener("success", () => {
      const database = request.result;
      // The browser may take it away, or another tab want to change it.
      database.addEventListener("close", () => (opening = undefined));
      database.addEventListener("versionchange", () => {
        database.close();
        opening = undefined;
      });
      resolve(database);
    });
  });
}
