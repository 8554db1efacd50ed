import { MODEL_TYPE_PLURALS } from "../../console/constants/school_tables";
import type { BulkUpdateModelType } from "../../core/records/bulk_update";

const PLURALS: Record<BulkUpdateModelType, string> = {
  ...MODEL_TYPE_PLURALS,
  lesson_restrictions: "Lesson Restrictions",
};

/** What a file's records are called: "students". */
export function pluralOf(type: BulkUpdateModelType): string {
  return PLURALS[type];
}

/** "Students" and "Lesson restrictions", as the files are named. */
export function capitalized(text: string): string {
  return text[0]!.toUpperCase() + text.slice(1).toLowerCase();
}
