import type { Dayjs } from "dayjs";
import { dayjs } from "../../strings/dates";

/** What is scheduled must lie this far ahead, so that it can still be sent. */
export const MINIMUM_MINUTES_IN_FUTURE = 6;

export function generateDatetime(date?: Dayjs | null, time?: Dayjs | null): Dayjs | undefined {
  if (!date?.isValid() || !time?.isValid()) return undefined;
  return date.hour(time.hour()).minute(time.minute()).second(time.second()).millisecond(time.millisecond());
}

/** Both records go out with tracking events. */
export function getDateProperties(value?: Dayjs | null) {
  if (!value?.isValid()) return { valid: false } as const;
  return {
    valid: true,
    localDay: value.date(),
    localMonth: value.month(),
    localYear: value.year(),
    localWeekday: value.format("dddd"),
  } as const;
}

export function getTimeProperties(value?: Dayjs | null) {
  if (!value?.isValid()) return { valid: false } as const;
  return { valid: true, localHour: value.hour(), localMinute: value.minute() } as const;
}

export function datetimeInFuture(value?: Dayjs | null): boolean {
  return value?.isAfter(dayjs().add(MINIMUM_MINUTES_IN_FUTURE, "minute")) ?? false;
}

/** GraphQL sends dates in UTC without saying so. */
export function gqlDateToLocal(text: string): Dayjs {
  return dayjs.utc(text).local();
}
