import { computed, observable } from "mobx";
import { browserHistory } from "../core/routing/history";
import { matchPath, type PathMatch } from "../core/routing/match_path";

type BlogPage = "feed" | "item" | "password";

const ROUTES: readonly [pattern: string, page: BlogPage][] = [
  ["/item/:itemId", "item"],
  ["/student/:student_id/:folder_id?", "feed"],
  ["/folder/:folder_id", "feed"],
  ["/date/:timestamp", "feed"],
  ["/password/:continueUrl?", "password"],
  ["/", "feed"],
];

export interface BlogRoute {
  page: BlogPage;
  path: string;
  params: PathMatch["params"];
}

export function findBlogRoute(path: string): BlogRoute | undefined {
  for (const [pattern, page] of ROUTES) {
    const match = matchPath(path, { path: pattern, exact: true });
    if (match) return { page, path, params: match.params };
  }
  return undefined;
}

/** Where somebody wanted to go before they had to give the password. The address may hold anything. */
export function pathAfterPassword(path = "/"): string {
  const route = findBlogRoute(path);
  return route && route.page !== "password" ? path : "/";
}

/** A blog writes its paths behind "#!"; links from the app have only the "#". */
export const readBlogPath = (hash: string) => hash.replace(/^#!?/, "") || "/";

/** Where in the blog somebody is. */
export class BlogRouter {
  /** They have been there before: it was left for the question of the password, or they have gone back. */
  isBack = false;
  @observable accessor #path = readBlogPath(browserHistory.location.hash);

  constructor(private readonly onMove: (route: BlogRoute, last?: BlogRoute) => void) {}

  @computed get route(): BlogRoute {
    return findBlogRoute(this.#path) ?? { page: "feed", path: "/", params: {} };
  }

  /** Answers what ends it. */
  start(): () => void {
    this.#correctAddress();
    this.onMove(this.route);
    return browserHistory.listen(() => {
      const path = readBlogPath(browserHistory.location.hash);
      if (path === this.#path) return;
      const last = this.route;
      this.isBack = last.page === "password" || browserHistory.isBack;
      this.#path = path;
      this.#correctAddress();
      this.onMove(this.route, last);
    });
  }

  goTo(path: string, { replace = false } = {}): void {
    const { pathname, search } = browserHistory.location;
    const destination = { pathname, search, hash: `#!${path}` };
    if (replace) browserHistory.replace(destination);
    else browserHistory.push(destination);
  }

  /** Paths that don't exist lead to the posts. */
  #correctAddress(): void {
    if (!findBlogRoute(this.#path)) this.goTo("/", { replace: true });
  }
}
