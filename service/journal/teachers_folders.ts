import { TEACHER_PRIVATE_FOLDER } from "../../src/core/records/item";
import type { ClassFolder } from "../../src/core/records/school";
import type { ItemRow } from "../access/posts";

interface TeachersFolder extends Omit<ClassFolder, "count"> {
  /** The mark on a post that stands in it. */
  mark: "is_private";
}

/** What every class has for its teachers alone: nobody else may put posts there, see the folder or ask what is in it. */
export const TEACHERS_FOLDERS: readonly TeachersFolder[] = [
  { ...TEACHER_PRIVATE_FOLDER, mark: "is_private" },
];

export function teachersFolder(tagId: string): TeachersFolder | undefined {
  return TEACHERS_FOLDERS.find(({ tag_id }) => tag_id === tagId);
}

export function teachersFoldersOf(item: ItemRow): string[] {
  return TEACHERS_FOLDERS.filter(({ mark }) => item[mark]).map(({ tag_id }) => tag_id);
}
