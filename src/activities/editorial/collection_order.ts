import type { Activity, ActivityCollection } from "../../core/records/activity";
import { moveEntry } from "../../design/inputs/sortable";

export type Section = NonNullable<ActivityCollection["editorial_sections_json"]>["sections"][number];
export type OrderRow = { activity: Activity } | { section: Section };

/** Each section stands before the activity that it begins with. */
export function toRows(activities: readonly Activity[], sections: readonly Section[]): OrderRow[] {
  const rows = activities.flatMap((activity, place): OrderRow[] => [
    ...sections.filter(({ index }) => index === place).map((section) => ({ section })),
    { activity },
  ]);
  // One whose activity has gone would never be seen again.
  const lost = sections.filter(({ index }) => index < 0 || index >= activities.length);
  return [...rows, ...lost.map((section) => ({ section }))];
}

/** As it is stored. A section that has lost its activity takes the last one along. */
export function toOrder(rows: readonly OrderRow[]): { activities: Activity[]; sections: Section[] } {
  const activities = rows.flatMap((row) => ("activity" in row ? row.activity : []));
  const last = Math.max(0, activities.length - 1);
  const sections = rows.flatMap((row) =>
    "section" in row ? { ...row.section, index: Math.min(Math.max(0, row.section.index), last) } : [],
  );
  return { activities, sections };
}

/** Below the last activity a section would begin nothing: it goes back to its place, before one's eyes. */
export function withMove(rows: readonly OrderRow[], from: number, to: number): OrderRow[] {
  const moved = moveEntry(rows, from, to);
  const activities = moved.flatMap((row) => ("activity" in row ? row.activity : []));
  const sections = moved.flatMap((row, place) => {
    if ("activity" in row) return [];
    const before = moved.slice(0, place).filter((one) => "activity" in one).length;
    return { ...row.section, index: before < activities.length ? before : row.section.index };
  });
  return toRows(activities, sections);
}

/** A new one stands first; a changed one keeps its place, whatever it is called now. */
export function withSection(rows: readonly OrderRow[], section: Section, replaced?: Section): OrderRow[] {
  if (!replaced) return [{ section }, ...rows];
  const changed = { section: { ...section, index: replaced.index } };
  return rows.map((row) => ("section" in row && row.section === replaced ? changed : row));
}
