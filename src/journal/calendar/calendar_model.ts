import { computed, observable, observableRef } from "mobx";
import { dayjs, today } from "../../strings";
import { buildMonth, buildWeek, type CalendarCell, type DayCounts } from "./calendar_days";

export type Day = ReturnType<typeof dayjs>;

/** Into the day, so that a clock change can't make it the day before. */
const HOUR = 3600;

/** A month, or the week of an open day, with what there is on each day. */
export abstract class CalendarModel {
  abstract readonly counted: "item" | "activity";
  abstract readonly canGetPreviousMonth: boolean;
  abstract readonly canGetNextMonth: boolean;
  abstract readonly goToMonth: (month: Day) => void;
  abstract readonly goToDate: (cell: CalendarCell) => void;
  abstract readonly goToCalendar: () => void;

  /** The day that the address names. */
  readonly openDay: Day | null;
  @observableRef accessor month: Day;
  /** Nothing until they have come. */
  @observableRef accessor counts: DayCounts | null = null;
  @observable accessor isLoading = false;

  /** The beginning of the open day, in seconds since 1970. */
  constructor(timestamp?: string) {
    const day = dayjs((Number(timestamp) + HOUR) * 1000);
    // The address may hold anything.
    this.openDay = day.isValid() ? day : null;
    this.month = this.openDay ?? today();
  }

  @computed get weeks(): (CalendarCell | null)[][] {
    const counts = this.counts ?? {};
    return this.openDay ? [buildWeek(this.openDay, counts)] : buildMonth(this.month, counts);
  }
}
