/*
 * Finds a teachers' folder by its tag id, and the tag ids whose mark is set on an item.
 */
import { TEACHERS_FOLDERS } from "../../src/core/records/item";
import type { ItemRow } from "../access/posts";

export function teachersFolder(tagId: string) {
  return TEACHERS_FOLDERS.find(({ tag_id }) => tag_id === tagId);
}

export function teachersFoldersOf(item: ItemRow): string[] {
  return TEACHERS_FOLDERS.filter(({ mark }) => item[mark]).map(({ tag_id }) => tag_id);
}
