/*
 * Checks that one busy sender can't keep others waiting, first among requests and then among
 * subscriptions. Senders are told apart by the name given to withBudget, and the tests measure who
 * comes when.
 */
import { EventEmitter } from "node:events";
import { expect, test } from "vitest";
import { withBudget } from "./budget";
import { publish, subscribeTo } from "./graphql/topics";
import { nextTurn, takeTurn } from "./pauses";
import type { Service } from "./service";

test("others come between the requests of somebody who sends many at once", async () => {
  const begun: string[] = [];
  const ask = (sender: string | undefined, name = sender) =>
    withBudget(sender, async () => {
      await takeTurn();
      begun.push(name!);
      // They ask only once two of the flood have begun, yet must come before the three that
      // already wait.
      if (begun.length === 2) others.push(ask("teacher"), ask(undefined, "visitor"));
      await nextTurn();
      begun.push(`${name}, going on`);
    });
  const others: Promise<void>[] = [];
  await Promise.all(Array.from({ length: 5 }, () => ask("flood")));
  await Promise.all(others);
  expect(begun.slice(0, 4)).toEqual(["flood", "flood", "visitor", "teacher"]);
  // Five of the flood, the teacher and the visitor make seven, and each is noted twice.
  expect(begun).toHaveLength(14);
});

test("others come between what many open pages hear", async () => {
  const service = { events: new EventEmitter() } as Service;
  let heard = 0;
  const listen = async () => {
    const news = subscribeTo(service, "news", "topic", () => ++heard);
    for (let count = 0; count < 200; count++) await news.next();
  };
  const pages = Array.from({ length: 10 }, (_, index) => withBudget(`page ${index}`, listen));
  for (let count = 0; count < 200; count++) publish(service, "topic", count);
  const waited: number[] = [];
  await withBudget("teacher", async () => {
    // Ten pages hear 200 things each. Every round notes how many were heard while the teacher
    // waited for one turn.
    while (heard < 2000) {
      const before = heard;
      await takeTurn();
      waited.push(heard - before);
    }
  });
  await Promise.all(pages);
  // At first each page hears twenty things.
  expect(Math.max(...waited.slice(1))).toBeLessThan(50);
});
