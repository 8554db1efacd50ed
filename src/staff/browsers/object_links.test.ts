/*
 * Runs linkify with the rules of objectLinks over records written as JSON, and checks which pieces
 * become links or dates and what text is left between them.
 */
import { beforeAll, expect, test } from "vitest";
import { loadi18nNamespaces } from "../../strings";
import { linkify } from "../users/linkify";
import { objectLinks } from "./object_links";

beforeAll(loadi18nNamespaces);

const linked = (record: object) => linkify(JSON.stringify(record, null, 4), objectLinks(["person", "item"]));

test.each([
  ["an id takes its quotes along", { a: "person.1" }, "person.1"],
  ["its kind is written in one way", { a: "PERSON.B" }, "person.B"],
  ["before a colon it is only a part", { a: "item.7:small" }, "item.7"],
  ["other kinds are left alone", { a: "person_group.1", b: "class.1" }, undefined],
])("%s", (_, record, id) => {
  const links = linked(record).flatMap(({ text, href }) => (href ? [text] : []));
  expect(links).toEqual(id ? [id] : []);
});

test("what follows an id in the same text stays, and markup is only text", () => {
  const text = linked({ a: "item.7:small", b: "<b>{{1}}</b>" })
    .map((piece) => piece.text)
    .join("");
  // The pattern takes the opening quote and the colon along with the id, so small and its closing
  // quote follow item.7 directly.
  expect(text).toBe('{\n    "a": item.7small",\n    "b": "<b>{{1}}</b>"\n}');
});

test("seconds are read as dates, but no longer numbers", () => {
  // Only the first number has exactly ten digits. Its fraction is matched too, but left out of the
  // text.
  const dates = linked({ a: 1527206400.25, b: 1527206400123, c: 15272064 }).filter(({ isDate }) => isDate);
  expect(dates).toHaveLength(1);
  expect(dates[0]!.text).toMatch(/2018.*\(1527206400\)$/);
});
