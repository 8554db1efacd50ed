import { computed, runInAction } from "mobx";
import { orTell } from "../../console/alerts/or_tell";
import { FEED_TYPES } from "../../console/constants/states";
import { journalCalendars } from "../../console/data/calendars";
import { filterParams, getJournalPath, readFilter } from "../../console/navigation/journal_path";
import { navService } from "../../console/navigation/nav_service";
import { router } from "../../console/router/console_router";
import { accountStore } from "../../core/account/account_store";
import { get } from "../../core/api/request";
import type { RecordList } from "../../core/records/account";
import type { CalendarDayCount, ItemRecord, StudentFeedFilters } from "../../core/records/item";
import { Loaded } from "../../core/store/loaded";
import { today } from "../../strings";
import { openItemModal } from "../dialogs";
import { pinPost, unpinPost } from "../records/moderation";
import { posts, type Post } from "../records/posts";
import { localDay, readCounts, type CalendarCell } from "./calendar_days";
import { CalendarModel, type Day } from "./calendar_model";

export interface CalendarPlace {
  /** Whose work it shows: that of a class, or that of one student in many classes. */
  calendarType: "class" | "student";
  /** Where the service counts the days, and lists the posts of one. */
  paths?: { count: string; items: string };
  /** The address of a day, by its seconds since 1970; without one that of the months. */
  getPath?: (timestamp?: string) => string;
  preventTaggedStudentClicks?: boolean;
  /** The counts of a student's work tell what it can be narrowed to. */
  setFilterObj?: (filters: StudentFeedFilters | undefined) => void;
}

interface CountReply {
  counts: RecordList<CalendarDayCount>;
  filter_data?: StudentFeedFilters;
}

const CLASS_PATHS = { count: "/api/class/calendar/count", items: "/api/class/calendar/items" };

/** How many posts there are on each day, and those of one day. */
export class CalendarController extends CalendarModel {
  readonly counted = "item";
  /** Of the open day. */
  readonly items = new Loaded<readonly Post[]>(() => this.#loadItems(), { whenNeeded: true });
  readonly #params = router.current?.params ?? {};
  /** Counts that come later may be those of other people or folders than the calendar on show has. */
  readonly #visit = new AbortController();

  constructor(private readonly place: CalendarPlace) {
    super(router.current?.params.timestamp);
    if (!this.openDay) this.month = this.#last.month ?? this.month;
  }

  get #isClass(): boolean {
    return this.place.calendarType === "class";
  }

  get #id(): string {
    return (this.#isClass ? this.#params.classId : this.#params.studentId) ?? "";
  }

  /** As it was left. */
  get #last() {
    return journalCalendars.peek(this.#id) ?? {};
  }

  get #filter() {
    return {
      class_id: this.#params.classId,
      ...filterParams(readFilter(this.#params), "tag_id"),
      org_id: this.#isClass ? undefined : this.#params.orgId,
      user_id: accountStore.personId,
    };
  }

  /** Answers what ends it. */
  start(): () => void {
    const { openDay } = this;
    if (openDay) {
      // In low windows its place in the month is further down.
      window.scrollTo(0, 0);
      journalCalendars.change(this.#id, { month: openDay });
      void this.items.ensure();
    }
    const { counts, filter } = this.#last;
    if (this.#isClass && counts && filter === JSON.stringify(this.#filter)) {
      this.counts = counts;
    } else {
      void this.loadCounts();
    }
    return () => this.#visit.abort();
  }

  get #paths() {
    return this.place.paths ?? CLASS_PATHS;
  }

  readonly loadCounts = async (): Promise<void> => {
    const filter = this.#filter;
    const params = { ...filter, should_return_filter_data: this.#isClass ? undefined : true };
    this.isLoading = true;
    const reply = await orTell(get<CountReply>(this.#paths.count, params, { signal: this.#visit.signal }));
    this.isLoading = false;
    if (!reply) return;
    this.place.setFilterObj?.(reply.filter_data);
    const entries = reply.counts.objects;
    const counts = readCounts(entries);
    const firstDay = entries[0] && localDay(entries[0]);
    journalCalendars.change(this.#id, { counts, filter: JSON.stringify(filter), firstDay });
    // A student's work may have ended long ago.
    const newest = entries.findLast(({ count }) => count > 0);
    const isFirstVisit = !this.#isClass && !this.#last.month;
    runInAction(() => {
      this.counts = counts;
      if (newest && isFirstVisit) this.month = localDay(newest);
    });
  };

  async #loadItems(): Promise<readonly Post[]> {
    const params = { ...this.#filter, timestamp: this.openDay!.unix() };
    const { items } = await get<{ items: RecordList<ItemRecord> }>(this.#paths.items, params);
    return items.objects.map((item) => posts.take(item));
  }

  /* What shows */

  @computed get isEmptyCalendar(): boolean {
    return this.counts !== null && !Object.values(this.counts).some(Boolean);
  }

  get canGetPreviousMonth(): boolean {
    return this.month.isAfter(this.#last.firstDay ?? today(), "month");
  }

  get canGetNextMonth(): boolean {
    return this.month.isBefore(today(), "month");
  }

  readonly goToMonth = (month: Day): void => {
    journalCalendars.change(this.#id, { month });
    this.month = month;
  };

  readonly goToDate = ({ day }: CalendarCell): void => this.#goTo(String(day.startOf("day").unix()));

  readonly goToCalendar = (): void => this.#goTo();

  #goTo(timestamp?: string): void {
    const { getPath = getClassPath } = this.place;
    navService.goToPath(getPath(timestamp));
  }

  /* Posts of the open day */

  readonly openItemModal = (item: Post): void => {
    const { create_date } = item;
    const modal = openItemModal(item.item_id, {
      item,
      preventTaggedStudentClicks: this.place.preventTaggedStudentClicks,
      pinItemFn: pinPost,
      unpinItemFn: unpinPost,
    });
    void modal.closed.then(() => {
      if (item.create_date === create_date && posts.isThere({ type: "item", item })) return;
      // It may belong to another day now, or to none.
      void this.loadCounts();
      void this.items.load();
    });
  };
}

/** Narrowed as the journal on show is. */
function getClassPath(timestamp?: string): string {
  const params = router.current?.params ?? {};
  const { classId = "" } = params;
  return getJournalPath({ classId, feedType: FEED_TYPES.calendar, timestamp, ...readFilter(params) });
}
