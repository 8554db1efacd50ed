/*
 * Checks how lanes shares out work between senders: how much runs at once, who comes next, what a
 * failure does and when equal requests share one result. Two of the tests hold work open by
 * keeping its resolvers in a list, whose length tells how much has begun.
 */
import { expect, test } from "vitest";
import { lanes } from "./lanes";

test("each sender has one thing done at a time, in order, and the latest sender comes first", async () => {
  const inTurn = lanes(2);
  const begun: string[] = [];
  const ends: (() => void)[] = [];
  const send = (sender: string | undefined, what: string) =>
    inTurn(sender, () => {
      begun.push(what);
      return new Promise<void>((end) => ends.push(end));
    });
  const sent = [
    send("flood", "flood 1"),
    send("flood", "flood 2"),
    send("flood", "flood 3"),
    send("teacher", "teacher"),
    send(undefined, "visitor 1"),
    send(undefined, "visitor 2"),
  ];
  // Work begins only once a lane is free, so each round waits until the next resolver is there
  // before it calls it.
  for (let count = 0; count < sent.length; count++) {
    await expect.poll(() => ends.length).toBeGreaterThan(count);
    ends[count]!();
  }
  await Promise.all(sent);
  expect(begun).toEqual(["flood 1", "teacher", "visitor 2", "visitor 1", "flood 2", "flood 3"]);
});

test("of each sender so much goes on at a time as the lanes say", async () => {
  const inTurn = lanes(Infinity, 2);
  const ends: (() => void)[] = [];
  const send = (sender?: string) => inTurn(sender, () => new Promise<void>((end) => ends.push(end)));
  const sent = [send("flood"), send("flood"), send("flood"), send("teacher"), send(), send(), send()];
  // Two of the flood, the teacher and three senders without a name make six. Those without a name
  // don't count as one sender.
  await expect.poll(() => ends.length).toBe(6);
  ends[0]!();
  await expect.poll(() => ends.length).toBe(7);
  for (const end of ends) end();
  await Promise.all(sent);
});

test("work that fails lets the next begin", async () => {
  const inTurn = lanes(1);
  const failing = inTurn("child", () => Promise.reject(new Error("Too large")));
  const next = inTurn("child", () => Promise.resolve("done"));
  await expect(failing).rejects.toThrow("Too large");
  expect(await next).toBe("done");
});

// The first request begins at once and gets 1, and the family's takes the other lane and gets 2.
// The teacher's other two wait together and share 3.
test("what a sender asks for again is done once for all that wait, and anew for what has begun before", async () => {
  const inTurn = lanes(2);
  let made = 0;
  const ask = (sender: string) => inTurn(sender, () => Promise.resolve(++made), "journal");
  expect(await Promise.all([ask("teacher"), ask("teacher"), ask("teacher"), ask("family")])).toEqual([
    1, 3, 3, 2,
  ]);
});
