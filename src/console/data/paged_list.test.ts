import { beforeEach, expect, test, vi } from "vitest";
import { ClientNetworkError } from "../../core/api/api_error";
import { PagedList, type ListPage } from "./paged_list";

const told: unknown[] = [];
vi.mock("../alerts/or_tell", async (original) => ({
  ...(await original<typeof import("../alerts/or_tell")>()),
  tellError: (error: unknown) => void told.push(error),
}));

interface Asked {
  key: string | null;
  signal: AbortSignal;
  reply: (page: ListPage<string>) => Promise<void>;
  fail: (error: unknown) => Promise<void>;
}

async function afterwards(settle: () => void): Promise<void> {
  settle();
  await new Promise((done) => setTimeout(done));
}

const asked: Asked[] = [];
const gone = new Set<string>();
let list: PagedList<string>;

beforeEach(() => {
  asked.length = told.length = 0;
  gone.clear();
  list = new PagedList<string>({
    idOf: (entry) => entry,
    isListed: (entry) => !gone.has(entry),
    request: (key, signal) =>
      new Promise((resolve, reject) => {
        asked.push({
          key,
          signal,
          reply: (page) => afterwards(() => resolve(page)),
          fail: (error) => afterwards(() => reject(error)),
        });
      }),
  });
  list.loadMoreItems();
});

test("pages follow each other, and what comes twice shows once", async () => {
  list.loadMoreItems();
  expect(asked).toHaveLength(1);
  await asked[0]!.reply({ entries: ["c", "b"], nextKey: "b" });
  list.loadMoreItems();
  expect(asked[1]!.key).toBe("b");
  await asked[1]!.reply({ entries: ["b", "a"] });
  list.loadMoreItems();
  expect([list.items, list.isFinished, asked.length]).toEqual([["c", "b", "a"], true, 2]);
});

const refusal = { error_message: "Try later." };

test.each([
  ["is told", refusal, [refusal]],
  ["for want of a connection is nothing for an alert", new ClientNetworkError("Failed to fetch"), []],
])("a page that doesn't come %s, and is asked for again", async (_, error, alerts) => {
  await asked[0]!.fail(error);
  expect([told, list.isLoading, list.hasFailed, list.isEmpty]).toEqual([alerts, false, true, false]);
  list.loadMoreItems();
  await asked[1]!.reply({ entries: [] });
  expect(list.isEmpty).toBe(true);
});

test("the reply to an older question changes nothing", async () => {
  list.refresh();
  expect(asked[0]!.signal.aborted).toBe(true);
  await asked[0]!.reply({ entries: ["old"] });
  expect([list.items, list.isLoading]).toEqual([[], true]);
  await asked[1]!.reply({ entries: ["new"], nextKey: "new" });
  expect(list.items).toEqual(["new"]);
});

test("what no longer belongs into the list leaves it, which isn't empty before its end", async () => {
  gone.add("b");
  await asked[0]!.reply({ entries: ["b"], nextKey: "b" });
  expect([list.items, list.isEmpty]).toEqual([[], false]);
  list.loadMoreItems();
  await asked[1]!.reply({ entries: ["a"] });
  list.remove("a");
  expect([list.items, list.isEmpty]).toEqual([[], true]);
});
