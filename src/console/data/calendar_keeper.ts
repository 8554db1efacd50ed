import { observable, runInAction } from "mobx";

/** Where somebody left a calendar, so that the way back shows the same days. */
export interface CalendarState {
  lastCalendarStartDate?: unknown;
  lastCalendarDate?: unknown;
  /** What is known of each day. */
  calendarData?: Record<string, unknown> | null;
}

/** The calendar of a class, a student or the like. Nothing happens to one that isn't kept. */
export abstract class CalendarKeeper {
  protected abstract calendarOf(id: string): CalendarState | null;

  getLastCalendarStartDate(id: string): unknown {
    return this.calendarOf(id)?.lastCalendarStartDate ?? null;
  }

  setLastCalendarStartDate(id: string, lastCalendarStartDate: unknown): void {
    this.#change(id, { lastCalendarStartDate });
  }

  getLastCalendarDate(id: string): unknown {
    return this.calendarOf(id)?.lastCalendarDate ?? null;
  }

  setLastCalendarDate(id: string, lastCalendarDate: unknown): void {
    this.#change(id, { lastCalendarDate });
  }

  /** The same record until the days are cleared. */
  getCalendarData(id: string): Record<string, unknown> | null {
    const calendar = this.calendarOf(id);
    if (!calendar) return null;
    if (!calendar.calendarData) this.#change(id, { calendarData: observable({}, {}, { deep: false }) });
    return calendar.calendarData!;
  }

  addCalendarData(id: string, days: Record<string, unknown>): void {
    const known = this.getCalendarData(id);
    if (known) runInAction(() => Object.assign(known, days));
  }

  clearCalendarData(id: string): void {
    this.#change(id, { calendarData: null });
  }

  #change(id: string, changes: CalendarState): void {
    const calendar = this.calendarOf(id);
    if (calendar) runInAction(() => Object.assign(calendar, changes));
  }
}
