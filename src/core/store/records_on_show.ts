/** Keeps only what somebody shows. */
export class RecordsOnShow<Kind extends object> {
  /**
   * Weak references, so this map alone keeps no record alive.
   */
  readonly #records = new Map<string, WeakRef<Kind>>();
  readonly #gone = new FinalizationRegistry<string>((id) => {
    // The callback runs some time after a record is collected; by then `add` may have put a living
    // one under the same id.
    if (!this.find(id)) this.#records.delete(id);
  });

  find(id: string): Kind | undefined {
    return this.#records.get(id)?.deref();
  }

  add(id: string, record: Kind): Kind {
    this.#records.set(id, new WeakRef(record));
    this.#gone.register(record, id);
    return record;
  }

  clear(): void {
    this.#records.clear();
  }
}
