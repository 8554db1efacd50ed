import { dayjs } from "../../strings";

const LONGEST_DAY_AGO_HOURS = 36;

/** "2 days ago" is never yesterday: the headings of the list count days as calendars do. */
export function timeAgo(timestamp: number): string {
  const [date, now] = [dayjs(timestamp * 1000), dayjs()];
  if (now.diff(date, "hour") < LONGEST_DAY_AGO_HOURS) return date.from(now);
  return date.startOf("day").from(now.startOf("day"));
}
