/*
 * Turns the part of an address behind "?" into an object and back, where a bare name and the value
 * true stand for each other.
 */
import { decode } from "../../core/routing/match_path";

/** Those of an address, by name. */
export type RouteParams = Record<string, string | undefined>;

/** The part behind "?". A parameter without "=" is true. */
export type SearchParams = Record<string, string | true>;

export function readSearch(text: string): SearchParams {
  const search: SearchParams = {};
  for (const pair of text.replace(/^\?/, "").split("&")) {
    if (!pair) continue;
    const [name, ...value] = pair.split("=");
    // Only the first "=" ends the name: "a=b=c" gives "b=c", and "a=" an empty string. A repeated
    // name keeps its last value.
    search[decodeForm(name!)] = value.length ? decodeForm(value.join("=")) : true;
  }
  return search;
}

export function writeSearch(search: Record<string, string | number | boolean | null | undefined>): string {
  // Zero and the empty string are kept, as "n=0" and "n=".
  const pairs = Object.entries(search)
    .filter(([, value]) => value !== undefined && value !== null && value !== false)
    .map(([name, value]) =>
      value === true
        ? encodeURIComponent(name)
        : `${encodeURIComponent(name)}=${encodeURIComponent(value as string)}`,
    );
  return pairs.length ? `?${pairs.join("&")}` : "";
}

function decodeForm(text: string): string {
  // Pluses go first, so that an encoded one, "%2B", doesn't become a space.
  return decode(text.replaceAll("+", " "));
}
