import type { ObjectCreationLimits } from "./creation_limits";

/**
 * People write "words" and draw "posts", which have a name on the page: two may be at them at the same time. A "list" holds
 * the ids of what they have chosen, where others may add some, too. All else is a "choice".
 */
type Field =
  | { kind: "words"; label: string; limit: keyof ObjectCreationLimits }
  | { kind: "post"; label: string }
  | { kind: "list" | "choice" };

/** What teachers can change of an activity, in the order in which it is sent. */
export const ACTIVITY_FIELDS = {
  name: { kind: "words", label: "Activity Name", limit: "prompt_name_character_limit" },
  scheduled_publish_date: { kind: "choice" },
  /** What students are to do. */
  text: { kind: "words", label: "Student Instructions", limit: "prompt_text_character_limit" },
  example_item_id: { kind: "post", label: "Example" },
  template_item_id: { kind: "post", label: "Template" },
  assignee_ids: { kind: "list" },
  assigned_to_entire_class: { kind: "choice" },
  skill_ids: { kind: "list" },
  folder_ids: { kind: "list" },
  is_draft: { kind: "choice" },
  grade_levels: { kind: "choice" },
  display_keywords: { kind: "choice" },
  library_audiences: { kind: "choice" },
  delete_audio_instructions: { kind: "choice" },
  audio_duration: { kind: "choice" },
  audio_format: { kind: "choice" },
  /** Students don't see them. */
  teacher_notes: { kind: "words", label: "Teacher Notes", limit: "prompt_teacher_notes_character_limit" },
} as const satisfies Record<string, Field>;

type Fields = typeof ACTIVITY_FIELDS;
export type FieldOfKind<Kind extends Field["kind"]> = {
  [Name in keyof Fields]: Fields[Name]["kind"] extends Kind ? Name : never;
}[keyof Fields];

export type WordField = FieldOfKind<"words">;
export type WrittenField = FieldOfKind<"words" | "post">;

const fieldsOfKind = <Kind extends Field["kind"]>(...kinds: Kind[]) =>
  (Object.keys(ACTIVITY_FIELDS) as (keyof Fields)[]).filter((name) =>
    (kinds as string[]).includes(ACTIVITY_FIELDS[name].kind),
  ) as FieldOfKind<Kind>[];

export const WORD_FIELDS = fieldsOfKind("words");
export const WRITTEN_FIELDS = fieldsOfKind("words", "post");
export const CHOSEN_LISTS = fieldsOfKind("list");

/** How many characters there is room for. */
export const longestWords = (limits: ObjectCreationLimits) =>
  Object.fromEntries(WORD_FIELDS.map((name) => [name, limits[ACTIVITY_FIELDS[name].limit]])) as Record<
    WordField,
    number
  >;
