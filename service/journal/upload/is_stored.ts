/*
 * Compares the content of an upload with the stored post: first some of its columns, then, if it
 * brings pages, their order and the changed ones.
 */
import type { ItemRow } from "../../access/posts";
import type { Database } from "../../database/database";
import type { PageRow } from "../items";
import type { Content } from "./content";

/** An upload that says nothing new needs no second approval. */
export function isStored(db: Database, before: ItemRow, { columns, pages }: Content): boolean {
  // A column that the upload leaves out counts as unchanged.
  const told = ["text", "audio_duration", "questions", "question_responses"] as const;
  if (told.some((column) => column in columns && columns[column] !== before[column])) return false;
  if (!pages) return true;
  const { item_id: itemId } = before;
  const stored = db.all<PageRow>("SELECT * FROM item_page WHERE item_id = @itemId ORDER BY position", {
    itemId,
  });
  const parts = ["canvas", "caption", "audio_caption", "video"] as const;
  return (
    pages.order.join() === stored.map(({ item_page_id }) => item_page_id).join() &&
    pages.changed.every((page) => {
      // For a page that isn't stored, `last` is undefined and can't equal the canvas text, so it
      // counts as new.
      const last = stored.find(({ item_page_id }) => item_page_id === page.item_page_id);
      return parts.every((part) => last?.[part] === page[part]);
    })
  );
}
