/*
 * Two small lookups on fields of a post: whether its grade is on the class-code list, and which
 * title a dialog shows for its type.
 */
import { CLASS_CODE_GRADE_LEVELS } from "../../console/constants/grades";
import { ItemType } from "../../core/records/enums";

/** Notes of young classes look handwritten. */
export function isInClassCodeGrades(grade: string | undefined): boolean {
  return grade !== undefined && CLASS_CODE_GRADE_LEVELS.includes(grade);
}

const MODAL_TITLES: Partial<Record<string, string>> = {
  [ItemType.VIDEO]: "Kivora Video",
  [ItemType.PHOTO]: "Kivora Photo",
  [ItemType.ALBUM]: "Kivora Photo",
  [ItemType.DRAWING]: "Kivora Drawing",
};

export function getItemModalTitle(itemType: string): string {
  // A type without an entry above gets this title.
  return MODAL_TITLES[itemType] ?? "Kivora Post";
}
