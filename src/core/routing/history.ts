import { buildSettings } from "../build_settings";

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

/** The browser's own history, at paths below the one where the page lives. */
class BrowserHistory implements History {
  readonly #basePath = buildSettings.routerBasePath.replace(/\/+$/, "");
  readonly #listeners = new Set<() => void>();
  #location = this.#readLocation();

  constructor() {
    // Also fires when the hash changes, through which the console navigates.
    globalThis.window?.addEventListener("popstate", () => this.#update());
  }

  get location(): Location {
    return this.#location;
  }

  push(to: Destination, state?: unknown): void {
    const { address, newState } = this.#resolve(to, state);
    window.history.pushState(newState, "", address);
    this.#update();
  }

  replace(to: Destination, state?: unknown): void {
    const { address, newState } = this.#resolve(to, state);
    window.history.replaceState(newState, "", address);
    this.#update();
  }

  goBack(): void {
    window.history.back();
  }

  listen(listener: () => void): () => void {
    this.#listeners.add(listener);
    return () => void this.#listeners.delete(listener);
  }

  #readLocation(): Location {
    if (!globalThis.window) return { pathname: "/", search: "", hash: "", state: null };
    const { pathname, search, hash } = window.location;
    const path = pathname.startsWith(this.#basePath) ? pathname.slice(this.#basePath.length) : pathname;
    return { pathname: path || "/", search, hash, state: window.history.state as unknown };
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
    for (const listener of [...this.#listeners]) listener();
  }
}

function mark(sign: string, text: string): string {
  return !text || text === sign ? "" : text.startsWith(sign) ? text : sign + text;
}

/** The same history, but going on takes the named query parameters along. */
function createPreserveQueryHistory(history: History, names: string[]): History {
  function keepParameters(to: Destination, state?: unknown): Partial<Location> {
    const target = typeof to === "string" ? { pathname: to, state } : to;
    const current = new URLSearchParams(history.location.search);
    const search = new URLSearchParams();
    for (const name of names) if (current.get(name)) search.set(name, current.get(name)!);
    for (const [name, value] of new URLSearchParams(target.search)) search.set(name, value);
    return { ...target, search: search.toString() };
  }

  return {
    get location() {
      return history.location;
    },
    push: (to, state) => history.push(keepParameters(to, state)),
    replace: (to, state) => history.replace(keepParameters(to, state)),
    goBack: () => history.goBack(),
    listen: (listener) => history.listen(listener),
  };
}

export const browserHistory: History = new BrowserHistory();

/** The history of the shell: the chosen class stays in the address. */
export const queryPreservingHistory = createPreserveQueryHistory(browserHistory, ["class"]);
