/*
 * Checks how Parameters turns form text and JSON into texts, numbers, lists and records, and that
 * input which is too long, too deep or contradictory ends in a ServiceError. Names with brackets
 * are placed by the constructor, while JSON text is read when a getter asks for it, so the two
 * fail at different moments.
 */
import { expect, test } from "vitest";
import { ServiceError } from "./errors";
import { idsIn } from "./json_values";
import { Parameters } from "./parameters";

test("form text becomes lists and records", () => {
  const parameters = new Parameters(
    new URLSearchParams("ids[0]=a&ids[2]=b&who[name][first]=Ada&&tag=x&tag=y&none=null"),
  );
  // Index 1 was not sent and leaves a hole in the array, which `flat` drops.
  expect(parameters.list("ids")).toEqual(["a", "b"]);
  expect(parameters.record("who")).toEqual({ name: { first: "Ada" } });
  expect(parameters.list("tag")).toEqual(["x", "y"]);
  expect(parameters.optionalText("none")).toBeUndefined();
});

test("a name that is repeated without end is read at once", () => {
  const parameters = new Parameters(new URLSearchParams("a=1&".repeat(200_000)));
  expect(parameters.list("a")).toHaveLength(200_000);
});

test("a text that takes long to go through is refused, unless it may be a picture", () => {
  // One letter more than the longest text allowed.
  const parameters = new Parameters([["a", " ".repeat(1_000_001)]]);
  expect(() => parameters.text("a")).toThrow(ServiceError);
  expect(() => parameters.typed("a")).toThrow(ServiceError);
  expect(parameters.text("a", Infinity)).toHaveLength(1_000_001);
});

test("an amount is whole, and within its limits", () => {
  const read = (value: string) => new Parameters([["count", value]]).amount("count", 25, 100);
  // Empty and unreadable values give the usual 25, 7.5 is rounded down, -1 is raised to 0, and
  // 1e308 is cut to 100.
  expect(["", "7.5", "-1", "1e308", "many"].map(read)).toEqual([25, 7, 0, 100, 25]);
});

test("ids come in lists or joined by commas, and not without end", () => {
  expect(["a,b,,a", ["a", "b,c", 1], undefined].map(idsIn)).toEqual([["a", "b"], ["a", "b", "c"], []]);
  expect(() => idsIn("a,".repeat(5001))).toThrow(ServiceError);
});

test("what is too deep to be written again is refused", () => {
  expect(() => new Parameters([[`a${"[b]".repeat(5000)}`, "1"]])).toThrow(ServiceError);
  // Making this one succeeds, because the brackets stand in the value and are not looked into
  // before `list`.
  const deep = new Parameters([["a", `${"[".repeat(5000)}${"]".repeat(5000)}`]]);
  expect(() => deep.list("a")).toThrow(ServiceError);
  // Brackets inside JSON strings are plain letters and add no depth.
  expect(new Parameters([["a", '{"b]": "[\\"[["}']]).record("a")).toEqual({ "b]": '["[[' });
});

test("names from outside never reach a prototype", () => {
  new Parameters([
    ["a[__proto__][isAdmin]", "1"],
    ["a[constructor][prototype][isAdmin]", "1"],
  ]);
  expect(({} as { isAdmin?: string }).isAdmin).toBeUndefined();
});

test("names that contradict each other are refused in words", () => {
  const read = (query: string) => new Parameters(new URLSearchParams(query));
  expect(() => read("a[b]=1&a[b][c]=2")).toThrow(ServiceError);
  // The record is no list, so it becomes the one entry, written as JSON.
  expect(read("a[toString]=1").list("a")).toEqual(['{"toString":"1"}']);
});
