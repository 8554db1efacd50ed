import { ACTIVITY_FIELDS, WRITTEN_FIELDS } from "../../core/records/activity_fields";
import type { EditedActivity } from "../requests";

/** What somebody thinks about and writes, draws or speaks. Colleagues may be at it, too. */
export const FIELDS = [...WRITTEN_FIELDS, "audio_instructions_url"] as const;

type MadeField = (typeof FIELDS)[number];
/** Nothing counts as an empty text. */
export type Written = Record<MadeField, string>;

export function writtenIn(activity: EditedActivity): Written {
  return Object.fromEntries(FIELDS.map((field) => [field, activity[field] ?? ""])) as Written;
}

/** With its label. */
export function readable(field: MadeField, written: Written): [label: string, text: string] {
  const { kind, label } =
    field === "audio_instructions_url"
      ? { kind: "voice", label: "Voice Instructions" }
      : ACTIVITY_FIELDS[field];
  return [label, kind === "words" || !written[field] ? written[field] : "another one"];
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
  const isMine = (field: MadeField) => mine[field] !== former[field];
  return { theirsAlone: changed.filter((field) => !isMine(field)), both: changed.filter(isMine) };
}
