import type { Activity, ActivityCollection } from "../../core/records/activity";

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

/** A section below the last activity begins nothing, so it takes the last one along. */
export function toOrder(rows: readonly OrderRow[]): { activities: Activity[]; sections: Section[] } {
  const activities = rows.flatMap((row) => ("activity" in row ? row.activity : []));
  let index = 0;
  const sections: Section[] = [];
  for (const row of rows) {
    if ("activity" in row) index++;
    else sections.push({ ...row.section, index: Math.min(index, Math.max(0, activities.length - 1)) });
  }
  return { activities, sections };
}

/** A new one stands first; a changed one keeps its place, whatever it is called now. */
export function withSection(rows: readonly OrderRow[], section: Section, replaced?: Section): OrderRow[] {
  if (!replaced) return [{ section }, ...rows];
  return rows.map((row) => ("section" in row && row.section === replaced ? { section } : row));
}
