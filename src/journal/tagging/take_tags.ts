import { runInAction } from "mobx";
import type { ItemRecord } from "../../core/records/item";
import type { HeldItem } from "../records/held_item";

/** Brings a post up to date after its tags have changed. Of the content, the reply knows only the beginning. */
export function takeTags(item: HeldItem, record: ItemRecord): void {
  const { pages, comments, text } = item;
  runInAction(() => Object.assign(item, record, { pages, comments, text }));
}
