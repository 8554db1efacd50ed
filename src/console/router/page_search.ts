import { browserHistory } from "../../core/routing/history";

/**
 * Other sites lead back to addresses like "/?code=5#/auth/clever", but screens look for their parameters behind the
 * "#". They move there before the router reads the address.
 */
export function moveSearchIntoRoute(): void {
  const { pathname, search, hash } = browserHistory.location;
  if (!search) return;
  const route = hash || "#/";
  browserHistory.replace({ pathname, hash: route + search.replace("?", route.includes("?") ? "&" : "?") });
}
