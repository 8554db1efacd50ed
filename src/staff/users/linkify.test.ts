/*
 * Checks `linkify` with both rule lists: which texts become links, where these lead, and that only
 * an id's quotes go missing from the text.
 */
import { expect, test } from "vitest";
import { linkify, STAFF_LINKS, SUPPORT_LINKS } from "./linkify";

/**
 * Holds letters among its digits, since the row with `toUpperCase()` needs a text that differs.
 */
const UUID = "4f1c27ae-90b3-4d5e-8a61-0c9e2b7d3f18";

// Rows without `linked` expect no link: the variation rule takes lower-case hex only, and a bare
// UUID has no `kind.` before it.
test.each([
  ['["class.8D20B6F4"]', "class.8D20B6F4", "#/class/class.8D20B6F4"],
  ['["class."]', "class.", "#/class/class."],
  ['["person.priya"]', "person.priya", "#/admin/user/lookup/person.priya"],
  [`"_dy_variation_id": "${UUID}"`, UUID, `#/admin/variation_id/lookup/${UUID}`],
  [`see item.${UUID} there`, `item.${UUID}`, `#/admin/dynamo_browser?objectId=item.${UUID}`],
  [`"_dy_variation_id": "${UUID.toUpperCase()}"`, undefined, undefined],
  [`"${UUID}"`, undefined, undefined],
])("%s", (text, linked, href) => {
  // Keys and plain words have no `href`, so they drop out here.
  const links = linkify(text, STAFF_LINKS).filter((piece) => piece.href);
  expect(links).toEqual(linked ? [{ text: linked, href }] : []);
});

// `person.eve` has no quotes right around it, so the person rule passes it by.
test("names that look like markup stay words, and nothing of the text is lost", () => {
  const text = JSON.stringify({ name: '<a href="x">person.eve</a>', ids: ["class.1"] }, null, 4);
  const pieces = linkify(text, SUPPORT_LINKS);
  expect(pieces.filter(({ href }) => href)).toEqual([
    { text: "class.1", href: "#/admin/home/class_settings/class.1" },
  ]);
  expect(pieces.map(({ text: words }) => words).join("")).toBe(text.replace('"class.1"', "class.1"));
});
