import type { Database, Values } from "./database";

interface PagedList {
  /** A SELECT with its conditions, to which another one is added. */
  select: string;
  values: Values;
  /** What it is sorted by, the greatest first: numbers, and last the id, which decides between equal ones. */
  order: readonly string[];
  limit: number;
  /** The one that came with the page before. */
  startKey?: string;
}

/** A page of a list. The key of the next one names the last row, not its place: what comes and goes meanwhile moves nothing. */
export function pageByKey<Row extends object>(
  db: Database,
  { select, values, order, limit, startKey }: PagedList,
): { rows: Row[]; nextKey?: string } {
  const key = startKey?.split("_") ?? [];
  const isLater = key.length >= order.length;
  const start = order.map((column, index) => [
    `start_${column}`,
    index < order.length - 1 ? Number(key[index]) : key.slice(index).join("_"),
  ]);
  const found = db.all<Row>(
    `${select} ${isLater ? `AND (${order.join()}) < (${start.map(([name]) => `@${name}`).join()})` : ""}
     ORDER BY ${order.map((column) => `${column} DESC`).join()} LIMIT @limit`,
    { ...values, limit: limit + 1, ...(isLater && Object.fromEntries(start)) },
  );
  const rows = found.slice(0, limit);
  const last = rows.at(-1) as Record<string, unknown> | undefined;
  return {
    rows,
    ...(found.length > limit && last && { nextKey: order.map((column) => last[column]).join("_") }),
  };
}
