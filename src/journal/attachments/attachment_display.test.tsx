// @vitest-environment jsdom
import { renderToStaticMarkup } from "react-dom/server";
import { expect, test } from "vitest";
import type { ItemRecord } from "../../core/records/item";
import { AttachmentDisplay, type AttachmentDisplayProps } from "./attachment_display";

/**
 * Holds only fields that the card reads, hence the cast to a whole record further down.
 */
const film = { primary_item_type: "video", video_file_url: "https://files.test/a.mp4", text: "My kite" };

// Each row gives the expected kind, the post, further props, and the text that follows the
// heading. A collection of one page expects no page mark.
test.each<[string, Partial<ItemRecord>, Partial<AttachmentDisplayProps>, string]>([
  ["7 Photos", { primary_item_type: "album", album_image_count: 7 }, {}, "1 / 7"],
  ["Template", film, { title: "Template" }, "My kite"],
  ["Note", { primary_item_type: "text", text: "Beans" }, {}, "Beans"],
  ["Item", { primary_item_type: "collection", num_pages: 1 }, {}, ""],
  ["Item", { primary_item_type: "collection", num_pages: 3 }, {}, "1 / 3"],
])("the card of an attached post: %s", (kind, item, props, content) => {
  const page = document.createElement("div");
  page.innerHTML = renderToStaticMarkup(
    <AttachmentDisplay attachmentItem={item as ItemRecord} removeItemFn={() => {}} {...props} />,
  );
  // Each row passes a remove function, without which the heading with "Attached" wouldn't be
  // drawn.
  expect(page.textContent).toBe(`${kind} Attached${content}`);
  expect(page.querySelector(`[aria-label="View ${kind}"]`)).not.toBeNull();
});
