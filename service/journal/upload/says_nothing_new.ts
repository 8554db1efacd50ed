import type { ItemUploadManifest } from "../../../src/core/records/item_upload";
import type { ItemRow } from "../../access/posts";
import type { Database } from "../../database/database";
import type { PageRow } from "../items";
import type { Content } from "./content";
import type { Posting } from "./judge_upload";

/** An upload without anything that isn't stored already: a second try, or that of a child who has only looked. */
export function saysNothingNew(
  db: Database,
  { before, isRepeated, staysHandedIn }: Posting,
  manifest: ItemUploadManifest,
  content: Content,
): boolean {
  // A second try brings its voice once more, and is no draft any more if a teacher has approved it.
  const isWish = content.columns.audio || (manifest.is_draft && !staysHandedIn);
  return (isRepeated || !isWish) && isStored(db, before!, content);
}

function isStored(db: Database, before: ItemRow, { columns, pages }: Content): boolean {
  const told = ["text", "audio_duration", "questions", "question_responses"] as const;
  // Pages send these also where there are none.
  const said = (value: unknown) => (value === "{}" ? null : value);
  if (told.some((column) => column in columns && said(columns[column]) !== said(before[column])))
    return false;
  if (!pages) return true;
  const { item_id: itemId } = before;
  const stored = db.all<PageRow>("SELECT * FROM item_page WHERE item_id = @itemId ORDER BY position", {
    itemId,
  });
  const parts = ["canvas", "caption", "audio_caption", "video"] as const;
  return (
    pages.order.join() === stored.map(({ item_page_id }) => item_page_id).join() &&
    pages.changed.every((page) => {
      const last = stored.find(({ item_page_id }) => item_page_id === page.item_page_id);
      return parts.every((part) => last?.[part] === page[part]);
    })
  );
}
