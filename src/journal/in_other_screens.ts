import { consoleElement } from "../console/elements/console_element";

/** A post with all that one may do with it. */
export const FeedItem = consoleElement("FeedItem", async () => ({
  default: (await import("./card/feed_item")).FeedItem,
}));

/** Makes a post for a screen of another feature, which attaches it to something of its own. */
export const ItemAttachmentFlow = consoleElement(
  "ItemAttachmentFlow",
  () => import("./making/item_attachment_flow"),
);
