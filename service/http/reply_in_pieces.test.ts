/*
 * Checks that replyWith sends the same JSON as JSON.stringify would, fields left out included.
 */
import { Context } from "hono";
import { expect, test } from "vitest";
import { replyWith } from "./reply_in_pieces";

const student = { name: "O’Donoghue", age: undefined, groups: [], icon: null, settings: {} };

// 60 exceeds the 50 entries written at once; 20,000 also exceeds the 100,000 characters after
// which a reply goes out in pieces.
test.each([1, 60, 20_000])("a reply with %d records arrives as it was made", async (count) => {
  const value = { status: "OK", left: undefined, response: { objects: Array(count).fill(student), count } };
  const reply = replyWith(new Context(new Request("http://localhost")), value);
  expect(await reply.json()).toEqual(JSON.parse(JSON.stringify(value)));
});
