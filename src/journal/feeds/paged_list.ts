import { observable, observableRef, runInAction } from "mobx";
import type { ServerRequest } from "../../console/requests/server_request";
import { utilService } from "../../console/utils/util_service";
import type { ErrorDict } from "../../core/records/errors";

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

interface Source<Entry> {
  /** Asks for the page that begins at the key, or for the first one. Screens may answer with a page that they kept. */
  request(
    startKey: string | null,
    onPage: (page: ListPage<Entry>) => void,
    onFailure: (error: ErrorDict) => void,
  ): ServerRequest | null;
  idOf(entry: Entry): string;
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
  /** The last page that was asked for didn't come. */
  @observable accessor hasFailed = false;
  readonly #source: Source<Entry>;
  readonly #state: ListState<Entry>;
  #request: ServerRequest | null = null;
  /** Tells the reply that is still wanted from that of a list that was emptied meanwhile. */
  #start = {};

  constructor(source: Source<Entry>) {
    this.#source = source;
    this.#state = source.state ?? new OwnState();
  }

  get items(): readonly Entry[] {
    return this.#state.items;
  }

  get isFinished(): boolean {
    return this.#state.finishedLoading;
  }

  get isEmpty(): boolean {
    return this.isFinished && !this.items.length;
  }

  loadMoreItems = (): void => {
    const state = this.#state;
    if (this.isLoading || state.finishedLoading) return;
    const start = this.#start;
    const ifWanted =
      <Reply>(take: (reply: Reply) => void) =>
      (reply: Reply) => {
        if (start !== this.#start) return;
        runInAction(() => {
          this.isLoading = this.hasFailed = false;
          take(reply);
        });
      };
    runInAction(() => (this.isLoading = true));
    this.#request = this.#source.request(
      state.lastPagingKey,
      ifWanted(({ entries, nextKey }) => {
        state.items = [...state.items, ...this.#newOnes(entries)];
        state.lastPagingKey = nextKey || null;
        state.finishedLoading = !nextKey;
      }),
      ifWanted((error) => {
        this.hasFailed = true;
        void utilService.handleRequestError(error);
      }),
    );
  };

  /** Begins anew with the first page. */
  refresh(): void {
    this.clear();
    this.loadMoreItems();
  }

  clear(): void {
    this.stop();
    runInAction(() => {
      Object.assign(this.#state, { items: [], lastPagingKey: null, finishedLoading: false });
    });
  }

  /** Nothing is left, and nothing is still to come. */
  finishEmpty(): void {
    this.clear();
    runInAction(() => (this.#state.finishedLoading = true));
  }

  /** Whatever is on its way comes too late. */
  stop(): void {
    this.#start = {};
    this.#request?.cancel();
    this.#request = null;
    runInAction(() => (this.isLoading = this.hasFailed = false));
  }

  remove(id: string): void {
    const { idOf } = this.#source;
    runInAction(() => (this.#state.items = this.items.filter((entry) => idOf(entry) !== id)));
    if (!this.items.length) this.loadMoreItems();
  }

  reorder(sort: (entries: readonly Entry[]) => readonly Entry[]): void {
    runInAction(() => (this.#state.items = sort(this.items)));
  }

  /** What was added meanwhile moves the rest on, so that an entry can come twice. */
  #newOnes(entries: readonly Entry[]): Entry[] {
    const { idOf } = this.#source;
    const known = new Set(this.items.map(idOf));
    return entries.filter((entry) => !known.has(idOf(entry)) && known.add(idOf(entry)));
  }
}
