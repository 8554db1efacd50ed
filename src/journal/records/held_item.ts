import { observable, runInAction } from "mobx";
import type { ServerRequest } from "../../console/requests/server_request";
import type { RecordList } from "../../core/records/account";
import type { FeedEntry, ItemComment, ItemPageRecord, ItemRecord } from "../../core/records/item";

/** Text that can be shown in the reader's language. Then `text` holds the translation. */
export interface TranslatedText {
  text?: string;
  original_text?: string;
  showing_translation?: boolean;
}

export interface HeldComment extends ItemComment, TranslatedText {
  /** Approves or deletes it. */
  approveRequest?: ServerRequest;
  item?: ItemComment["item"];
}

export interface HeldPage extends ItemPageRecord {
  translated_caption?: string;
}

/**
 * A post as the page's screens hold it: one observable object, passed from screen to screen, so that a like in a
 * dialog shows in the feed behind it. What the screens note on it never goes to the service.
 */
export interface HeldItem extends Omit<ItemRecord, "comments" | "pages">, TranslatedText {
  comments: RecordList<HeldComment>;
  pages?: RecordList<HeldPage>;
  /** What somebody has begun to write. */
  newCommentText?: string;
  newPrivateNoteText?: string;
  /** Otherwise only the last five are kept. */
  showingAllComments?: boolean;
  /** Approves, sends back or deletes it. */
  approveRequest?: ServerRequest;
}

export type HeldEntry = { type: "item"; item: HeldItem } | { type: "comment"; comment: HeldComment };

/** Stays when the post's content comes anew. */
const NOTES = new Set<string>([
  "newCommentText",
  "newPrivateNoteText",
  "showingAllComments",
  "approveRequest",
]);

/** To be called once for each record, where the reply arrives: observable copies of one record know nothing of each other. */
export function holdItem(record: ItemRecord): HeldItem {
  return observable(record as HeldItem);
}

const keys = new WeakMap<HeldItem, string>();

/** Tells a record from the next one that comes of the same post: what belongs to the old one must go with it. */
export function recordKey(item: HeldItem): string {
  const key = keys.get(item) ?? crypto.randomUUID();
  keys.set(item, key);
  return key;
}

/** Kinds that this page doesn't know are left out. */
export function holdEntries(entries: readonly FeedEntry[]): HeldEntry[] {
  return entries.flatMap((entry): HeldEntry[] => {
    if (entry.type === "item") return [{ type: "item", item: holdItem(entry.item) }];
    return entry.type === "comment" ? [{ type: "comment", comment: observable(entry.comment) }] : [];
  });
}

export function entryId(entry: HeldEntry): string {
  return entry.type === "item" ? entry.item.item_id : entry.comment.comment_id;
}

/** Takes over the whole post as it is now. What the service no longer sends is gone. */
export function updateItem(item: HeldItem, record: ItemRecord): void {
  runInAction(() => {
    for (const name of Object.keys(item) as (keyof HeldItem)[]) {
      if (!(name in record) && !NOTES.has(name)) delete item[name];
    }
    Object.assign(item, record);
  });
}

/** Takes over all but the work and the words: replies to small changes know only the beginning of those. */
export function updateSummary(item: HeldItem, record: ItemRecord): void {
  const { pages, comments, text } = item;
  runInAction(() => Object.assign(item, record, { pages, comments, text }));
}
