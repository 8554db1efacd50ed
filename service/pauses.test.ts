import { expect, test } from "vitest";
import { withBudget } from "./budget";
import { nextTurn, takeTurn } from "./pauses";

test("others come between the requests of somebody who sends many at once", async () => {
  const begun: string[] = [];
  const ask = (sender: string | undefined, name = sender) =>
    withBudget(sender, async () => {
      await takeTurn();
      begun.push(name!);
      if (begun.length === 2) others.push(ask("teacher"), ask(undefined, "visitor"));
      await nextTurn();
      begun.push(`${name}, going on`);
    });
  const others: Promise<void>[] = [];
  await Promise.all(Array.from({ length: 5 }, () => ask("flood")));
  await Promise.all(others);
  expect(begun.slice(0, 4)).toEqual(["flood", "flood", "visitor", "teacher"]);
  expect(begun).toHaveLength(14);
});
