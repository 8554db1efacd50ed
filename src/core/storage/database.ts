/** A browser whose disk is full or broken may never answer, and a child would wait for their empty page. */
const PATIENCE_MS = 8000;

/** Tables of the browser's own database, shared by all tabs. A new one joins the end of the list. */
export class Database {
  #opening: Promise<IDBDatabase> | undefined;

  constructor(
    private readonly name: string,
    private readonly stores: readonly string[],
  ) {}

  open(): Promise<IDBDatabase> {
    this.#opening ??= this.#open();
    return this.#opening;
  }

  /** All questions of one call meet the same state. */
  async run(
    store: string,
    mode: IDBTransactionMode,
    ask: (store: IDBObjectStore) => IDBRequest[],
  ): Promise<unknown[]> {
    const transaction = (await this.open()).transaction(store, mode);
    const requests = ask(transaction.objectStore(store));
    // The page may be about to end, and would otherwise be waited for. Only for what is written: Chromium commits before it
    // has read a large record, and would have no answer.
    if (mode === "readwrite") transaction.commit();
    await new Promise<void>((resolve, reject) => {
      // Only then is the record on the disk, which may have been full.
      transaction.addEventListener("complete", () => resolve());
      // Safari completes all the same.
      transaction.addEventListener("error", ({ target }) => reject((target as IDBRequest).error as Error));
      transaction.addEventListener("abort", () => reject(transaction.error as Error));
    });
    // Here, and in no listener, a browser that has no answer after all is a refusal: nobody waits for ever.
    return requests.map(({ result }) => result as unknown);
  }

  /** For what a page opens with: where the browser never answers, it does so without. */
  async read(store: string, ask: (store: IDBObjectStore) => IDBRequest[], patienceMs = PATIENCE_MS) {
    await this.open();
    const silence = new Promise<never>((_, reject) => {
      setTimeout(() => reject(new Error(`${this.name} doesn't answer.`)), patienceMs);
    });
    return Promise.race([this.run(store, "readonly", ask), silence]);
  }

  /**
   * All in a range, with their keys. Each is read by itself: after a power cut a browser may lack the file of one, and refuses
   * whatever is asked for together with it.
   */
  async readAll(store: string, range: IDBKeyRange, patienceMs?: number): Promise<[IDBValidKey, unknown][]> {
    const [keys] = await this.read(store, (records) => [records.getAllKeys(range)], patienceMs);
    const reading = (keys as IDBValidKey[]).map(async (key): Promise<[IDBValidKey, unknown]> => {
      const [record] = await this.read(store, (records) => [records.get(key)], patienceMs).catch(lost);
      return [key, record];
    });
    return (await Promise.all(reading)).filter(([, record]) => record !== undefined);
  }

  #open(): Promise<IDBDatabase> {
    return new Promise((resolve, reject) => {
      // From then on nobody waits, until it answers after all.
      setTimeout(() => reject(new Error(`${this.name} doesn't open.`)), PATIENCE_MS);
      const forget = () => (this.#opening = undefined);
      const request = indexedDB.open(this.name, this.stores.length);
      request.addEventListener("upgradeneeded", () => {
        const { result: database } = request;
        for (const store of this.stores) {
          if (!database.objectStoreNames.contains(store)) database.createObjectStore(store);
        }
      });
      request.addEventListener("error", () => {
        // The next call tries again.
        forget();
        reject(request.error as Error);
      });
      request.addEventListener("success", () => {
        const database = request.result;
        this.#opening = Promise.resolve(database);
        // The browser may take it away, or another tab want to change it.
        database.addEventListener("close", forget);
        database.addEventListener("versionchange", () => {
          database.close();
          forget();
        });
        resolve(database);
      });
    });
  }
}

/** What Chromium and Firefox say of a record whose file is missing. Any other failure concerns them all. */
const LOST = ["NotReadableError", "UnknownError"];

function lost(error: Error): [] {
  if (!LOST.includes(error.name)) throw error;
  return [];
}

/** Whatever comes after these names in a key: lists come after all texts. */
export const allOf = (...names: string[]) => IDBKeyRange.bound(names, [...names, []]);
