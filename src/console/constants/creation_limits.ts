import { observable, runInAction } from "mobx";
import type { ObjectCreationLimits } from "../../core/records/dashboard";

const LIMITS = {
  MAX_STUDENTS_PER_CLASS: ["max_students_per_class", 150],
  MESSAGE_CHAR_LIMIT: ["message_character_limit", 5000],
  PROMPT_NAME_CHAR_LIMIT: ["prompt_name_character_limit", 500],
  PROMPT_TEXT_CHAR_LIMIT: ["prompt_text_character_limit", 1000],
  PROMPT_TEACHER_NOTES_CHAR_LIMIT: ["prompt_teacher_notes_character_limit", 1000],
  PROMPT_COLLECTION_NAME_CHAR_LIMIT: ["prompt_collection_name_character_limit", 100],
  PROMPT_COLLECTION_DESCRIPTION_CHAR_LIMIT: ["prompt_collection_description_character_limit", 300],
  PUBLIC_PROFILE_DISPLAY_NAME_CHAR_LIMIT: ["public_profile_display_name_character_limit", 100],
  PUBLIC_PROFILE_DESCRIPTION_CHAR_LIMIT: ["public_profile_description_character_limit", 150],
  MAX_NUM_ASSESSMENTS_PER_ITEM: ["max_num_assessments_per_item", 10],
} as const satisfies Record<string, [keyof ObjectCreationLimits, number]>;

type Limits = Record<keyof typeof LIMITS, number>;

function readLimits(given: Partial<ObjectCreationLimits>): Limits {
  const limits = Object.entries(LIMITS).map(([name, [key, usual]]) => [name, given[key] ?? usual]);
  return Object.fromEntries(limits) as Limits;
}

/** How much the current account may make. The service tells with each dashboard. */
export const OBJECT_CREATION_LIMITS: Readonly<Limits> = observable(readLimits({}));

/** A limit that the service leaves out is the usual one, not that of the account before. */
export function setObjectCreationLimits(given?: Partial<ObjectCreationLimits> | null): void {
  runInAction(() => Object.assign(OBJECT_CREATION_LIMITS, readLimits(given ?? {})));
}
