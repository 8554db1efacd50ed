/*
 * Pins the exact text that the two encoders give for nested, empty and awkward values.
 */
import { expect, test } from "vitest";
import { encodeForm, encodeQuery } from "./encoding";

// A null in a list yields an empty piece but keeps its separator, so [null, 1] begins with an
// ampersand and the 1 stays at index 1.
test.each([
  [{ a: 1, b: null, c: [1, 2] }, "a=1&c%5B0%5D=1&c%5B1%5D=2"],
  [{ tags: [{ id: 5 }], last: true }, "tags%5B0%5D%5Bid%5D=5&last=true"],
  [{ a: [null, 1] }, "&a%5B1%5D=1"],
  [{ a: [], b: {}, c: new Date(0), d: undefined }, ""],
  [{ "full name": "Zoë & Co (5 - 6)!" }, "full%20name=Zo%C3%AB%20%26%20Co%20(5%20-%206)!"],
  [{ off: false, none: 0, empty: "" }, "off=false&none=0&empty="],
])("a form of %j", (parameters, body) => {
  expect(encodeForm(parameters)).toBe(body);
});

// Names come out sorted, and a space becomes a plus here but %20 in a form.
test.each([
  [{ b: 1, a: [2, 3], c: null, d: undefined }, "a=2&a=3&b=1"],
  [{ filter: { folder: "tag.1" } }, "filter=%7B%22folder%22%3A%22tag.1%22%7D"],
  [{ q: "sun & moon", flag: false }, "flag=false&q=sun+%26+moon"],
])("a query of %j", (parameters, query) => {
  expect(encodeQuery(parameters)).toBe(query);
});
