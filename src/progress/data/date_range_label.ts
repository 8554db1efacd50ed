import { dayjs, isDayFirst, t, today } from "../../strings";
import type { DateRange } from "./date_range";

/** As short as it can be: "Jan 3–9" within a month of this year. */
export function formatDateRangeLabel({ start, end }: DateRange): string {
  const [startDate, endDate] = [dayjs(start), dayjs(end)];
  const isThisYear = startDate.isSame(today(), "year");
  const values = { startDate, endDate };
  if (startDate.isSame(endDate, "day")) {
    return t(isThisYear ? "dates:shortMonthAndDay" : "dates:shortMonthDayAndYear", { date: startDate });
  }
  // "3 Jan–9" would read as the ninth of any month.
  if (startDate.isSame(endDate, "month") && !isDayFirst()) {
    return t(
      isThisYear ? "dates:dateRangeSameMonthInCurrentYear" : "dates:dateRangeSameMonthNotInCurrentYear",
      values,
    );
  }
  if (startDate.isSame(endDate, "year")) {
    return t(
      isThisYear ? "dates:dateRangeSameYearInCurrentYear" : "dates:dateRangeSameYearNotInCurrentYear",
      values,
    );
  }
  return t("dates:dateRangeAcrossDifferentYears", values);
}
