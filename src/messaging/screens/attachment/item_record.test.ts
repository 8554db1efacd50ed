/*
 * Checks how toItemRecord converts a post, first without pages and then with two pages, one of
 * them with a broken map.
 */
import { expect, test } from "vitest";
import { toItemRecord } from "./item_record";

test("a post of a message becomes one that the journal can show", () => {
  const compositeImageSize = { width: 4, height: 3 };
  const item = {
    id: "item.1",
    createDate: "2026-03-01T00:00:00.500",
    primaryType: "collection",
    compositeImageSize,
  };
  // The date names no zone and has to be read as UTC with its half second kept, wherever the test
  // runs.
  expect(toItemRecord(item)).toMatchObject({
    item_id: "item.1",
    create_date: Date.UTC(2026, 2, 1) / 1000 + 0.5,
    num_pages: 1,
    pages: {
      objects: [
        { item_page_id: undefined, composite_image_size: compositeImageSize, composite_image_map: {} },
      ],
    },
  });
  // toMatchObject lets extra keys pass, so the absence of this one needs its own check.
  expect(toItemRecord(item)).not.toHaveProperty("attachment");

  const pages = [
    { id: "item_page.1", compositeImageMapJson: "{broken" },
    { id: "item_page.2", compositeImageMapJson: '{"compositeImageMap":[]}', linkRefId: "link" },
  ];
  // Three ids but two pages: the count follows the ids, the list holds the pages at hand.
  const whole = toItemRecord({ ...item, pageIds: ["item_page.1", "item_page.2", "item_page.3"], pages });
  expect(whole.num_pages).toBe(3);
  expect(whole.pages.objects).toMatchObject([
    { item_page_id: "item_page.1", composite_image_map: {} },
    { item_page_id: "item_page.2", composite_image_map: { compositeImageMap: [] }, link_ref_id: "link" },
  ]);
});
