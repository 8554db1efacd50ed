import type { AutosaveDraft, AutosaveRecord } from "./autosave_record";

const DATABASE = "kivora-unfinished-posts";
const POSTS = "posts";

/**
 * Unfinished posts in the browser's own database: one for each person and class, shared by all tabs. It holds files and
 * whole drawings, for which other storage is too small.
 */
export const autosaveStore = {
  get: (personId: string, classId: string) =>
    run<AutosaveRecord | undefined>("readonly", (posts) => posts.get([personId, classId])),

  async save(record: AutosaveDraft): Promise<void> {
    const stamped = { ...record, id: crypto.randomUUID(), timestamp: Date.now() };
    await run("readwrite", (posts) => posts.put(stamped, [record.personId, record.classId]));
  },

  remove: (personId: string, classId: string) =>
    run("readwrite", (posts) => posts.delete([personId, classId])),

  /** Of all people who have worked here but one. */
  async clear(sparedPersonId?: string): Promise<void> {
    const keys = await run<[personId: string, classId: string][]>("readonly", (posts) => posts.getAllKeys());
    const others = keys.filter(([personId]) => personId !== sparedPersonId);
    await Promise.all(others.map((key) => autosaveStore.remove(...key)));
  },
};

let opening: Promise<IDBDatabase> | undefined;

async function run<Result>(
  mode: IDBTransactionMode,
  ask: (posts: IDBObjectStore) => IDBRequest,
): Promise<Result> {
  // After a failure the next call tries again.
  opening ??= open().catch((error: unknown) => {
    opening = undefined;
    throw error;
  });
  const database = await opening;
  return new Promise((resolve, reject) => {
    const transaction = database.transaction(POSTS, mode);
    const request = ask(transaction.objectStore(POSTS));
    // Only now is the record on the disk, which may have been full.
    transaction.addEventListener("complete", () => resolve(request.result as Result));
    transaction.addEventListener("abort", () => reject(transaction.error as Error));
  });
}

function open(): Promise<IDBDatabase> {
  return new Promise((resolve, reject) => {
    const request = indexedDB.open(DATABASE, 1);
    request.addEventListener("upgradeneeded", () => request.result.createObjectStore(POSTS));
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
