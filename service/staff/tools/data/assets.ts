/*
 * Tells staff which records show a stored file, or which files a record shows, and overwrites a
 * file that has to disappear. `held_file` links files to their holders, and `HOLDERS` serves to
 * find the field in which a name stands. Both entry points report a file through `storedAsset`,
 * which asks the disk whether it is still there. Overwriting changes the disk but neither
 * `stored_file` nor the records, so they go on naming the file.
 */
import { stat, unlink, writeFile } from "node:fs/promises";
import {
  MOST_REFERENCES,
  type AssetReference,
  type AssetReply,
  type AssetUse,
  type AssetUses,
  type StoredAsset,
} from "../../../../src/core/records/staff_data";
import type { Database } from "../../../database/database";
import { isScalable } from "../../../files/file_types";
import { fileNameIn, fileUrl, pathOf } from "../../../files/stored_files";
import { gone } from "../../../http/errors";
import type { Service } from "../../../service";
import { noteDeed } from "../../../core/deeds";
import type { StaffRequest } from "../../rights";

const ENGINEERING = "engineering@kivora.test";

/** What shows stored files, each with the query for one of it. */
const HOLDERS = {
  item: "SELECT * FROM item WHERE item_id = @id",
  item_page: "SELECT * FROM item_page WHERE item_page_id = @id AND item_id = @itemId",
  item_comment: "SELECT * FROM item_comment WHERE comment_id = @id",
  private_note: "SELECT * FROM private_note WHERE private_note_id = @id",
  activity: "SELECT * FROM activity WHERE prompt_id = @id",
  activity_collection: "SELECT * FROM activity_collection WHERE prompt_collection_id = @id",
  person: "SELECT * FROM person WHERE person_id = @id",
  class: "SELECT * FROM class WHERE class_id = @id",
  blog: "SELECT * FROM blog WHERE blog_id = @id",
};

/** The field of a record in which the file stands, be it alone or within JSON. */
function fieldWith(db: Database, name: string, id: string, itemId?: string): string {
  // The holder's kind is not known from its id, so each table is tried in turn until a record has
  // the name in one of its values. Values are searched as text, which also finds a name inside
  // JSON.
  for (const sql of Object.values(HOLDERS)) {
    const row = db.get<Record<string, unknown>>(sql, { id, itemId });
    const field = Object.entries(row ?? {}).find(([, value]) => String(value).includes(name));
    if (field) return field[0];
  }
  return "file";
}

function referencesTo(db: Database, name: string, exceptFor?: string): AssetReference[] {
  // One row more than the limit is read, because `exceptFor` may be among them: with a limit of
  // 10, 11 rows less that one still give 10. Grouping names each holder once, even if it holds the
  // file for several items.
  return db
    .all<{ id: string; item_id: string | null }>(
      `SELECT held_by AS id, min(item_id) AS item_id FROM held_file WHERE name = @name
       GROUP BY held_by LIMIT ${MOST_REFERENCES + 1}`,
      { name },
    )
    .filter(({ id }) => id !== exceptFor)
    .slice(0, MOST_REFERENCES)
    .map(({ id, item_id }) => ({ obj_id: id, field: fieldWith(db, name, id, item_id ?? undefined) }));
}

function useOf(service: Service, name: string, holderId?: string, itemId?: string): AssetUse {
  const url = fileUrl(service, name);
  // Without a holder the spread adds nothing, and the reply has no `field_name`.
  return {
    ...(holderId && { field_name: fieldWith(service.db, name, holderId, itemId) }),
    // Under an address of its own: the browser may still hold what was there before it was overwritten.
    imaging_url: `${url}?w=1000&cached=no`,
    asset_url: `${url}?cached=no`,
    all_other_references: referencesTo(service.db, name, holderId),
  };
}

async function storedAsset(service: Service, name: string): Promise<StoredAsset> {
  // Any failure of `stat` counts as a missing file.
  const exists = await stat(pathOf(service, name)).then(
    () => true,
    () => false,
  );
  return { asset_id: name, does_s3_file_exist: exists, ...useOf(service, name) };
}

/** All files that a record shows, or all records that show a file. */
export async function assetInfo({ service, db, parameters }: StaffRequest): Promise<AssetReply> {
  const typed = parameters.text("objectOrAssetId").trim();
  // What was typed is taken for a file if a file name can be found in it, otherwise for the id of
  // a record.
  const name = fileNameIn(typed);
  if (name) {
    const isKnown = db.has("SELECT 1 FROM stored_file WHERE name = @name", { name });
    return isKnown
      ? { data: { reference_data: await storedAsset(service, name) } }
      : { error: `Kivora has never stored a file "${name}".` };
  }
  // `UNION` gives a row once even if it matches both as holder and as item.
  const held = db.all<{ name: string; held_by: string; item_id: string | null }>(
    `SELECT * FROM held_file WHERE held_by = @typed
     UNION SELECT * FROM held_file WHERE item_id = @typed`,
    { typed },
  );
  // The query for pages needs an `itemId` besides the id, so it is left out here. A record that is
  // known but shows no files gets an empty reply, not an error.
  const isKnown = Object.entries(HOLDERS).some(
    ([holder, sql]) => holder !== "item_page" && db.has(sql, { id: typed }),
  );
  if (!held.length && !isKnown) return { error: `Kivora knows nothing by "${typed}".` };
  const object_references: AssetUses = {};
  const item_page_references: Record<string, AssetUses> = {};
  for (const { name: file, held_by, item_id } of held) {
    // Icons of ours are no stored files.
    if (!file || !fileNameIn(file)) continue;
    const uses = held_by === typed ? object_references : (item_page_references[held_by] ??= {});
    uses[file] = useOf(service, file, held_by, item_id ?? undefined);
  }
  return { data: { object_references, item_page_references } };
}

/** For what nobody may see any more. Its address stays, as others may hold it. */
export async function overwriteAsset(request: StaffRequest): Promise<AssetReply> {
  const { service, db, parameters, session } = request;
  const name = fileNameIn(parameters.text("assetId").trim());
  if (!name || !db.has("SELECT 1 FROM stored_file WHERE name = @name", { name })) {
    throw gone("There is no such asset.");
  }
  const path = pathOf(service, name);
  // Has to come before the writing, as `writeFile` would create a missing file anew. A file that
  // was unlinked earlier still has its row in `stored_file` and is stopped here.
  await stat(path).catch(() => {
    throw gone("This asset is gone already.");
  });
  // Only scalable files get a picture in their place; any other is deleted, and the reply then
  // says that it does not exist.
  if (isScalable(name)) await writeFile(path, await blankPicture(name));
  else await unlink(path);
  // Deed and mail come after the change on disk, so a failed write leaves neither.
  noteDeed(request, name, "overwritten");
  service.outbox.send({
    to: ENGINEERING,
    subject: "A stored asset was overwritten",
    text: `${session.personId} has overwritten ${name}.`,
  });
  return { data: { reference_data: await storedAsset(service, name) } };
}

/** Journals stay whole with a grey picture in its place. */
async function blankPicture(name: string): Promise<Buffer> {
  // Loaded here, so `sharp` is not needed until a picture is overwritten.
  const { default: sharp } = await import("sharp");
  const picture = sharp({ create: { width: 400, height: 300, channels: 3, background: "#d5d9de" } });
  // The new content has to suit the ending, which stays: "x.jpg" gives "jpg" and so "jpeg". This
  // relies on a single dot in the name.
  const format = name.split(".")[1]!.replace("jpg", "jpeg") as "jpeg" | "png" | "gif" | "webp";
  return picture.toFormat(format).toBuffer();
}
