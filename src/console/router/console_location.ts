import { computed, observable, runInAction } from "mobx";
import { readSearch, writeSearch, type SearchParams } from "./search";

type SearchInput = Record<string, string | number | boolean | null | undefined>;

export interface Move {
  path: string;
  search: SearchParams;
  /** The address changes and the screen stays, whatever the route table says. */
  keepScreen: boolean;
  /** The same address again: the screen is made anew. */
  isReload: boolean;
}

interface PendingMove {
  isReplace: boolean;
  keepScreen: boolean;
  isReload: boolean;
}

type LeaveGuard = (next: { path: string; search: SearchParams }) => boolean;

/**
 * The console's address: what stands behind "#". Changes made in one go become one move, so that a caller may set
 * the path and then the search.
 */
export class ConsoleLocation {
  /** Still encoded, so that an encoded slash stays what it is. */
  @observable accessor path = "/";
  @observable accessor #searchText = "";
  #shown = "";
  #pending: PendingMove | null = null;
  #isDisposed = false;
  readonly #leaveGuards = new Set<LeaveGuard>();

  constructor(private readonly onMove: (move: Move) => void) {
    this.#read();
    this.#shown = this.#text;
    window.addEventListener("popstate", this.#followBrowser);
    window.addEventListener("hashchange", this.#followBrowser);
    window.addEventListener("beforeunload", this.#beforeUnload);
  }

  dispose(): void {
    this.#isDisposed = true;
    window.removeEventListener("popstate", this.#followBrowser);
    window.removeEventListener("hashchange", this.#followBrowser);
    window.removeEventListener("beforeunload", this.#beforeUnload);
  }

  @computed get search(): SearchParams {
    return readSearch(this.#searchText);
  }

  /** The whole address, to open or share it elsewhere. */
  get absoluteUrl(): string {
    return `${window.location.origin}${window.location.pathname}${window.location.search}#${this.#text}`;
  }

  setPath(path: string, { reload = true } = {}): this {
    runInAction(() => (this.path = path.startsWith("/") ? path : `/${path}`));
    return this.#schedule({ keepScreen: !reload });
  }

  /** Replaces the whole search part. */
  setSearch(search: SearchInput): this {
    runInAction(() => (this.#searchText = writeSearch(search)));
    return this.#schedule({});
  }

  /** Changes one search parameter; null removes it. */
  setSearchParam(name: string, value: string | number | boolean | null): this {
    return this.setSearch({ ...this.search, [name]: value });
  }

  /** The move under way takes the place of the current history entry. */
  replace(): this {
    return this.#schedule({ isReplace: true });
  }

  reload(): this {
    return this.#schedule({ isReload: true });
  }

  /**
   * While a guard answers false, nobody leaves: neither by a link, nor by the back button, nor by closing the page.
   * Answers the function that removes it.
   */
  addLeaveGuard(guard: LeaveGuard): () => void {
    this.#leaveGuards.add(guard);
    return () => this.#leaveGuards.delete(guard);
  }

  get #text(): string {
    return this.path + this.#searchText;
  }

  #mayLeave(): boolean {
    const next = { path: this.path, search: this.search };
    return [...this.#leaveGuards].every((guard) => guard(next));
  }

  #schedule(move: Partial<PendingMove>): this {
    if (this.#pending) {
      Object.assign(this.#pending, move);
    } else {
      this.#pending = { isReplace: false, keepScreen: false, isReload: false, ...move };
      queueMicrotask(() => this.#commit());
    }
    return this;
  }

  #commit(): void {
    const move = this.#pending;
    this.#pending = null;
    if (!move || this.#isDisposed) return;
    const isSame = this.#text === this.#shown;
    if (isSame && !move.isReload) return;
    if (!this.#mayLeave()) {
      this.#restore();
      return;
    }
    if (isSame || move.isReplace) window.history.replaceState(window.history.state, "", `#${this.#text}`);
    else window.history.pushState(null, "", `#${this.#text}`);
    this.#moved(move.keepScreen, isSame);
  }

  /** The back button, a link with "#…", or an address typed by hand. */
  #followBrowser = (): void => {
    if (window.location.hash.slice(1) === this.#shown) return;
    this.#read();
    if (this.#mayLeave()) {
      this.#moved(false, false);
    } else {
      this.#restore();
      window.history.pushState(null, "", `#${this.#shown}`);
    }
  };

  #moved(keepScreen: boolean, isReload: boolean): void {
    this.#shown = this.#text;
    this.onMove({ path: this.path, search: this.search, keepScreen, isReload });
  }

  #restore(): void {
    this.#set(this.#shown);
  }

  #read(): void {
    this.#set(window.location.hash.slice(1) || "/");
  }

  #set(text: string): void {
    const [path, ...search] = text.split("?");
    runInAction(() => {
      this.path = path?.startsWith("/") ? path : `/${path ?? ""}`;
      this.#searchText = search.length ? `?${search.join("?")}` : "";
    });
  }

  #beforeUnload = (event: BeforeUnloadEvent): void => {
    if (!this.#mayLeave()) event.preventDefault();
  };
}
