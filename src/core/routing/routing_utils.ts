/*
 * Builds and takes apart the paths and queries of the shell's addresses; the two functions for
 * parameters answer with a copy and leave the given location as it was.
 */
import type { Location } from "./history";

export const MESSAGING_BASE_ROUTE = "c";
export const MESSAGING_AUDIT_BASE_ROUTE = "v/audit";

export function appendRouteComponent(path: string, component: string): string {
  return `${path.replace(/\/+$/, "")}/${component.replace(/^\/+/, "")}`;
}

export function getRouteSuffix(path: string, marker: string, keepMarker = false): string | undefined {
  const position = path.lastIndexOf(marker);
  // Both -1, for no marker, and 0, for one with nothing before it, give undefined.
  return position > 0 ? path.slice(position + (keepMarker ? 0 : marker.length)) : undefined;
}

export function addSearchParam<Place extends Pick<Location, "search">>(
  location: Place,
  name: string,
  value: string,
): Place {
  const search = new URLSearchParams(location.search);
  search.set(name, value);
  // The query comes back without its "?", which the history adds when it builds the address.
  return { ...location, search: search.toString() };
}

export function deleteSearchParam<Place extends Pick<Location, "search">>(
  location: Place,
  name: string,
): Place {
  const search = new URLSearchParams(location.search);
  search.delete(name);
  return { ...location, search: search.toString() };
}

/** The query by which the sign-in screens find back to this address. */
export function getReturnRefQuery(): string {
  return `?brevolinref=${encodeURIComponent(window.location.href)}`;
}
