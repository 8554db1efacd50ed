import type { Dayjs } from "dayjs";
import { dayjs, t, today } from "../../strings";

/** The first and the last day, as "YYYY-MM-DD". */
export interface DateRange {
  startDate: string;
  endDate: string;
}

export const AUDIT_DATE_FORMAT = "YYYY-MM-DD";
/** Days from the first to the last. */
export const AUDIT_MAX_RANGE_DAYS = 30;
const USUAL_DAYS = 7;

/** Without a range it is the last week. */
export function readDateRange({ startDate, endDate }: Partial<DateRange>): { start: Dayjs; end: Dayjs } {
  const read = (text?: string) => (text ? dayjs(text, AUDIT_DATE_FORMAT).startOf("day") : undefined);
  return { start: read(startDate) ?? today().subtract(USUAL_DAYS, "day"), end: read(endDate) ?? today() };
}

/** What is wrong with it, in words about the date that was changed last. */
export function dateRangeError(start: Dayjs, end: Dayjs, changed: "start" | "end"): string | undefined {
  if (start.isAfter(end)) {
    return changed === "start"
      ? t("messaging:audit.errors.startDateMustComeBeforeEndDate")
      : t("messaging:audit.errors.endDateMustComeAfterStartDate");
  }
  return start.add(AUDIT_MAX_RANGE_DAYS, "day").isBefore(end)
    ? t("messaging:audit.errors.maxDateRangeExceeded", { count: AUDIT_MAX_RANGE_DAYS + 1 })
    : undefined;
}

/** The moments at which it begins and ends here, as the service takes them. */
export function timesOf(range: DateRange): { startTime: string; endTime: string } {
  const { start, end } = readDateRange(range);
  return { startTime: start.format(), endTime: end.endOf("day").format() };
}
