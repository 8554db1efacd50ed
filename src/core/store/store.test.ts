/*
 * Checks two helpers without a page: `asyncLock` by the order in which calls begin and end,
 * `renew` by the fields that are left on a held record.
 */
import { expect, test } from "vitest";
import { asyncLock } from "./async_lock";
import { renew } from "./renew";

test("locked calls run one at a time, whatever becomes of the one before", async () => {
  const log: string[] = [];
  const run = asyncLock(async (name: string, milliseconds: number) => {
    log.push(`${name} begins`);
    await new Promise((done) => setTimeout(done, milliseconds));
    log.push(`${name} ends`);
    if (name === "a") throw new Error("No");
    return name;
  });
  // "b" needs 1 ms against 10, so without the lock it would end first. "a" rejects, and "b" still
  // runs.
  const results = await Promise.allSettled([run("a", 10), run("b", 1)]);
  expect(results).toMatchObject([{ status: "rejected" }, { value: "b" }]);
  expect(log).toEqual(["a begins", "a ends", "b begins", "b ends"]);
});

test("what a reply leaves out is gone, and what screens have noted stays", () => {
  const folder = { name: "Maths", picture: "sum.png", isOpen: true };
  renew<Partial<typeof folder>>(folder, { name: "Numbers" }, ["name", "picture"]);
  expect(folder).toEqual({ name: "Numbers", isOpen: true });
  // Without a list, all names that the folder holds count as said, so `isOpen` goes, too.
  renew<Partial<typeof folder>>(folder, { name: "Sums" });
  expect(folder).toEqual({ name: "Sums" });
});
