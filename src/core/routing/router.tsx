import { createContext, useContext, useEffect, useMemo, useSyncExternalStore, type ReactNode } from "react";
import { nameNavigation } from "../tracking/performance_traces";
import { queryPreservingHistory, type Destination, type Location } from "./history";
import { matchPath, type PathMatch, type PathPattern } from "./match_path";

const MatchContext = createContext<PathMatch>({ path: "", params: {} });

/** The address, as the shell's history has it; the component is drawn again when it changes. */
export function useLocation(): Location {
  return useSyncExternalStore(queryPreservingHistory.listen, () => queryPreservingHistory.location);
}

/** A query parameter of the page's own address; an empty one counts as none. */
export function useSearchParameter(name: string): string | undefined {
  return new URLSearchParams(useLocation().search).get(name) || undefined;
}

/** The nearest route around the component, with the values of its parameters. */
export function useRouteMatch(): PathMatch {
  return useContext(MatchContext);
}

export interface RouteEntry extends PathPattern {
  screen: ReactNode;
}

/** Shows the first route of the table that fits the address. */
export function FirstMatchingRoute({ routes }: { routes: readonly RouteEntry[] }): ReactNode {
  const { pathname } = useLocation();
  const found = useMemo(() => findRoute(routes, pathname), [routes, pathname]);
  const pattern = found?.match.path;
  useEffect(() => {
    if (pattern !== undefined) nameNavigation(pattern);
  }, [pattern]);
  return (
    found && (
      // The key lets a screen stay while only its parameters change.
      <MatchContext key={found.path} value={found.match}>
        {found.screen}
      </MatchContext>
    )
  );
}

function findRoute(routes: readonly RouteEntry[], pathname: string) {
  for (const route of routes) {
    const match = matchPath(pathname, route);
    if (match) return { ...route, match };
  }
  return undefined;
}

export function Redirect({ to }: { to: Destination }): null {
  useEffect(() => queryPreservingHistory.replace(to), [to]);
  return null;
}
