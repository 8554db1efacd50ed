/*
 * Checks which field values `linkOf` turns into a query and which stay plain text.
 */
import { expect, test } from "vitest";
import { FIRST_INDEX } from "../../core/records/browsers";
import { linkOf } from "./graph_links";

const SHOWN = { pk: "class.shown", sk: "" };

// "class.shown" leads somewhere only under `_gsi1_pk`, where the index makes it another query.
// "tag.1" matches by way of "mc.tag".
test.each([
  ["org_id", "org.1", { pk: "org.1" }],
  ["_gsi1_pk", "org.1", { pk: "org.1", index: FIRST_INDEX }],
  ["_gsi1_pk", "class.shown", { pk: "class.shown", index: FIRST_INDEX }],
  ["folder", "tag.1", { pk: "tag.1" }],
  ["_sk", "org.1", undefined],
  ["_gsi1_sk", "org.1", undefined],
  ["class_id", "class.shown", undefined],
  ["name", "org", undefined],
  ["name", "Hello. World", undefined],
  ["num", 1.5, undefined],
])("%s %s", (field, value, query) => {
  expect(linkOf(field, value, SHOWN, ["org", "class", "mc.tag"])).toEqual(query);
});
