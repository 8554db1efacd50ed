/*
 * Checks how a text is cut into links and into short codes. The link cases compare the addresses
 * found and then join the parts again, so that no character gets lost. The short code cases write
 * a picture as its code in square brackets, which tells it from plain words in one flat list.
 */
import { expect, test } from "vitest";
import { findLinks } from "./find_links";
import { splitShortCodes } from "./split_short_codes";

test.for<[string, string[]]>([
  ["Look at https://kivora.example/a?b=c#d!", ["https://kivora.example/a?b=c#d"]],
  ["(www.kivora.example/a_(b)).", ["http://www.kivora.example/a_(b)"]],
  ["kivora.org/bean, then kivora.co.uk", ["http://kivora.org/bean", "http://kivora.co.uk"]],
  ["Watch kivora.tv/bean, 1.5/2 or this and/or that", ["http://kivora.tv/bean"]],
  ["Write to priya@willowbrook.example.", ["mailto:priya@willowbrook.example"]],
  ["https://me@kivora.example", ["https://me@kivora.example"]],
  ["The end.Now it is 10:15, see bean.pdf", []],
  ["javascript:alert(1) data:text/html,x ftp://kivora.example", []],
  ["http://[", []],
])("links in %s", ([text, hrefs]) => {
  const parts = findLinks(text);
  // Parts without an address drop out here, so a row with an empty list expects nothing but plain
  // words.
  expect(parts.flatMap(({ href }) => href ?? [])).toEqual(hrefs);
  expect(parts.map((part) => part.text).join("")).toBe(text);
});

test("an address with thousands of closing brackets is read at once", () => {
  expect(findLinks(`http://kivora.test${")".repeat(9000)}`)[0]!.text).toBe("http://kivora.test");
});

// In "::pen:" the first colon starts no code, so it stays a word and the search goes on one place
// later.
test.for<[string, string[]]>([
  ["Take the :pen: and draw", ["Take the ", "[pen]", " and draw"]],
  [":PEN::pen:", ["[pen]", "[pen]"]],
  ["a:b :pen:", ["a:b ", "[pen]"]],
  ["Be there at 10:15:30", ["Be there at 10:15:30"]],
  ["https://kivora.example:pen:", ["https://kivora.example", "[pen]"]],
  ["::pen:", [":", "[pen]"]],
  ["İstanbul :PEN:", ["İstanbul ", "[pen]"]],
])("short codes in %s", ([text, segments]) => {
  const found = splitShortCodes(text);
  expect(found.map((segment) => (segment.isShortcut ? `[${segment.text}]` : segment.text))).toEqual(segments);
});
