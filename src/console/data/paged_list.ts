import { computed, observable, observableRef, runInAction } from "mobx";
import { isLineLost } from "../../core/api/api_error";
import { tellError } from "../alerts/or_tell";
import { isAtTop, isReaderFree, until } from "./free_reader";
import { keepLeft, leftLists, type Place } from "./left_lists";

/** What is there of a long list. */
export interface ListState<Entry> {
  items: readonly Entry[];
  /** Where the next page begins. */
  lastPagingKey: string | null;
  finishedLoading: boolean;
}

export interface ListPage<Entry> {
  entries: readonly Entry[];
  /** Absent on the last page. */
  nextKey?: string | null;
}

/** Milliseconds, down to where somebody stood. */
const LONGEST_WAY = 2000;

export interface ListSource<Entry> {
  /**
   * Asks for the page that begins at the key, or for the first one. A short one would take the place of all that are `shown`
   * already. Rejects with an `ApiError`.
   */
  request(startKey: string | null, signal: AbortSignal, shown: number): Promise<ListPage<Entry>>;
  /** The first page from a moment ago: it is shown at once, and renewed behind that. */
  kept?(): ListPage<Entry> | undefined;
  /** The page that it fills. Whoever comes back there finds all that had come, and stands where they were. */
  page?(): { readonly path: string; readonly isBack: boolean };
  idOf(entry: Entry): string;
  /** What of all that has come belongs into the list now. */
  isListed(entry: Entry): boolean;
  /** Where the entries outlive the screen. */
  state?: ListState<Entry>;
}

class OwnState<Entry> implements ListState<Entry> {
  @observableRef accessor items: readonly Entry[] = [];
  @observable accessor lastPagingKey: string | null = null;
  @observable accessor finishedLoading = false;
}

/** A list that grows page by page while somebody scrolls. */
export class PagedList<Entry> {
  @observable accessor isLoading = false;
  /** Why the last page that was asked for didn't come. `ListEnd` shows it. */
  @observableRef accessor error: unknown;
  /** Of the page in which it began. */
  path: string | undefined;
  /** Where its reader stood when they left it, until it is drawn there. */
  start: Place | undefined;
  /** Whatever draws the list knows where its reader stands. */
  readPlace: (() => Place | undefined) | undefined;
  readonly #source: ListSource<Entry>;
  readonly #state: ListState<Entry>;
  /** Of whoever was signed in when it began. */
  #leftLists = leftLists.lists;
  /** Ends the request of a list that was emptied meanwhile. */
  #asking = new AbortController();
  #renewing = new AbortController();

  constructor(source: ListSource<Entry>) {
    this.#source = source;
    this.#state = source.state ?? new OwnState();
    this.path = source.page?.().path;
  }

  @computed get items(): readonly Entry[] {
    return this.#state.items.filter((entry) => this.#source.isListed(entry));
  }

  get isFinished(): boolean {
    return this.#state.finishedLoading;
  }

  get hasFailed(): boolean {
    return this.error !== undefined;
  }

  get isEmpty(): boolean {
    return this.isFinished && !this.items.length;
  }

  loadMoreItems = (): void => {
    if (!this.isLoading && !this.isFinished) void this.#loadPage();
  };

  async #loadPage(): Promise<void> {
    const state = this.#state;
    const kept = state.lastPagingKey ? undefined : (this.#findLeft() ?? this.#source.kept?.());
    if (kept) {
      this.#take(kept);
      void this.#renewKept();
      return;
    }
    const { signal } = (this.#asking = new AbortController());
    this.isLoading = true;
    const { page, error } = await this.#source.request(state.lastPagingKey, signal, this.items.length).then(
      (reply) => ({ page: reply, error: undefined }),
      (failure: unknown) => ({ page: undefined, error: failure }),
    );
    if (signal.aborted) return;
    // An alert for a short break would lie over whatever somebody is writing further up.
    if (error && !isLineLost(error)) void tellError(error);
    runInAction(() => {
      this.isLoading = false;
      this.error = error;
      if (page) this.#take(page);
    });
  }

