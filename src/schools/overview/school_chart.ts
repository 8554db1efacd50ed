import { observable, observableRef, runInAction } from "mobx";
import type { Dayjs } from "dayjs";
import { orTell } from "../../console/alerts/or_tell";
import { get } from "../../core/api/request";
import type { SchoolStats } from "../../core/records/school_overview";
import { LatestOnly } from "../../core/utils/latest_only";
import { tell } from "../../design/dialogs/ask";
import { dayjs } from "../../strings";
import type { SchoolDashboard } from "../dashboard/school_dashboard";

export const DATE_FORMAT = "YYYY-MM-DD";
/** Nothing was counted before. */
const FIRST_COUNTED = "2016-01-01";

/** What a school did between two days. */
export class SchoolChart {
  @observableRef accessor stats: SchoolStats | undefined;
  @observable accessor isLoading = false;
  readonly last = dayjs().subtract(1, "day").startOf("day");
  readonly first: Dayjs;
  @observableRef accessor range: readonly [start: Dayjs, end: Dayjs];
  readonly #loads = new LatestOnly();

  constructor(private readonly dashboard: SchoolDashboard) {
    const created = dayjs.unix(dashboard.org.create_date_timestamp ?? 0).startOf("day");
    this.first = dayjs.min(dayjs.max(created, dayjs(FIRST_COUNTED)), this.last);
    this.range = [dayjs.max(this.last.subtract(1, "month"), this.first), this.last];
    void this.#load();
  }

  choose = (place: 0 | 1, date: Date): void => {
    runInAction(() => (this.range = this.range.with(place, dayjs(date)) as unknown as [Dayjs, Dayjs]));
    const [startDate, endDate] = this.range.map((day) => day.format(DATE_FORMAT));
    this.dashboard.track(`changed_stats_${place ? "end" : "start"}_date`, { startDate, endDate });
    void this.#load();
  };

  async #load(): Promise<void> {
    const [start, end] = this.range;
    if (start.isAfter(end, "day")) {
      void tell({ message: "Your end date cannot be before your start date." });
      return;
    }
    const isLatest = this.#loads.start();
    runInAction(() => (this.isLoading = true));
    const stats = await orTell(
      get<SchoolStats>("/api/org/stats", {
        org_id: this.dashboard.orgId,
        start_date: start.format(DATE_FORMAT),
        end_date: end.format(DATE_FORMAT),
      }),
    );
    if (!isLatest()) return;
    runInAction(() => {
      this.isLoading = false;
      this.stats = stats ?? this.stats;
    });
  }
}
