import { beforeEach, expect, test, vi } from "vitest";
import { ClientNetworkError } from "../../core/api/api_error";
import { PagedList, type ListPage, type ListSource } from "./paged_list";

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
let kept: ListPage<string> | undefined;
let list: PagedList<string>;
const source: ListSource<string> = {
  idOf: (entry) => entry,
  isListed: (entry) => !gone.has(entry),
  kept: () => kept,
  request: (key, signal) =>
    new Promise((resolve, reject) => {
      asked.push({
        key,
        signal,
        reply: (page) => afterwards(() => resolve(page)),
        fail: (error) => afterwards(() => reject(error)),
      });
    }),
};

beforeEach(() => {
  asked.length = told.length = 0;
  gone.clear();
  kept = undefined;
  list = new PagedList(source);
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

test.each([
  ["nothing is new", { entries: ["e", "d", "c"], nextKey: "c" }, ["e", "d", "c", "b", "a"], "a"],
  ["one is new", { entries: ["f", "e", "d"], nextKey: "d" }, ["f", "e", "d", "c", "b", "a"], "a"],
  ["one has gone", { entries: ["e", "c", "b"], nextKey: "b" }, ["e", "c", "b", "a"], "a"],
  [
    "an old one has come to the top",
    { entries: ["b", "e", "d"], nextKey: "d" },
    ["b", "e", "d", "c", "a"],
    "a",
  ],
  ["more is new than a page holds", { entries: ["i", "h", "g"], nextKey: "g" }, ["i", "h", "g"], "g"],
  ["all but one have gone", { entries: ["e"] }, ["e"], undefined],
])("a page from a moment ago is there at once, and then as it is now: %s", async (_, page, items, next) => {
  kept = { entries: ["e", "d", "c"], nextKey: "c" };
  list.refresh();
  expect(list.items).toEqual(kept.entries);
  list.loadMoreItems();
  const [renewal, later] = asked.slice(1);
  expect([renewal!.key, later!.key]).toEqual([null, "c"]);
  await later!.reply({ entries: ["b", "a"], nextKey: "a" });
  await renewal!.reply(page);
  expect(list.items).toEqual(items);
  list.loadMoreItems();
  expect(asked[3]?.key).toBe(next);
});

test("whoever comes back finds all that had come, and whoever begins anew the first page", async () => {
  const place = { path: "/journal", isBack: false };
  const open = () => {
    list = new PagedList({ ...source, page: () => place });
    list.loadMoreItems();
  };
  open();
  await asked.at(-1)!.reply({ entries: ["c", "b"], nextKey: "b" });
  list.loadMoreItems();
  await asked.at(-1)!.reply({ entries: ["a"], nextKey: "a" });
  list.stop();
  place.isBack = true;
  open();
  expect([list.items, asked.at(-1)!.key]).toEqual([["c", "b", "a"], null]);
  list.stop();
  list = new PagedList({ ...source, page: () => place });
  list.refresh();
  expect(list.items).toEqual([]);
  await asked.at(-1)!.reply({ entries: ["c", "b"], nextKey: "b" });
  list.stop();
  place.isBack = false;
  open();
  expect(list.items).toEqual([]);
});
