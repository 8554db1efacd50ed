import { randomBytes } from "node:crypto";
import type { ItemRow } from "../access/posts";
import type { Database, Values } from "../database/database";
import type { Tables } from "../database/tables";

/** What a post itself says. Where it stands, and what teachers have noted on it, doesn't travel along. */
const CONTENT = [
  "primary_item_type",
  "text",
  "num_pages",
  "has_sounds",
  "has_links",
  "has_videos",
  "image",
  "image_width",
  "image_height",
  "audio",
  "audio_duration",
  "video",
  "video_duration",
  "attachment",
  "file_mime_type",
  "questions",
  "question_responses",
] as const satisfies (keyof ItemRow)[];

type Place = Pick<ItemRow, "class_id" | "author_id" | "create_date" | "approval_status"> & Partial<ItemRow>;

/** The post once more, with its pages and their files. What people said to it stays where it is. */
export function copyItem(db: Database, item: ItemRow, copyId: string, place: Place): void {
  const { item_id: itemId } = item;
  const content = Object.fromEntries(CONTENT.map((column) => [column, item[column]]));
  db.put("item", {
    ...content,
    ...place,
    item_id: copyId,
    share_token: randomBytes(16).toString("hex"),
    version: 1,
    content_version: 0,
    edit_id: null,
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
export function copyRows(db: Database, table: keyof Tables, itemId: string, copyId: string): void {
  const rows = db.all<Values>(`SELECT * FROM ${table} WHERE item_id = @itemId`, { itemId });
  for (const row of rows) db.put(table, { ...row, item_id: copyId });
}
