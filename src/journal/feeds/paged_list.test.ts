/*
 * Checks the paged list against a source that answers only when a test says so. Every request is
 * noted with its key and callbacks, so a test can let replies come late, fail or overlap.
 */
import { beforeEach, expect, test, vi } from "vitest";
import type { ErrorDict } from "../../core/records/errors";
import { PagedList, type ListPage } from "./paged_list";

const told: unknown[] = [];
// Vitest moves this call above the imports; that works because told is touched only once an error
// is reported.
vi.mock("../../console/utils/util_service", () => ({
  utilService: { handleRequestError: (error: unknown) => told.push(error) },
}));

interface Asked {
  key: string | null;
  reply: (page: ListPage<string>) => void;
  fail: (error: ErrorDict) => void;
}

const asked: Asked[] = [];
const cancel = vi.fn<() => void>();
let list: PagedList<string>;

beforeEach(() => {
  // Emptied in place, since the mock and the source hold on to these very arrays.
  asked.length = told.length = 0;
  list = new PagedList<string>({
    idOf: (entry) => entry,
    request(key, reply, fail) {
      asked.push({ key, reply, fail });
      return { cancel } as never;
    },
  });
  // Each test thus begins with asked[0] still open.
  list.loadMoreItems();
});

test("pages follow each other, and what comes twice shows once", () => {
  list.loadMoreItems();
  expect(asked).toHaveLength(1);
  asked[0]!.reply({ entries: ["c", "b"], nextKey: "b" });
  list.loadMoreItems();
  expect(asked[1]!.key).toBe("b");
  // The second "b" is dropped, and without a nextKey the list is finished, so the third call asks
  // nothing and the count stays at 2.
  asked[1]!.reply({ entries: ["b", "a"] });
  list.loadMoreItems();
  expect([list.items, list.isFinished, asked.length]).toEqual([["c", "b", "a"], true, 2]);
});

test("a page that doesn't come is told, and asked for again", () => {
  const error = { error_message: "Try later." } as ErrorDict;
  asked[0]!.fail(error);
  expect([told, list.isLoading, list.isEmpty]).toEqual([[error], false, false]);
  list.loadMoreItems();
  asked[1]!.reply({ entries: [] });
  expect(list.isEmpty).toBe(true);
});

test("the reply to an older question changes nothing", () => {
  list.refresh();
  expect(cancel).toHaveBeenCalled();
  // Still loading, because the second request is open; only its reply may end that.
  asked[0]!.reply({ entries: ["old"] });
  expect([list.items, list.isLoading]).toEqual([[], true]);
  asked[1]!.reply({ entries: ["new"], nextKey: "new" });
  expect(list.items).toEqual(["new"]);
});

test("whoever removes the last entry on show gets the next ones", () => {
  asked[0]!.reply({ entries: ["b"], nextKey: "b" });
  // Nobody calls loadMoreItems here: remove does it when the list runs empty.
  list.remove("b");
  expect(asked[1]!.key).toBe("b");
});
