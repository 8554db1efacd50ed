import type { EditedActivity } from "../requests";

/** What somebody thinks about and writes, or draws, by its name on the page. Colleagues may be at it, too. */
export const WRITTEN_FIELDS = {
  name: "Activity Name",
  text: "Student Instructions",
  teacher_notes: "Teacher Notes",
  example_item_id: "Example",
  template_item_id: "Template",
  audio_instructions_url: "Voice Instructions",
} as const satisfies Partial<Record<keyof EditedActivity, string>>;

export type WrittenField = keyof typeof WRITTEN_FIELDS;
/** Nothing counts as an empty text. */
export type Written = Record<WrittenField, string>;

export const FIELDS = Object.keys(WRITTEN_FIELDS) as WrittenField[];

export function writtenIn(activity: EditedActivity): Written {
  return Object.fromEntries(FIELDS.map((field) => [field, activity[field] ?? ""])) as Written;
}

/** With its label. */
export function readable(field: WrittenField, written: Written): [label: string, text: string] {
  const isWords = !written[field] || !/_(id|url)$/.test(field);
  return [WRITTEN_FIELDS[field], isWords ? written[field] : "another one"];
}

interface Versions {
  /** What both began with. */
  former: Written;
  mine: Written;
  theirs: Written;
}

/** Where only a colleague has written since, and where both have. */
export function compareVersions({ former, mine, theirs }: Versions) {
  const changed = FIELDS.filter((field) => ![former[field], mine[field]].includes(theirs[field]));
  const isMine = (field: WrittenField) => mine[field] !== former[field];
  return { theirsAlone: changed.filter((field) => !isMine(field)), both: changed.filter(isMine) };
}
