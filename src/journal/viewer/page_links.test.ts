/*
 * Resolves one link of each tested kind as seen from the second of three pages, then checks the
 * words that describe it.
 */
import { expect, test } from "vitest";
import { describeLink, resolveLink } from "./page_links";

const pages = [{ link_ref_id: "a" }, { link_ref_id: "b" }, { link_ref_id: "c" }];
const resolve = (link: object) => resolveLink(link as never, pages, 1, pages.length);

// Page "c" has index 2 but is called "Page 3"; "gone" matches no link_ref_id, so findIndex gives
// -1.
test("a link leads out, to a page by its place, or to one page wherever it has gone", () => {
  const links = [
    { type: "external", destination: "https://birds.test", externalLinkDetails: { title: "Birds" } },
    { type: "page", destination: "c" },
    { type: "page", destination: "gone" },
  ].map(resolve);
  expect(links).toEqual([
    { title: "Birds", url: "https://birds.test" },
    { title: "Page 3", pageIndex: 2 },
    { title: "Deleted Page", pageIndex: -1 },
  ]);
  expect(links.map(describeLink)).toEqual(["Follow Link to Birds", "Follow Link to Page 3", "Deleted Page"]);
});
