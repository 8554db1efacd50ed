import type { Dayjs } from "dayjs";
import { RecordCache } from "./record_cache";

/** How somebody left a calendar, so that the way back shows the same days. */
interface LeftCalendar {
  month?: Dayjs;
  /** How much there was on each day, and to whose posts that was narrowed. */
  counts?: Partial<Record<string, number>>;
  filter?: string;
  /** From there on there is something. */
  firstDay?: Dayjs;
}

/** Of posts, by the id of the class or student whose they are. */
export const journalCalendars = new RecordCache<LeftCalendar>();

/** By the id of the class. */
export const activityCalendars = new RecordCache<Pick<LeftCalendar, "month">>();
