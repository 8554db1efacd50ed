/** Which part of a list is wanted. "last" and "before" only name another list's own direction: its order is fixed. */
export interface Page {
  first?: number | null;
  after?: string | null;
  last?: number | null;
  before?: string | null;
}

interface PageInfo {
  startCursor?: string;
  endCursor?: string;
  hasNextPage: boolean;
  hasPreviousPage: boolean;
}

export const NO_PAGES: PageInfo = { hasNextPage: false, hasPreviousPage: false };

const USUAL_SIZE = 20;
const LARGEST_SIZE = 1000;

/**
 * One page of a list. The cursor is the key of the page's last row, not its place, so that what comes and goes meanwhile
 * moves nothing. `find` answers the rows behind a cursor, at most as many as the limit.
 */
export function pageOf<Row>(
  page: Page | null | undefined,
  find: (cursor: string | undefined, limit: number) => Row[],
  keyOf: (row: Row) => string | number,
): { rows: Row[]; pageInfo: PageInfo } {
  const size = Math.min(Math.max(page?.first ?? page?.last ?? USUAL_SIZE, 0), LARGEST_SIZE);
  const cursor = page?.after ?? page?.before ?? undefined;
  const found = find(cursor || undefined, size + 1);
  const rows = found.slice(0, size);
  const [first, last] = [rows[0], rows.at(-1)];
  return {
    rows,
    pageInfo: {
      startCursor: first && String(keyOf(first)),
      endCursor: last && String(keyOf(last)),
      hasNextPage: found.length > size,
      hasPreviousPage: Boolean(cursor),
    },
  };
}
