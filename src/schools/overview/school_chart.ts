/*
 * Keeps the range of days for a school's charts and loads the figures for it. `choose` takes a
 * changed date and, once both dates are there, updates `days`, tracks the change and reloads if
 * they are in order. `range` may have gaps while a field is empty, whereas `days` always holds two
 * dates.
 */
import { observableRef } from "mobx";
import type { Dayjs } from "dayjs";
import { tellError } from "../../console/alerts/or_tell";
import { get } from "../../core/api/request";
import type { SchoolStats } from "../../core/records/school_overview";
import { Loaded } from "../../core/store/loaded";
import { tell } from "../../design/dialogs/ask";
import { dayjs, today } from "../../strings";
import type { SchoolDashboard } from "../dashboard/school_dashboard";

/** Nothing was counted before. */
const FIRST_COUNTED = "2016-01-01";

/** What a school did between two days. */
export class SchoolChart {
  readonly stats = new Loaded(
    async () => {
      const { days } = this;
      const params = { org_id: this.dashboard.orgId, start_date: days.startDate, end_date: days.endDate };
      // Other days may be chosen by now, of which nothing has come.
      return { ...(await get<SchoolStats>("/api/org/stats", params)), days };
    },
    { whenNeeded: true, tell: tellError },
  );
  readonly last = today().subtract(1, "day");
  readonly first: Dayjs;
  /** As far as the fields hold days. */
  @observableRef accessor range: readonly (Dayjs | undefined)[];
  /** The last whole range. */
  days: { startDate: string; endDate: string };

  constructor(private readonly dashboard: SchoolDashboard) {
    const created = dayjs.unix(dashboard.org.create_date_timestamp ?? 0).startOf("day");
    // Neither before counting began nor after yesterday: a school created today gets yesterday as
    // its first day.
    this.first = dayjs.min(dayjs.max(created, dayjs(FIRST_COUNTED)), this.last);
    const start = dayjs.max(this.last.subtract(1, "month"), this.first);
    this.range = [start, this.last];
    this.days = toDays(start, this.last);
  }

  choose = (place: number, date: Date | null): void => {
    // `with` copies the array, as a change inside it would go unnoticed by observers of the
    // reference.
    this.range = this.range.with(place, date ? dayjs(date) : undefined);
    const [start, end] = this.range;
    // An emptied field leaves the last days and figures as they are.
    if (!start || !end) return;
    // Set even when the end precedes the start, in which case nothing is loaded for them.
    this.days = toDays(start, end);
    this.dashboard.track(`changed_stats_${place ? "end" : "start"}_date`, this.days);
    if (start.isAfter(end, "day")) void tell({ message: "Your end date cannot be before your start date." });
    else void this.stats.load();
  };
}

const toDays = (start: Dayjs, end: Dayjs) => ({
  startDate: start.format("YYYY-MM-DD"),
  endDate: end.format("YYYY-MM-DD"),
});
