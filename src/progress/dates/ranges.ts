import { dayjs, today } from "../../strings";
import { toDay, type DateRange } from "../data/date_range";

/** How far one can look: back to the first day of the class, and ahead as far as activities are scheduled. */
export function boundsFor(classCreateDate: number): DateRange {
  return { start: toDay(classCreateDate * 1000), end: toDay(today().add(4, "week").endOf("month")) };
}

function isWholeMonthRange({ start, end }: DateRange): boolean {
  return start === toDay(dayjs(start).startOf("month")) && end === toDay(dayjs(start).endOf("month"));
}

/** In days. */
export function lengthOf({ start, end }: DateRange): number {
  // At noon, as some days have 23 or 25 hours.
  return dayjs(`${end}T12:00`).diff(dayjs(`${start}T12:00`), "day") + 1;
}

/** The range before (-1) or after (1): a whole month by months, any other by its length. Each end is cut at its bound. */
export function stepRange(range: DateRange, direction: 1 | -1, bounds: DateRange): DateRange {
  const month = dayjs(range.start).add(direction, "month");
  const days = direction * lengthOf(range);
  const next = isWholeMonthRange(range)
    ? { start: toDay(month), end: toDay(month.endOf("month")) }
    : { start: toDay(dayjs(range.start).add(days, "day")), end: toDay(dayjs(range.end).add(days, "day")) };
  return {
    start: next.start < bounds.start ? bounds.start : next.start,
    end: next.end > bounds.end ? bounds.end : next.end,
  };
}

/** Weeks begin as in the person's language. */
export function presets() {
  const whole = (unit: "week" | "month", ago: number): DateRange => {
    const date = today().subtract(ago, unit);
    return { start: toDay(date.startOf(unit)), end: toDay(date.endOf(unit)) };
  };
  return [
    { label: "dates:thisWeek", range: whole("week", 0) },
    { label: "dates:lastWeek", range: whole("week", 1) },
    { label: "dates:thisMonth", range: whole("month", 0) },
    { label: "dates:lastMonth", range: whole("month", 1) },
  ] as const;
}

export interface Picking {
  range: DateRange;
  /** The end that the next day is for. */
  end: "start" | "end";
}

/** A day before the start begins anew; the day after that ends the range. */
export function pickDay({ range, end }: Picking, day: string): Picking {
  return end === "start" || day < range.start
    ? { range: { start: day, end: day }, end: "end" }
    : { range: { start: range.start, end: day }, end: "start" };
}

/** The month on the right; the one before it stands on the left. */
export function firstMonths({ start, end }: DateRange, bounds: DateRange): string {
  const month = (day: string) => day.slice(0, 7);
  const after = (day: string) => toDay(dayjs(day).startOf("month").add(1, "month"));
  if (month(bounds.start) === month(end)) return after(end);
  if (month(end) < month(toDay(undefined))) return after(start);
  return toDay(dayjs(end).startOf("month"));
}
