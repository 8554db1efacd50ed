import { ItemType } from "../../../src/core/records/enums";
import type { CanvasUploadManifest, ItemUploadManifest } from "../../../src/core/records/item_upload";
import { isRecord, readJson } from "../../http/json_values";
import { pauseAfter } from "../../pauses";
import { unreadable, type Entries } from "./read_upload";

const POST_ID = /^(?:item\.)?([0-9a-f]{8}-[0-9a-f]{4}-[0-9a-f]{4}-[0-9a-f]{4}-[0-9a-f]{12})$/i;
const PAGE_ID = /^[\w.:-]{1,100}$/;
const MOST_PAGES = 100;
/** Bytes. */
const LARGEST_MANIFEST = 5_000_000;

/**
 * What the zip says of the post. The lists and records are there as promised; the single values in them are read with
 * `textOf` and the like, as they come from outside.
 */
export async function readManifest(entries: Entries): Promise<ItemUploadManifest> {
  const bytes = await entries.read("item.json", LARGEST_MANIFEST);
  const manifest = (await parse(bytes)) as Partial<CanvasUploadManifest> | null;
  if (!isRecord(manifest) || !isRecord(manifest.files)) throw unreadable();
  if (isCanvasUpload(manifest as ItemUploadManifest)) {
    const { sorted_item_page_ids: ids, pages } = manifest;
    if (!Array.isArray(ids) || !ids.length || ids.length > MOST_PAGES || !isRecord(pages)) throw unreadable();
    if (![...ids, ...Object.keys(pages)].every((id) => typeof id === "string" && PAGE_ID.test(id)))
      throw unreadable();
  }
  return manifest as ItemUploadManifest;
}

export function isCanvasUpload(manifest: ItemUploadManifest): manifest is CanvasUploadManifest {
  return manifest.item_primary_type === ItemType.COLLECTION;
}

/** The page chooses a bare UUID for a new post; stored posts say what they are. */
export function postId(value: unknown): string {
  const uuid = POST_ID.exec(String(value))?.[1];
  if (!uuid) throw unreadable();
  return `item.${uuid.toLowerCase()}`;
}

/** Others are answered in between, as a page may be megabytes. */
export async function parse(bytes: Buffer | undefined): Promise<unknown> {
  const text = bytes?.toString("utf8");
  await pauseAfter(bytes?.length);
  return text && readJson(text);
}
