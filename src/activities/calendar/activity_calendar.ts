/*
 * Feeds the calendar of one class with the number of activities on the days of a month and, if a
 * day is open, with the paged list of that day. Call start() when the calendar is shown, and the
 * function it returns when it goes. Leafing to another month changes this object and reloads the
 * counts, whereas opening or closing a day navigates to another path. The month is noted per class
 * in activityCalendars, where a calendar created later without an open day finds it again.
 */
import { reaction, runInAction } from "mobx";
import { orTell } from "../../console/alerts/or_tell";
import { activities } from "../../console/data/activities";
import { activityCalendars } from "../../console/data/calendars";
import { classDataManager } from "../../console/data/class_data_manager";
import { navService } from "../../console/navigation/nav_service";
import { accountStore } from "../../core/account/account_store";
import { get } from "../../core/api/request";
import type { RecordList } from "../../core/records/account";
import type { Activity } from "../../core/records/activity";
import type { CalendarDayCount } from "../../core/records/item";
import { CalendarModel, readCounts, type CalendarCell, type Day } from "../../journal";
import { PagedList } from "../../console/data/paged_list";
import { dayjs, today } from "../../strings";
import { takePage, type FeedReply } from "../requests";

/** What a class has got to do on each day, and what its teacher has planned for the months ahead. */
export class ActivityCalendar extends CalendarModel {
  readonly counted = "activity";

  /** Of the open day. */
  readonly list = new PagedList<Activity>({
    idOf: ({ prompt_id }) => prompt_id,
    // Takes a deleted activity out of the list without asking the service again.
    isListed: ({ prompt_id }) => !activities.deleted.has(prompt_id),
    // start() asks for items only when a day is open, and openDay! relies on that.
    request: async (startKey) =>
      takePage(
        await get<FeedReply>("/api/prompt/calendar/prompts", {
          class_id: this.classId,
          user_id: accountStore.authUser?.person_id,
          timestamp: this.openDay!.unix(),
          start_key: startKey ?? undefined,
          tag_id: this.folderId,
        }),
      ),
  });

  constructor(
    private readonly classId: string,
    private readonly folderId?: string,
    timestamp?: string,
  ) {
    super(timestamp);
    // The remembered month is for a calendar without an open day. With one, the month stays as
    // super left it, so that it is not swapped for a month the day is not in.
    if (!this.openDay) this.month = activityCalendars.peek(classId)?.month ?? this.month;
  }

  /** Answers what ends with the calendar. */
  start(): () => void {
    activityCalendars.change(this.classId, { month: this.month });
    void this.loadCounts();
    if (this.openDay) this.list.loadMoreItems();
    // A reaction does not run its effect at the beginning, hence the separate loadCounts above.
    // Later it fires when the number of deleted activities changes, since the counts of the days
    // may then be out of date.
    const stop = reaction(
      () => activities.deleted.size,
      () => void this.loadCounts(),
    );
    // Unless stopped, the reaction would stay subscribed to the shared set of deletions and go on
    // reloading counts for a calendar that is no longer shown.
    return () => {
      stop();
      this.list.stop();
    };
  }

  readonly loadCounts = async (): Promise<void> => {
    const { month } = this;
    // The range runs from the first of the month to the first of the next, for March from 1 March
    // to 1 April, both at midnight.
    const first = month.startOf("month");
    this.isLoading = true;
    const reply = await orTell(
      get<{ counts: RecordList<CalendarDayCount> }>("/api/prompt/calendar/count", {
        class_id: this.classId,
        start_timestamp: first.unix(),
        end_timestamp: first.add(1, "month").unix(),
        tag_id: this.folderId,
      }),
    );
    // Somebody leafs on faster than the service answers.
    if (month !== this.month) return;
    // An outdated reply has returned above without touching isLoading, which by then belongs to
    // the newer request. When no reply came, the former counts stay.
    runInAction(() => {
      this.isLoading = false;
      if (reply) this.counts = readCounts(reply.counts.objects);
    });
  };

  get canGetPreviousMonth(): boolean {
    const { create_date } = classDataManager.get(this.classId);
    // create_date is in seconds while dayjs takes milliseconds. Leafing back ends at the month in
    // which the class was created; without a date there is no limit.
    return !create_date || this.month.isAfter(dayjs(create_date * 1000), "month");
  }

  /** Teachers plan up to a year ahead. */
  get canGetNextMonth(): boolean {
    // On 5 March 2026 a teacher can leaf on as far as March 2027, anybody else no further than
    // March 2026.
    const last = accountStore.isInstructor() ? today().add(1, "year") : today();
    return this.month.isBefore(last, "month");
  }

  readonly goToMonth = (month: Day): void => {
    activityCalendars.change(this.classId, { month });
    // Has to come before loadCounts, which reads the month at once and compares it again when the
    // reply arrives.
    this.month = month;
    void this.loadCounts();
  };

  readonly goToDate = ({ day }: CalendarCell): void => this.#goTo(`/timestamp/${day.startOf("day").unix()}`);
  readonly goToCalendar = (): void => this.#goTo("");

  #goTo(day: string): void {
    // The folder stays in the path whether a day is opened or closed, so the calendar remains
    // narrowed to it. Ids are encoded because a slash in one would otherwise split the path.
    const folder = this.folderId ? `/folder/${encodeURIComponent(this.folderId)}` : "";
    const path = `/activities/class/${encodeURIComponent(this.classId)}/display/calendar${day}${folder}`;
    navService.goToPath(path);
  }
}
