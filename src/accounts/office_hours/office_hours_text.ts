/*
 * Puts office hours into one translated line, or gives just the general title if there are none.
 */
import { OFFICE_DAYS } from "../../console/constants/calendar_names";
import type { OfficeHoursRecord } from "../../core/records/account_settings";
import { dayjs, t } from "../../strings";

/** "Office Hours (8:30 AM - 3:00 PM; Mon, Tue)". */
export function officeHoursText(hours: OfficeHoursRecord | null | undefined): string {
  if (!hours) return t("teacherOfficeHours:officeHoursTitle");
  // `toSorted` works on a copy, so the record keeps its order: [3,1] is read as 1, 3. A number
  // without a name becomes an empty list, which `flatMap` drops.
  const days = hours.active_days
    .toSorted((first, second) => first - second)
    .flatMap((day) => OFFICE_DAYS[day] ?? [])
    .map((day) => t(`calendar:dayOfWeek.${day}.short`));
  return t("teacherOfficeHours:officeHoursOnRow", {
    startTime: dayjs(hours.start_time, "HH:mm"),
    endTime: dayjs(hours.end_time, "HH:mm"),
    activeDays: days.join(", "),
  });
}
