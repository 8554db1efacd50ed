import { forgetUnsentWords, hasUnsentWords } from "./unsent_words";

const DATABASE = "kivora-unfinished-posts";
const STORES = ["posts", "activities", "voices"] as const;

/**
 * What people have begun and not yet sent, in the browser's own database: one piece for each person and place, shared by
 * all tabs. It holds files and whole drawings, for which other storage is too small. It ends when it has arrived or when its
 * author throws it away: an ended session, others who use the device, and other tabs leave it.
 */
export class UnfinishedWork<Work> {
  constructor(private readonly store: (typeof STORES)[number]) {}

  get(personId: string, place: string): Promise<Work | undefined> {
    return run(this.store, "readonly", (pieces) => pieces.get([personId, place]));
  }

  /** All pieces in a place that stands for several: their own places begin with its name and a blank. */
  getAll(personId: string, place: string): Promise<Work[]> {
    const range = IDBKeyRange.bound([personId, `${place} `], [personId, `${place} \uffff`]);
    return run(this.store, "readonly", (pieces) => pieces.getAll(range));
  }

  async save(work: Work, personId: string, place: string): Promise<void> {
    await run(this.store, "readwrite", (pieces) => pieces.put(work, [personId, place]));
  }

  async remove(personId: string, place: string): Promise<void> {
    await run(this.store, "readwrite", (pieces) => pieces.delete([personId, place]));
  }
}

/** Who leaves this device takes along what is theirs. Nothing else ends the work of somebody. */
export async function forgetUnfinishedWork(personId: string): Promise<void> {
  forgetUnsentWords(personId);
  await Promise.all(
    STORES.map((store) => run(store, "readwrite", (pieces) => pieces.delete(allOf(personId)))),
  );
}

export async function hasUnfinishedWork(personId: string): Promise<boolean> {
  if (hasUnsentWords(personId)) return true;
  const counts = await Promise.all(
    STORES.map((store) => run<number>(store, "readonly", (pieces) => pieces.count(allOf(personId)))),
  );
  return counts.some((count) => count > 0);
}

/** Whatever the place: lists come after all texts. */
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

async function run<Result>(
  store: string,
  mode: IDBTransactionMode,
  ask: (pieces: IDBObjectStore) => IDBRequest,
): Promise<Result> {
  const database = await openUnfinishedWork();
  return new Promise((resolve, reject) => {
    const transaction = database.transaction(store, mode);
    const request = ask(transaction.objectStore(store));
    // The page may be about to end, and would otherwise be waited for.
    transaction.commit();
    // Only now is the record on the disk, which may have been full.
    transaction.addEventListener("complete", () => resolve(request.result as Result));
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
