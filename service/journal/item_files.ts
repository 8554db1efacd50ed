import { holdFile } from "../files/stored_files";
import { keepForADay } from "../files/unused_files";
import { overtaken, type ServiceError } from "../http/errors";
import type { Service } from "../service";

/**
 * From now on these are the files of the page, comment or post `heldBy`. What it showed before stays for a day, as
 * somebody else may be changing the same post and still have it.
 */
export function takeFiles(
  service: Service,
  item_id: string,
  held_by: string,
  files: (string | null | undefined)[],
): void {
  const { db } = service;
  const names = files.filter((file) => typeof file === "string");
  const present = db.column("SELECT name FROM item_file WHERE item_id = @item_id AND held_by = @held_by", {
    item_id,
    held_by,
  });
  for (const name of present.filter((file) => !names.includes(file))) {
    db.remove("item_file", { item_id, held_by, name });
    keepForADay(service, name);
  }
  for (const name of names.filter((file) => !present.includes(file))) {
    // It may have been cleared away since the post was looked at.
    if (!db.has("SELECT 1 FROM stored_file WHERE name = @name", { name })) throw missingFile();
    db.put("item_file", { item_id, held_by, name });
    holdFile(db, name);
  }
}

/**
 * Removes a template, or the activity around it. Its files stay for a day, too: on the device of a class a child may have begun
 * an answer that shows them.
 */
export function keepFilesAfter(service: Service, item_id: string | null, remove: () => void): void {
  const { db } = service;
  db.transaction(() => {
    const names = db.column("SELECT name FROM item_file WHERE item_id = @item_id", { item_id });
    remove();
    for (const name of names) keepForADay(service, name);
  });
}

export function missingFile(): ServiceError {
  return overtaken(
    "A picture or recording of this post is missing.",
    "Please wait until everything is uploaded, and try again.",
  );
}
