import type { ItemRecord } from "../../src/core/records/item";
import { ON_BLOG } from "../access/posts";
import type { Database } from "../database/database";
import type { ApiRequest } from "../http/api";
import { refused } from "../http/errors";
import type { Session } from "../rights";
import { changeItem, itemRow, permittedItem } from "./items";
import { presentItem } from "./presenters";

/** Marks a post for the class blog, which shows it once it is approved. */
export const publishToBlog =
  (isPublished: boolean) =>
  (request: ApiRequest<Session>): { item: ItemRecord } => {
    const { service, db } = request;
    const { item, viewer } = permittedItem(request, "can_blog");
    if (isPublished && item.is_private) {
      throw refused(
        "Cannot Publish Private Items to Blog",
        "Please remove this item from the Private (Teacher Only) folder and then publish to the blog.",
      );
    }
    if (!isPublished) changeItem(db, item.item_id, { is_on_blog: ON_BLOG.no });
    else if (viewer.relation !== "student") changeItem(db, item.item_id, { is_on_blog: ON_BLOG.yes });
    // Their page may not know yet that it is there.
    else if (item.is_on_blog === ON_BLOG.no) waitForBlog(db, item.item_id);
    return { item: presentItem(service, itemRow(db, item.item_id)!, viewer, {}) };
  };

/**
 * What students bring onto the blog, or change there, strangers see once a teacher has approved it. That teacher may have
 * the post before them as it was: the version tells.
 */
export function waitForBlog(db: Database, itemId: string): void {
  db.run(`UPDATE item SET is_on_blog = ${ON_BLOG.wished}, version = version + 1 WHERE item_id = @itemId`, {
    itemId,
  });
}
