import { computed, observableRef } from "mobx";
import { journalCalendars } from "../../console/data/calendars";
import { RecordCache } from "../../console/data/record_cache";
import { navService } from "../../console/navigation/nav_service";
import { router } from "../../console/router/console_router";
import { ScreenController } from "../../console/screen";
import { get } from "../../core/api/request";
import type { StudentFeedFilters } from "../../core/records/item";
import type { StudentRecord } from "../../core/records/class_info";
import { Loaded } from "../../core/store/loaded";
import type { FeedActions } from "../card/feed_card_place";
import type { PostEntry } from "../records/posts";
import type { PagedList } from "../../console/data/paged_list";
import { getWorkPath, type WorkFilter } from "./work_path";

/** How each student's work was left: to what one can narrow it, and what was chosen of that. */
const leftWork = new RecordCache<{ filters?: StudentFeedFilters; selection?: WorkFilter }>();

const LIST = "studentFeed";

/** One student's work out of many classes, as a list or in the calendar. */
export abstract class StudentWorkController extends ScreenController {
  readonly studentId = this.route.params.studentId ?? "";
  readonly feedType = this.route.params.feedType ?? LIST;
  /** Asked for once it is clear that the person may see their work. */
  @observableRef accessor student: Loaded<StudentRecord> | null = null;

  /** What stands before the student in the addresses of the screen. */
  abstract readonly basePath: string;
  /** Where the calendar asks for its days. */
  abstract readonly calendarPaths: { count: string; items: string };
  abstract readonly list: PagedList<PostEntry>;
  abstract readonly actions: FeedActions;

  get isCalendar(): boolean {
    return this.feedType === "calendar";
  }

  protected loadStudent(path: string, params: Record<string, string>): void {
    if (this.#goesOnWithSelection()) return;
    this.onLeave(() => this.list.stop());
    const { signal } = this;
    const load = async () => (await get<{ student: StudentRecord }>(path, params, { signal })).student;
    this.student = new Loaded(load);
  }

  /** The list and the calendar tell which classes and folders there are. */
  setFilterObj = (filters: StudentFeedFilters | undefined): void => {
    if (filters) leftWork.change(this.studentId, { filters });
  };

  get filterData(): StudentFeedFilters | undefined {
    return leftWork.peek(this.studentId)?.filters;
  }

  /* What the work is narrowed to. Only of classes and folders with posts in them the service tells the names. */

  @computed get classFilter(): { class_name: string } | null {
    const { classId } = this.route.params;
    if (!classId || !this.filterData) return null;
    const found = this.filterData.class_filters.find(({ class_id }) => class_id === classId);
    return found ?? { class_name: "this class" };
  }

  @computed get folderFilter(): { name: string; color?: string } | null {
    const { folderId } = this.route.params;
    if (!folderId || !this.filterData) return null;
    return this.filterData.tag_filters.find(({ tag_id }) => tag_id === folderId) ?? { name: "this folder" };
  }

  /** By the address, as the list and the calendar are. */
  get selection(): WorkFilter {
    const { classId, folderId } = this.route.params;
    return { classId, folderId };
  }

  /** Whoever comes anew finds what they had chosen at their last visit. Who goes back wants what was there. */
  #goesOnWithSelection(): boolean {
    const { classId, folderId, timestamp } = this.route.params;
    const left = leftWork.peek(this.studentId)?.selection ?? {};
    const isBare = !classId && !folderId && !router.location.isBack;
    if (isBare && (left.classId ?? left.folderId)) {
      navService.goToPath(this.#getPath(this.feedType, left, timestamp)).replace();
      return true;
    }
    leftWork.change(this.studentId, { selection: { classId, folderId } });
    return false;
  }

  select(change: WorkFilter): void {
    const selection = { ...this.selection, ...change };
    leftWork.change(this.studentId, { selection });
    navService.goToPath(this.#getPath(this.feedType, selection));
  }

  resetFilters = (): void => this.select({ classId: undefined, folderId: undefined });

  switchFeedType = (feedType: typeof LIST | "calendar"): void => {
    journalCalendars.drop(this.studentId);
    navService.goToPath(this.#getPath(feedType, this.selection));
  };

  getCalendarPath = (timestamp?: string): string => this.#getPath("calendar", this.selection, timestamp);

  #getPath(feedType: string, filter: WorkFilter, timestamp?: string): string {
    return getWorkPath(this.basePath + encodeURIComponent(this.studentId), feedType, filter, timestamp);
  }
}
