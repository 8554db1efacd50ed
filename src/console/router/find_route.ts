import { matchPath } from "../../core/routing/match_path";
import { loadTextsOfScreens } from "../../strings";
import { readHash } from "./console_location";
import type { RouteTable } from "./console_route";
import type { RouteParams } from "./search";

export interface FoundRoute {
  pattern: string;
  pathParams: RouteParams;
}

/** The first that matches. */
export function findRoute(table: RouteTable, path: string): FoundRoute | null {
  for (const pattern of Object.keys(table)) {
    const match = matchPath(path, { path: pattern, exact: true });
    if (match) return { pattern, pathParams: match.params };
  }
  return null;
}

/** At which the page opens. */
export const firstPath = (): string => readHash().split("?")[0]!;

/**
 * The script of the screen at the page's address, and its texts, can come while the service still says who is here.
 * Whoever needs them asks again, and tells when they don't come.
 */
export function fetchFirstScreen(table: RouteTable, path = firstPath()): void {
  const route = table[findRoute(table, path)?.pattern ?? ""];
  if (!route || "redirectTo" in route || typeof route.screen !== "function") return;
  for (const fetchPart of [route.screen, loadTextsOfScreens]) fetchPart().catch(() => {});
}
