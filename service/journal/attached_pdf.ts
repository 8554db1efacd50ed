import { featureFlags } from "../core/feature_flags";
import type { Service } from "../service";
import { takeFiles } from "./item_files";
import { changeItem, itemRow, type StoredAttachment } from "./items";

/** So many pages of a PDF the editor takes in, each as a picture to draw on. The rest stands in the document alone. */
export function drawablePages(service: Service): number {
  return Number(featureFlags(service)["max-pages-creative-tools"]);
}

/** Whoever has deleted a page of a post wants nobody to read it, and the whole document would still show it. */
export function dropPdfWithPages(service: Service, itemId: string): void {
  const { db } = service;
  const attachment = itemRow(db, itemId)!.attachment;
  const { pictures = [] } = JSON.parse(attachment ?? "{}") as StoredAttachment;
  const isOnPage = (name: string) =>
    db.has("SELECT 1 FROM item_file WHERE item_id = @itemId AND held_by != @itemId AND name = @name", {
      itemId,
      name,
    });
  if (pictures.every(isOnPage)) return;
  changeItem(db, itemId, { attachment: null, file_mime_type: null });
  takeFiles(service, itemId, itemId, []);
}
