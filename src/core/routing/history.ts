import { buildSettings } from "../build_settings";
import { isInFrame } from "../environment/is_in_frame";
import { opensHere } from "../utils/open_url";

export interface Location {
  pathname: string;
  /** With its "?", or empty. */
  search: string;
  /** With its "#", or empty. */
  hash: string;
  state: unknown;
}

/** Where to go: a path, or the parts of an address. */
export type Destination = string | Partial<Location>;

interface History {
  readonly location: Location;
  push(to: Destination, state?: unknown): void;
  replace(to: Destination, state?: unknown): void;
  goBack(): void;
  /** Hears every change of the address; gives the function that ends it. */
  listen(listener: () => void): () => void;
}

/** What an entry of the browser's history keeps. */
interface Entry {
  /** They are numbered, as the browser doesn't tell whether one has gone back or on. */
  place: number;
  state: unknown;
  /** Lies below the first page, so that Back can close something there. */
  isFloor?: boolean;
  /** With it the tab begins: behind it lies nothing to go back to. */
  isFirst?: boolean;
}

/** Answers what Back does in place of leaving the page, if anything. */
type BackTaker = () => (() => void) | undefined;

/** The browser's own history, at paths below the one where the page lives. */
class BrowserHistory implements History {
  /** The last move was one back, by the browser's own buttons or gestures. */
  isBack = false;
  readonly #basePath = buildSettings.routerBasePath.replace(/\/+$/, "");
  readonly #listeners = new Set<() => void>();
  #place = 0;
  #location = this.#readLocation();
  #href = globalThis.window?.location.href;
  #takeBack: BackTaker | undefined;
  /** A way back that the page itself has begun. */
  #isOwnStep = false;
  /** What Back has meant, once the entry that it left is on show again. */
  #onReturn: (() => void) | undefined;

