/*
 * Keeps one calendar state per class id; the inherited getters and setters reach it through
 * `calendarOf`, which answers from a single cache.
 */
import { CalendarKeeper, type CalendarState } from "./calendar_keeper";
import { RecordCache } from "./record_cache";

/** The calendars of activities, by the class's id. */
class ActivityCalendars extends CalendarKeeper {
  readonly #calendars = new RecordCache<CalendarState>();

  /**
   * Never null here, so the setters of the base class find a record to change for whichever id
   * they get.
   */
  protected calendarOf(classId: string): CalendarState {
    return this.#calendars.ensure(classId);
  }
}

export const activityCalendars = new ActivityCalendars();
