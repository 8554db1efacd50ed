/*
 * Checks the words describeItem joins from the tagged people, the page count and the linked media.
 */
import { beforeAll, expect, test } from "vitest";
import { loadi18nNamespaces } from "../../strings";
import { describeItem } from "./item_label";

// Labels are looked up by key, so the strings must be loaded first.
beforeAll(loadi18nNamespaces);

const people = (...names: string[]) => ({
  people_tags: { objects: names.map((display_name) => ({ person_id: display_name, display_name })) },
});

// The last two cases leave out num_pages, which then counts as 1.
test.each([
  [{ ...people("Amara"), num_pages: 1 }, "Amara's Post; 1 page"],
  [{ ...people("Amara", "Felix"), num_pages: 3 }, "Amara and Felix's Post; 3 pages"],
  [{ is_tagged_with_everyone: true, ...people("Amara", "Felix") }, "Everyone's Post; 1 page"],
  [
    { people_tags_summary: { objects: [{ name: "Garden team" }] }, has_canvas_links: true },
    "Garden team's Post; 1 page; contains link",
  ],
])("a screen reader says whose post it is and what is in it", (item, words) => {
  expect(describeItem(item as never)).toBe(words);
});
