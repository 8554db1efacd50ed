import { DAY } from "../days";
import { holdFile } from "../files/stored_files";
import type { Service } from "../service";

/**
 * From now on these are the files of the page, comment or post `heldBy`. What it showed before stays for a day, as
 * somebody else may be changing the same post and still have it.
 */
export function takeFiles(
  { db, now }: Service,
  item_id: string,
  held_by: string,
  files: (string | null | undefined)[],
): void {
  const names = files.filter((file) => typeof file === "string");
  const present = db.column("SELECT name FROM item_file WHERE item_id = @item_id AND held_by = @held_by", {
    item_id,
    held_by,
  });
  for (const name of present.filter((file) => !names.includes(file))) {
    db.remove("item_file", { item_id, held_by, name });
    db.put("unused_file", { name, remove_date: now() + DAY });
  }
  for (const name of names) {
    db.put("item_file", { item_id, held_by, name });
    holdFile(db, name);
  }
}
