import { createHash } from "node:crypto";
import type { ItemUploadManifest } from "../../../src/core/records/item_upload";
import type { Database } from "../../database/database";
import { idsIn } from "../../http/json_values";
import type { Session } from "../../rights";
import { itemRow, taggedPeople } from "../items";

/**
 * Where a class shares a device, another child may go on with a drawing that has arrived without anybody hearing of it.
 * What they hand in under their own name becomes a post of its own, always the same one. As long as the page stays open it
 * is one child, who has picked a wrong name first.
 */
export function idOnSharedDevice(
  db: Database,
  session: Session,
  { itemId, editId }: { itemId: string; editId?: string },
  manifest: ItemUploadManifest,
): string {
  if (session.kind !== "class" || session.personId) return itemId;
  if (editId && itemRow(db, itemId)?.edit_id === editId) return itemId;
  const people = idsIn(manifest.tagged_person_id_list);
  const former = taggedPeople(db, itemId);
  if (!former.length || !people.length || people.some((id) => former.includes(id))) return itemId;
  const hash = createHash("sha256").update([itemId, ...people.sort()].join(" "));
  return `item.${hash.digest("hex").replace(/^(.{8})(.{4})(.{4})(.{4})(.{12}).*/, "$1-$2-$3-$4-$5")}`;
}
