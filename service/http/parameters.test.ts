import { expect, test } from "vitest";
import { Parameters } from "./parameters";

test("form text becomes lists and records", () => {
  const parameters = new Parameters(
    new URLSearchParams("ids[0]=a&ids[2]=b&who[name][first]=Ada&&tag=x&tag=y&none=null"),
  );
  expect(parameters.list("ids")).toEqual(["a", "b"]);
  expect(parameters.record("who")).toEqual({ name: { first: "Ada" } });
  expect(parameters.list("tag")).toEqual(["x", "y"]);
  expect(parameters.optionalText("none")).toBeUndefined();
});

test("names from outside never reach a prototype", () => {
  new Parameters([["a[__proto__][isAdmin]", "1"]]);
  expect(({} as { isAdmin?: string }).isAdmin).toBeUndefined();
});
