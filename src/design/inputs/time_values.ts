import { dayjs, today } from "../../strings";
import { withLatinDigits } from "./latin_digits";

/** A time of today with the words that show it: some languages' words can't be read back. */
export interface TimeEntry {
  time: Date;
  text: string;
}

export function toEntry(time: Date): TimeEntry {
  return { time, text: dayjs(time).format("LT") };
}

/** Every so many minutes from the start of the day, and only what is later than `minTime`. */
export function offeredTimes(timeIncrement: number, minTime?: Date | null): TimeEntry[] {
  const midnight = today();
  return Array.from({ length: Math.floor(1440 / timeIncrement) }, (_, index) => {
    const minutes = index * timeIncrement;
    // By the clock: where summer time begins, a day has fewer minutes.
    return midnight
      .hour(Math.floor(minutes / 60))
      .minute(minutes % 60)
      .toDate();
  })
    .filter((time) => !minTime || time > minTime)
    .map(toEntry);
}

/** Puts a time that isn't offered where it belongs in the day. */
export function withCurrentTime(entries: TimeEntry[], time: Date | null | undefined): TimeEntry[] {
  if (!time || !isValidTime(time)) return entries;
  const current = toEntry(time);
  if (entries.some(({ text }) => text === current.text)) return entries;
  const later = entries.findIndex((entry) => minuteOfDay(entry.time) > minuteOfDay(time));
  return later < 0 ? [...entries, current] : entries.toSpliced(later, 0, current);
}

/**
 * Reads "3:30 PM", "3.30pm", "3 30 p", "15:30", "15h30", "1530" and "15", and what we show in the reader's own language, as a
 * time of today. An invalid date means none of these.
 */
export function parseTime(typed: string): Date {
  const text = withLatinDigits(typed).trim().toLowerCase();
  const parts = /^(\d{1,2}?)(?:\s*[:.h ]?\s*(\d{2}))?\s*(?:h|([ap])\.?(?:m\.?)?)?$/.exec(text);
  if (!parts) return findShown(text);
  const [, hourText, minuteText = "0", half] = parts;
  let hour = Number(hourText);
  const minute = Number(minuteText);
  if (hour > 23 || minute > 59) return new Date(NaN);
  if (half === "p" && hour < 12) hour += 12;
  if (half === "a" && hour === 12) hour = 0;
  return today().hour(hour).minute(minute).toDate();
}

/** "오후 3:45": what other languages call the halves of the day is known only from what we show. */
function findShown(text: string): Date {
  const [hour = NaN, minute = NaN] = text.match(/\d+/g)?.map(Number) ?? [];
  const both = [hour % 12, (hour % 12) + 12].map((one) => today().hour(one).minute(minute).toDate());
  return both.find((time) => isValidTime(time) && toEntry(time).text.toLowerCase() === text) ?? new Date(NaN);
}

export function isValidTime(time: Date): boolean {
  return !Number.isNaN(time.getTime());
}

export function minuteOfDay(time: Date): number {
  return time.getHours() * 60 + time.getMinutes();
}

/** What tracking tells of a time. */
export function timeProperties(time: Date) {
  if (!isValidTime(time)) return { valid: false };
  return { valid: true, localHour: time.getHours(), localMinute: time.getMinutes() };
}
