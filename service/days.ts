import type { ApiRequest } from "./http/api";

/** Seconds of most days. */
export const DAY = 24 * 3600;
/** Seconds since 1970, which calendars can still name. */
const LATEST = 1e6 * DAY;
/** No zone's midnight lies within a quarter of an hour: what is counted by quarters can be summed up by anybody's days. */
const QUARTER = 900;

export const quarterOf = (column: string) => `CAST(floor(${column} / ${QUARTER}) AS INTEGER)`;

/** What a device tells of its clock. Without a name that we know, all days have the offset of now. */
interface Clock {
  zone?: string;
  /** Seconds east of UTC. */
  offset?: number;
  /** The languages of its browser, as the header lists them. */
  languages?: string;
}

/** Which day it is for somebody. Days have their number since 1970, whatever the clock did meanwhile. */
export class Days {
  readonly #format: Intl.DateTimeFormat;
  readonly #offset: number;
  /** How long after UTC's the last day that was looked up began. Most others do so, too. */
  #delay = 0;

  constructor(readonly clock: Clock = {}) {
    const { zone, offset = 0 } = clock;
    const isKnown = zone !== undefined && isTimeZone(zone);
    this.#offset = isKnown ? 0 : Math.min(Math.max(offset, -DAY), DAY);
    // Swedes write "2026-03-05".
    this.#format = new Intl.DateTimeFormat("sv", { timeZone: isKnown ? zone : "UTC" });
  }

  /** "2026-03-05" */
  dateOf(time: number): string {
    return this.#format.format(1000 * Math.min(Math.max(time + this.#offset, 0), LATEST));
  }

  /** "2026-03-05 14:30:00" */
  clockAt(time: number): string {
    return new Date(1000 * (time + this.#offset)).toLocaleString("sv", {
      timeZone: this.#format.resolvedOptions().timeZone,
    });
  }

  dayOf(time: number): number {
    return Date.parse(this.dateOf(time)) / 1000 / DAY;
  }

  /** "March 5, 2026", or "5 March 2026" for those who read it so. */
  wordsFor(time: number, dateStyle: "long" | "medium" = "long"): string {
    const english = englishFor(this.clock.languages);
    return new Date(this.dateOf(time)).toLocaleDateString(english, { dateStyle, timeZone: "UTC" });
  }

  /** "Thursday, March 5 at 2:30 PM" */
  momentFor(time: number): string {
    return new Date(1000 * (time + this.#offset)).toLocaleString(englishFor(this.clock.languages), {
      weekday: "long",
      month: "long",
      day: "numeric",
      hour: "numeric",
      minute: "2-digit",
      timeZone: this.#format.resolvedOptions().timeZone,
    });
  }

  /** The first second of a day, and that of the next one. */
  spanOf(day: number): { start: number; end: number } {
    return { start: this.#startOf(day), end: this.#startOf(day + 1) };
  }

  /** The same time on another day. Clocks change in the morning: it is as long before midnight. */
  onDay(time: number, day: number): number {
    return this.spanOf(day).end - (this.spanOf(this.dayOf(time)).end - time);
  }

  #startOf(number: number): number {
    const day = Math.min(Math.max(number, 0), LATEST / DAY);
    const usual = day * DAY + this.#delay;
    if (this.dayOf(usual) === day && this.dayOf(usual - QUARTER) === day - 1) return usual;
    // No clock is a whole day away from UTC.
    let [before, start] = [(day - 1) * DAY, (day + 1) * DAY];
    while (start - before > QUARTER) {
      const middle = before + QUARTER * Math.floor((start - before) / QUARTER / 2);
      if (this.dayOf(middle) < day) before = middle;
      else start = middle;
    }
    this.#delay = start - day * DAY;
    return start;
  }

  /** How many there are on each day. The rows come in order. */
  count(rows: readonly { quarter: number; count: number }[]): Map<number, number> {
    const counts = new Map<number, number>();
    let [day, end] = [0, -Infinity];
    for (const { quarter, count } of rows) {
      if (quarter * QUARTER >= end) {
        day = this.dayOf(quarter * QUARTER);
        end = this.#startOf(day + 1);
      }
      counts.set(day, (counts.get(day) ?? 0) + count);
    }
    return counts;
  }
}

/** Whoever reads another language has English months, too, but most put the day first. */
function englishFor(languages = "en"): string {
  const [english] = /^en(-[a-z]{2})?\b/i.exec(languages) ?? [];
  return english ?? (/^[a-z]/i.test(languages) ? "en-GB" : "en");
}

/** The days of whoever asks. */
export function daysOf({ parameters, context }: Pick<ApiRequest, "parameters" | "context">): Days {
  const minutes = parameters.number("utc_offset_minutes");
  const offset = minutes === undefined ? parameters.number("_tz_offset") : 60 * minutes;
  const languages = context.req.header("accept-language");
  return new Days({ zone: parameters.optionalText("_time_zone"), offset, languages });
}

export function isTimeZone(name: string): boolean {
  try {
    new Intl.DateTimeFormat("en", { timeZone: name });
    return true;
  } catch {
    return false;
  }
}
