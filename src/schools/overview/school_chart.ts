import { observableRef, runInAction } from "mobx";
import type { Dayjs } from "dayjs";
import { andTell } from "../../console/alerts/or_tell";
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
      return { ...(await andTell(get<SchoolStats>("/api/org/stats", params))), days };
    },
    { whenNeeded: true },
  );
  readonly last = today().subtract(1, "day");
  readonly first: Dayjs;
  @observableRef accessor range: readonly [start: Dayjs, end: Dayjs];

  constructor(private readonly dashboard: SchoolDashboard) {
    const created = dayjs.unix(dashboard.org.create_date_timestamp ?? 0).startOf("day");
    this.first = dayjs.min(dayjs.max(created, dayjs(FIRST_COUNTED)), this.last);
    this.range = [dayjs.max(this.last.subtract(1, "month"), this.first), this.last];
  }

  get days() {
    const [startDate, endDate] = this.range.map((day) => day.format("YYYY-MM-DD"));
    return { startDate, endDate };
  }

  choose = (place: 0 | 1, date: Date): void => {
    runInAction(() => (this.range = this.range.with(place, dayjs(date)) as unknown as [Dayjs, Dayjs]));
    this.dashboard.track(`changed_stats_${place ? "end" : "start"}_date`, this.days);
    const [start, end] = this.range;
    if (start.isAfter(end, "day")) void tell({ message: "Your end date cannot be before your start date." });
    else void this.stats.load();
  };
}
