import { randomBytes } from "node:crypto";
import type { ItemRow } from "../access/posts";
import type { Database, Values } from "../database/database";

/** The post once more, with its pages and their files. What people said to it stays where it is. */
export function copyItem(db: Database, item: ItemRow, copyId: string, changes: Partial<ItemRow>): void {
  const { item_id: itemId } = item;
  db.put("item", {
    ...item,
    item_id: copyId,
    share_token: randomBytes(16).toString("hex"),
    version: 1,
    content_version: 0,
    edit_id: null,
    is_pinned: 0,
    pin_date: null,
    is_on_blog: 0,
    ...changes,
  });
  copyRows(db, "item_page", itemId, copyId);
  copyRows(db, "item_file", itemId, copyId);
  // The files of comments stay with the comments, and what was the post's own is now the copy's.
  db.run(
    `DELETE FROM item_file WHERE item_id = @copyId AND held_by != @itemId
     AND held_by NOT IN (SELECT item_page_id FROM item_page WHERE item_id = @copyId)`,
    { copyId, itemId },
  );
  db.run("UPDATE item_file SET held_by = @copyId WHERE item_id = @copyId AND held_by = @itemId", {
    copyId,
    itemId,
  });
}

/** The table is the code's own word, never input. */
export function copyRows(db: Database, table: string, itemId: string, copyId: string): void {
  const rows = db.all<Values>(`SELECT * FROM ${table} WHERE item_id = @itemId`, { itemId });
  for (const row of rows) db.put(table, { ...row, item_id: copyId });
}
