import { dayjs } from "../../strings";

/** Two days of the calendar as "2026-03-09", both included. Without a time of day no range is ever an hour short. */
export interface DateRange {
  readonly start: string;
  readonly end: string;
}

export const toDay = (date: Parameters<typeof dayjs>[0]): string => dayjs(date).format("YYYY-MM-DD");

/** From Sunday to Saturday, whatever the first weekday of the language is. */
export function weekOf(date: Parameters<typeof dayjs>[0]): DateRange {
  return { start: toDay(dayjs(date).day(0)), end: toDay(dayjs(date).day(6)) };
}

/** Seconds since 1970: from the first moment of the first day to the last second of the last one. */
export function rangeParams({ start, end }: DateRange): { start_date: number; end_date: number } {
  return { start_date: dayjs(start).startOf("day").unix(), end_date: dayjs(end).endOf("day").unix() };
}
