/*
 * Checks that a change once named goes on being sent, and that a list merged from such changes
 * keeps what others have stored.
 */
import { expect, test } from "vitest";
import { NamedChanges } from "./named_changes";
import { withChanges } from "./with_changes";

test("only what was changed is sent, and again what a try without an answer has named", () => {
  const before = { name: "Art", color: "red" };
  const changes = new NamedChanges();
  expect(changes.fields(before, before)).toEqual({});
  expect(changes.fields(before, { name: "Arts", color: "red" })).toEqual({ name: "Arts" });
  // The name is back at its old value but was remembered from the call before, so it is sent as
  // "Art".
  expect(changes.fields(before, before)).toEqual({ name: "Art" });
});

test.each([
  ["arrived", ["felix", "amara", "noor"]],
  ["got lost as well", ["felix", "noor"]],
])(
  "a wrong child that was ticked is gone whether the first try has %s, and a colleague's stays",
  (_, stored) => {
    const changes = new NamedChanges();
    expect(changes.ids(["felix"], ["felix", "amara"])).toEqual({ added: ["amara"], removed: [] });
    expect(changes.ids(["felix"], ["felix"])).toEqual({ added: [], removed: ["amara"] });
    // Amara, named twice by now, is put into the former list: felix and amara against felix alone.
    // So she goes if stored, and noor, in neither list, stays.
    const { former: before, wanted: after } = changes.lists(["felix"], ["felix"]);
    expect(withChanges(stored, { before, after })).toEqual(["felix", "noor"]);
  },
);