  constructor() {
    if (!globalThis.window) return;
    this.#place = this.#readEntry()?.place ?? 0;
    this.#mark(isFirstInTab());
    // Also fires when the hash changes, through which the console navigates.
    window.addEventListener("popstate", () => this.#follow());
    window.addEventListener("click", stayHere, true);
  }

  get location(): Location {
    return this.#location;
  }

  push(to: Destination, state?: unknown): void {
    const { address, newState } = this.#resolve(to, state);
    this.isBack = false;
    this.#place++;
    window.history.pushState({ place: this.#place, state: newState } satisfies Entry, "", address);
    this.#update();
  }

  replace(to: Destination, state?: unknown): void {
    const { address, newState } = this.#resolve(to, state);
    window.history.replaceState({ ...this.#readEntry(), place: this.#place, state: newState }, "", address);
    this.#update();
  }

  /** One step. Where the tab begins there is none, and whoever has a `home` for people leads them there. */
  goBack(home?: Destination): void {
    if (home && this.#readEntry()?.isFirst) {
      this.replace(home);
      return;
    }
    this.#isOwnStep = true;
    window.history.back();
  }

  listen(listener: () => void): () => void {
    this.#listeners.add(listener);
    return () => void this.#listeners.delete(listener);
  }

  /** Asked whenever somebody goes back by the browser's own buttons or gestures. Answers what ends that. */
  takeBack(taker: BackTaker): () => void {
    this.#takeBack = taker;
    return () => {
      if (this.#takeBack === taker) this.#takeBack = undefined;
    };
  }

  /** Something has opened that Back is to close. From the first page it would lead out of Kivora, unheard. */
  keepFloor(): void {
    if (!this.#takeBack || this.#place > 0) return;
    const { state } = this.#location;
    const isFirst = this.#readEntry()?.isFirst;
    window.history.replaceState({ place: 0, state, isFloor: true, isFirst } satisfies Entry, "");
    window.history.pushState({ place: ++this.#place, state, isFirst } satisfies Entry, "");
  }

  #readEntry(): Entry | undefined {
    const entry = window.history.state as Entry | null;
    return typeof entry?.place === "number" ? entry : undefined;
  }

  /** A link or an address typed by hand has made this entry. */
  #mark(isFirst?: boolean): void {
    if (this.#readEntry()) return;
    const { state } = window.history;
    window.history.replaceState({ place: this.#place, state, isFirst } satisfies Entry, "");
  }

  #follow(): void {
    const entry = this.#readEntry();
    // The same address once more takes the place of its entry.
    const isNew = !entry && window.location.href !== this.#href;
    const place = entry?.place ?? this.#place + Number(isNew);
    // Safari takes Back to a page of an earlier visit for a link to it: it lies there twice from then on.
    const isTwin = Boolean(entry) && place === this.#place && !this.#onReturn;
    const steps = isTwin ? 1 : this.#place - place;
    const isOwnStep = this.#isOwnStep;
    this.#isOwnStep = false;
    if (this.#onReturn) {
      const act = this.#onReturn;
      this.#onReturn = undefined;
      act();
      if (!steps) return;
    }
    this.isBack = steps > 0;
    this.#onReturn = steps > 0 && !isOwnStep ? this.#takeBack?.() : undefined;
    if (this.#onReturn) {
      // The browser has gone back already.
      window.history.go(steps);
      return;
    }
    this.#place = place;
    this.#mark();
    // Somebody's Back always leads on: a page may lie there twice, also when what stood between has gone.
    const isSame = steps === 1 && !isOwnStep && window.location.href === this.#href;
    this.#update();
    if (steps > 0 && (entry?.isFloor || isTwin || isSame)) window.history.back();
  }

  #readLocation(): Location {
    if (!globalThis.window) return { pathname: "/", search: "", hash: "", state: null };
    const { pathname, search, hash } = window.location;
    const path = pathname.startsWith(this.#basePath) ? pathname.slice(this.#basePath.length) : pathname;
    return { pathname: path || "/", search, hash, state: this.#readEntry()?.state ?? null };
  }

  #resolve(to: Destination, state: unknown) {
    const parts = typeof to === "string" ? { pathname: to, state } : to;
    const { pathname = this.#location.pathname, search = "", hash = "" } = parts;
    // Two slashes at the beginning would lead to another host.
    const path = this.#basePath + pathname.replace(/^[/\\]*/, "/");
    return { address: path + mark("?", search) + mark("#", hash), newState: parts.state ?? null };
  }

  #update(): void {
    this.#location = this.#readLocation();
    this.#href = window.location.href;
    for (const listener of [...this.#listeners]) listener();
  }
}

/**
 * Whether the tab begins here. For Chrome a new one begins with the empty page in which somebody types our address. What
 * lies further behind people do go back to, also if it keeps to itself that they came from there. A frame shares the
 * history of the page around it.
 */
function isFirstInTab(): boolean {
  const { length } = window.history;
  return length < 2 || (length === 2 && !document.referrer && !isInFrame());
}

/**
 * The link to where somebody already is leads nowhere. Browsers would tell of it as Safari tells of Back to a page that
 * lies there twice, and Firefox would forget what the entry keeps.
 */
function stayHere(event: MouseEvent): void {
  const link = (event.target as Element).closest("a");
  // Without a "#" it loads the page anew.
  const leadsHere = link?.hash && link.href === window.location.href;
  if (leadsHere && opensHere(event, link.target)) event.preventDefault();
}

function mark(sign: string, text: string): string {
  return !text || text === sign ? "" : text.startsWith(sign) ? text : sign + text;
}

export const browserHistory = new BrowserHistory();

/** The history of the shell: going on takes the chosen class along. */
export const queryPreservingHistory: History = {
  get location() {
    return browserHistory.location;
  },
  push: (to, state) => browserHistory.push(withChosenClass(to, state)),
  replace: (to, state) => browserHistory.replace(withChosenClass(to, state)),
  goBack: () => browserHistory.goBack(),
  listen: (listener) => browserHistory.listen(listener),
};

function withChosenClass(to: Destination, state: unknown): Partial<Location> {
  const target = typeof to === "string" ? { pathname: to, state } : to;
  const chosen = new URLSearchParams(browserHistory.location.search).get("class");
  const search = new URLSearchParams(chosen ? { class: chosen } : {});
  for (const [name, value] of new URLSearchParams(target.search)) search.set(name, value);
  return { ...target, search: search.toString() };
}
