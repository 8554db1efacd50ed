import { folded } from "../../../src/core/shared/search_text";
import type { ApiRequest } from "../../http/api";

/** So far administrators page; beyond that they search. */
export const MOST_ROWS = 1000;
const LARGEST_PAGE = 100;
/** The database refuses endless patterns, and no name is that long. */
const LONGEST_TERM = 500;

type Key<Row> = (row: Row) => string | number;

/** What was typed into the search box, as a pattern for `folded(…) LIKE`. Everything matches an empty one. */
export function searchPattern({ parameters }: Pick<ApiRequest, "parameters">): string {
  return patternOf(parameters.optionalText("search_term") ?? "");
}

export function patternOf(typed: string): string {
  return `%${folded(typed.trim().slice(0, LONGEST_TERM)).replace(/[\\%_]/g, "\\$&")}%`;
}

/**
 * The part of a table that the page shows. The rows come in the order of their names, which also decides between those
 * that are equal in what they are sorted by: so no row appears on two pages.
 */
export function pageOf<Row>(
  { parameters }: Pick<ApiRequest, "parameters">,
  rows: readonly Row[],
  keys: Partial<Record<string, Key<Row>>> = {},
): Row[] {
  const { start, count } = placeOf({ parameters });
  const isReversed = parameters.flag("reverse");
  const sortField = parameters.optionalText("sort_field") ?? "";
  const key = Object.hasOwn(keys, sortField) ? keys[sortField] : undefined;
  let sorted = rows;
  if (key) sorted = sortedBy(rows, key, isReversed);
  else if (isReversed) sorted = rows.toReversed();
  return sorted.slice(start, start + count);
}

/** Which rows a page holds. */
export function placeOf({ parameters }: Pick<ApiRequest, "parameters">): { start: number; count: number } {
  const start = parameters.amount("start", 0);
  const left = parameters.flag("has_max_students_limit") ? Math.max(0, MOST_ROWS - start) : LARGEST_PAGE;
  return { start, count: parameters.amount("count", 25, Math.min(LARGEST_PAGE, left)) };
}

function sortedBy<Row>(rows: readonly Row[], key: Key<Row>, isReversed: boolean): Row[] {
  const direction = isReversed ? -1 : 1;
  return rows
    .map((row) => ({ row, value: key(row) }))
    .sort((one, other) => direction * compare(one.value, other.value))
    .map(({ row }) => row);
}

const compareTexts = new Intl.Collator("en", { sensitivity: "base", numeric: true }).compare;

function compare(one: string | number, other: string | number): number {
  return typeof one === "number" ? one - Number(other) : compareTexts(one, String(other));
}
