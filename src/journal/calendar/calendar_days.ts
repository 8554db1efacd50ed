import type { CalendarDayCount } from "../../core/records/item";
import { dayjs } from "../../strings";

type Day = ReturnType<typeof dayjs>;

/** A place in the grid. Those outside the month on show are empty. */
export interface CalendarCell {
  /** Of the month. */
  date: number;
  day: Day;
  count: number;
}

export type DayCounts = Partial<Record<string, number>>;

/** The month counts from 0, so that January the first of 2024 is "0-1-2024". */
function dayKey(day: Day): string {
  return `${day.month()}-${day.date()}-${day.year()}`;
}

/** The service names a calendar day by its midnight in UTC, wherever the reader is. */
export function localDay({ timestamp }: CalendarDayCount): Day {
  const named = new Date(timestamp * 1000);
  return dayjs(new Date(named.getUTCFullYear(), named.getUTCMonth(), named.getUTCDate()));
}

export function readCounts(counts: readonly CalendarDayCount[]): DayCounts {
  return Object.fromEntries(counts.map((entry) => [dayKey(localDay(entry)), entry.count]));
}

/** The weeks of a month, Sunday first. */
export function buildMonth(month: Day, counts: DayCounts): (CalendarCell | null)[][] {
  const first = month.startOf("month");
  const weeks = Math.ceil((first.day() + month.daysInMonth()) / 7);
  return Array.from({ length: weeks }, (_, week) => buildWeek(first.add(week, "week"), counts, month));
}

/** The week around a day, as far as it lies in one month. */
export function buildWeek(day: Day, counts: DayCounts, month = day): (CalendarCell | null)[] {
  const sunday = day.subtract(day.day(), "day");
  return Array.from({ length: 7 }, (_, index) => {
    const each = sunday.add(index, "day");
    if (!each.isSame(month, "month")) return null;
    return { date: each.date(), day: each, count: counts[dayKey(each)] ?? 0 };
  });
}