  /** All of it, if somebody comes back. */
  #findLeft(): ListPage<Entry> | undefined {
    const { path, isBack } = this.#source.page?.() ?? {};
    this.#leftLists = leftLists.lists;
    const left = isBack ? this.#leftLists.get(path!) : undefined;
    this.path = path;
    this.start = left?.place;
    // Whoever asks for it anew gets it anew.
    this.#leftLists.delete(path!);
    return left as ListPage<Entry> | undefined;
  }

  #take({ entries, nextKey }: ListPage<Entry>): void {
    runInAction(() => {
      const { items } = this.#state;
      Object.assign(this.#state, {
        items: [...items, ...this.#newOnes(entries)],
        lastPagingKey: nextKey || null,
        finishedLoading: !nextKey,
      });
    });
  }

  /** As long as somebody is on their way down to where they stood, the page still shows its top. */
  async #renewKept(): Promise<void> {
    if (this.start && !isAtTop(this.start.scroll.scrollTop)) {
      const { signal } = (this.#renewing = new AbortController());
      const isBelow = until(() => !isAtTop(), signal);
      // There may be less by now, so that nothing scrolls.
      await Promise.race([isBelow, new Promise((done) => setTimeout(done, LONGEST_WAY))]);
      if (signal.aborted) return;
    }
    await this.renew();
  }

  /** Puts the first page as it is now in the place of what was shown of it. Whoever reads on below, or writes, isn't moved. */
  async renew(): Promise<void> {
    this.#renewing.abort();
    const { signal } = (this.#renewing = new AbortController());
    try {
      const { entries, nextKey } = await this.#source.request(null, signal, this.items.length);
      if (signal.aborted) return;
      if (isReaderFree()) {
        this.#putFirst(entries, nextKey);
        return;
      }
      await until(isReaderFree, signal);
      // More may have come by then.
      if (!signal.aborted) await this.renew();
    } catch (error) {
      if (signal.aborted) return;
      if (isLineLost(error)) addEventListener("online", () => void this.renew(), { once: true, signal });
      else void tellError(error);
    }
  }

  /** Later pages stay where the first one leads on to them. */
  #putFirst(entries: readonly Entry[], nextKey?: string | null): void {
    const { items } = this.#state;
    const idsOf = (list: readonly Entry[]) => list.map(this.#source.idOf);
    const ids = idsOf(entries);
    const end = nextKey ? idsOf(items).indexOf(ids.at(-1)!) : -1;
    const later = end < 0 ? [] : items.slice(end + 1);
    const renewed = [...entries, ...later.filter((entry) => !ids.includes(this.#source.idOf(entry)))];
    runInAction(() => {
      if (end < 0) {
        this.#end();
        Object.assign(this.#state, { lastPagingKey: nextKey || null, finishedLoading: !nextKey });
      }
      // Nothing is drawn again for nothing.
      if (idsOf(renewed).join() !== idsOf(items).join()) this.#state.items = renewed;
    });
  }

  /** Begins anew with the first page. */
  refresh(): void {
    this.#empty();
    this.#leftLists.delete(this.path!);
    this.loadMoreItems();
  }

  /** Its reader goes on to another one. */
  clear(): void {
    this.stop();
    this.#empty();
  }

  /** Its reader leaves it as it is. */
  stop(): void {
    const { items: entries, lastPagingKey: nextKey } = this.#state;
    if (this.path !== undefined && entries.length) {
      keepLeft(this.#leftLists, this.path, { entries, nextKey, place: this.readPlace?.() });
    }
    this.#end();
  }

  #empty(): void {
    this.#end();
    runInAction(() => {
      Object.assign(this.#state, { items: [], lastPagingKey: null, finishedLoading: false });
    });
  }

  /** Whatever is on its way comes too late. */
  #end(): void {
    this.#asking.abort();
    this.#renewing.abort();
    runInAction(() => Object.assign(this, { isLoading: false, error: undefined }));
  }

  /** It no longer belongs here, for a reason that its record doesn't tell. */
  remove(id: string): void {
    const { idOf } = this.#source;
    this.#state.items = this.#state.items.filter((entry) => idOf(entry) !== id);
  }

  reorder(sort: (entries: readonly Entry[]) => readonly Entry[]): void {
    this.#state.items = sort(this.#state.items);
  }

  /** What was added meanwhile moves the rest on, so that an entry can come twice. */
  #newOnes(entries: readonly Entry[]): Entry[] {
    const { idOf } = this.#source;
    const known = new Set(this.#state.items.map(idOf));
    return entries.filter((entry) => !known.has(idOf(entry)) && known.add(idOf(entry)));
  }
}
