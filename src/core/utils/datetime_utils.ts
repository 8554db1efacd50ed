import type { Dayjs } from "dayjs";
import { dayjs } from "../../strings/dates";

/** What is scheduled must lie this far ahead, so that it can still be sent. */
export const MINIMUM_MINUTES_IN_FUTURE = 6;

const MINUTES_IN_A_DAY = 1440;

/** The times of today, one every so many minutes. */
export function getTimeIncrements(stepInMinutes: number): Dayjs[] {
  const midnight = dayjs().startOf("day");
  return Array.from({ length: Math.ceil(MINUTES_IN_A_DAY / stepInMinutes) }, (_, index) => {
    const minutes = index * stepInMinutes;
    // Adding minutes would shift the list on the days when the clocks change.
    return midnight.hour(Math.floor(minutes / 60)).minute(minutes % 60);
  });
}

export function generateDatetime(date?: Dayjs | null, time?: Dayjs | null): Dayjs | undefined {
  if (!date?.isValid() || !time?.isValid()) return undefined;
  return date.hour(time.hour()).minute(time.minute()).second(time.second()).millisecond(time.millisecond());
}

const TIME = /^(\d{1,2})(?::?(\d{2}))?\s*(?:([ap])m?)?$/i;

/** Reads what people type as a time: "9:30 pm", "9:30pm", "21:30", "2130" or "21". */
export function parseTime(text: string): Dayjs {
  const [, hourText, minuteText = "0", half] = TIME.exec(text.trim()) ?? [];
  let hour = Number(hourText);
  const minute = Number(minuteText);
  if (half && hour <= 12) hour = (hour % 12) + (half.toLowerCase() === "p" ? 12 : 0);
  if (!(hour < 24 && minute < 60)) return dayjs(null);
  return dayjs().startOf("day").hour(hour).minute(minute);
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
