import { observable, runInAction } from "mobx";
import { ClientNetworkError } from "../../core/api/api_error";
import { renew } from "../../core/store/renew";
import { clearWithUser } from "../../core/store/user_data";
import { whileConsoleRuns } from "../lifetime";

interface Options<Item> {
  onLoaded?: (item: Item) => void;
  /** Tells of a failure where nobody waits for the record. */
  onFailure?: (error: unknown, tryAgain: () => void) => void;
}

interface Entry<Item> {
  readonly item: Item;
  /** What the last reply told, as it was then. Screens note more on the record, and change it after edits. */
  said?: Wording;
  /** Replies may come in another order than they were asked for. */
  asked: number;
  answered: number;
  loading?: Promise<Item>;
}

type Load<Item> = () => Promise<Partial<Item>>;

export interface Renewal {
  /** Asks the service also for what is known. */
  fresh?: boolean;
}

/** The fields of a record in words, to see which of them have changed, however deep. */
type Wording = Readonly<Record<string, string | undefined>>;

const wordingOf = (record: object): Wording =>
  Object.fromEntries(Object.entries(record).map(([name, value]) => [name, JSON.stringify(value)]));

/**
 * Records by id, loaded once and then shared: screens see a record fill, and change it after an edit. Who only looks at it
 * asks for nothing. It is emptied with the account.
 */
export class RecordCache<Item extends object> {
  readonly #entries = observable(new Map<string, Entry<Item>>(), { deep: false });

  constructor(private readonly options: Options<Item> = {}) {
    clearWithUser({ clearUserData: () => this.clear() });
    whileConsoleRuns(() => this.clear());
  }

  /** The record as it is, perhaps still empty. */
  peek(id: string): Item | null {
    return this.#entries.get(id)?.item ?? null;
  }

  /** The same, for what screens themselves put into it. */
  ensure(id: string): Item {
    return this.#ensure(id).item;
  }

  /** After an edit, so that all screens follow. */
  change(id: string, changes: Partial<Item>): void {
    const item = this.ensure(id);
    runInAction(() => Object.assign(item, changes));
  }

  /** For who shows the record as soon as it is there, and doesn't wait. Without a connection it comes with that. */
  bring(id: string, load: Load<Item>, renewal: Renewal = {}): void {
    const entry = this.#ensure(id);
    if (!renewal.fresh && (entry.said || entry.loading)) return;
    this.#load(id, entry, load).catch((error: unknown) => {
      if (!this.#isKept(id, entry)) return;
      const tryAgain = () => {
        if (this.#isKept(id, entry)) this.bring(id, load, renewal);
      };
      if (error instanceof ClientNetworkError) window.addEventListener("online", tryAgain, { once: true });
      this.options.onFailure?.(error, tryAgain);
    });
  }

  /** The full record. Rejects with an `ApiError`, and tells nobody. */
  async load(id: string, load: Load<Item>, { fresh = false }: Renewal = {}): Promise<Item> {
    const entry = this.#ensure(id);
    if (entry.said && !fresh) return entry.item;
    return (!fresh && entry.loading) || this.#load(id, entry, load);
  }

  /** A late reply to what is dropped here changes nobody's record. */
  drop(id: string): void {
    this.#entries.delete(id);
  }

  clear(): void {
    this.#entries.clear();
  }

  #isKept(id: string, entry: Entry<Item>): boolean {
    return this.#entries.get(id) === entry;
  }

  #ensure(id: string): Entry<Item> {
    const known = this.#entries.get(id);
    if (known) return known;
    const entry: Entry<Item> = { item: observable({} as Item), asked: 0, answered: 0 };
    this.#entries.set(id, entry);
    return entry;
  }

  #load(id: string, entry: Entry<Item>, load: Load<Item>): Promise<Item> {
    const asked = ++entry.asked;
    const before = wordingOf(entry.item);
    const loading = load().then((reply) => {
      if (asked < entry.answered) return entry.item;
      entry.answered = asked;
      take(entry, reply, before);
      if (this.#isKept(id, entry)) this.options.onLoaded?.(entry.item);
      return entry.item;
    });
    entry.loading = loading;
    const end = () => {
      if (entry.loading === loading) entry.loading = undefined;
    };
    loading.then(end, end);
    return loading;
  }
}

/** What somebody has edited since it was asked for is newer than the reply. */
function take<Item extends object>(entry: Entry<Item>, reply: Partial<Item>, before: Wording): void {
  const { item, said = {} } = entry;
  const now = wordingOf(item);
  const isCurrent = (name: string) => now[name] === before[name] || now[name] === said[name];
  const news = Object.fromEntries(Object.entries(reply).filter(([name]) => isCurrent(name)));
  renew(item, news as Partial<Item>, Object.keys(said).filter(isCurrent));
  entry.said = wordingOf(reply);
}
