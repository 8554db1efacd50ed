/*
 * Loads the notifications of a teacher, parent or student page by page, and tells the screen in
 * which order to show them and whether newer ones wait. `start` registers what ends with the
 * screen and then asks for the first page. The counts of that page go to the badge service, which
 * is also where `hasNewOnes` looks: a count above zero after loading therefore stands for later
 * arrivals.
 */
import { autorun, computed } from "mobx";
import { changeSession } from "../../console/account/account_session";
import { accountStore } from "../../core/account/account_store";
import { classDataManager } from "../../console/data/class_data_manager";
import { badgeCountsService } from "../../console/navigation/badge_counts_service";
import { ScreenController } from "../../console/screen";
import { trackingService } from "../../console/tracking/tracking_service";
import { get } from "../../core/api/request";
import type { ParentCounts, TeacherClassCounts } from "../../core/records/dashboard";
import type { NotificationPage, NotificationRecord } from "../../core/records/notifications";
import { trackScreenEvent } from "../../core/tracking/analytics";
import { PagedList } from "../../console/data/paged_list";
import { emailNotificationService } from "../../console/navigation/email_notification_service";

const PATHS = {
  teacher: "/api/class/teacher_notifications",
  parent: "/api/person/parent/notifications",
  student: "/api/class/student_notifications",
};

interface NotificationLine {
  id: string;
  /** The heading under which it stands; none for what holds now. */
  section?: string;
  notification: NotificationRecord;
}

/** What has happened in a class, or to a family's children. */
export class NotificationCenterController extends ScreenController {
  readonly classId = this.route.params.classId;
  /** The screen begins anew with another role. */
  readonly role = accountStore.currentRole as keyof typeof PATHS;
  /**
   * Goes on counting through later pages and refreshes, so an id isn't given twice within one
   * controller.
   */
  #lineCount = 0;
  readonly list = new PagedList<NotificationLine>({
    idOf: ({ id }) => id,
    isListed: () => true,
    request: async (startKey, signal) => {
      const page = await get<NotificationPage>(
        PATHS[this.role],
        {
          clear_unread_count: true,
          class_id: this.classId,
          user_id: accountStore.currentStudentId,
          start_key: startKey ?? undefined,
        },
        { signal },
      );
      // Later pages leave the counts alone, and so does a request that was aborted while its reply
      // was on the way.
      if (!startKey && !signal.aborted) this.#takeCounts(page.counts);
      // The sections are flattened, and each entry keeps the name of its own, from which the
      // screen draws the headings again.
      const entries = page.sections.flatMap(({ name, objects }) =>
        objects.map((notification) => ({ id: String(++this.#lineCount), section: name, notification })),
      );
      return { entries, nextKey: page.last_key };
    },
  });

  /** What holds now comes first, whichever page has brought it. */
  @computed get lines(): readonly NotificationLine[] {
    // Both filters keep the order within their part: sections "Today", none, "Earlier" become
    // none, "Today", "Earlier".
    const { items } = this.list;
    return [...items.filter(({ section }) => !section), ...items.filter(({ section }) => section)];
  }

  get isFamily(): boolean {
    return this.role === "parent";
  }

  /** The list was read with its first page, so whatever counts now came later. */
  get hasNewOnes(): boolean {
    const count = this.isFamily
      ? badgeCountsService.getParentNotificationCount()
      : badgeCountsService.getClassBadgeCounts(this.classId!).notificationCount;
    // While the first page is missing, the count may still be of what that page will bring, so
    // nothing is offered until there are lines or the list has ended.
    return count > 0 && !this.list.isLoading && (this.lines.length > 0 || this.list.isFinished);
  }

  override start(): void {
    if (this.isFamily) {
      emailNotificationService.clearData();
      trackingService.trackCustomPageView(this.route.pattern);
    } else {
      // Runs again when the observed class changes, so a name that arrives after the start is
      // still taken over. Leaving the screen disposes of it.
      this.onLeave(autorun(() => this.#rememberClass()));
    }
    this.onLeave(() => this.list.stop());
    this.list.loadMoreItems();
    trackScreenEvent("viewNotifications", "feed");
  }

  get classInfo() {
    return classDataManager.get(this.classId!);
  }

  #rememberClass(): void {
    if (this.classInfo.name) changeSession({ currentMenuItem: this.classInfo as { class_id: string } });
  }

  #takeCounts(counts: NotificationPage["counts"]): void {
    if (this.isFamily) badgeCountsService.updateParentCounts(counts as ParentCounts);
    else badgeCountsService.updateClassCounts(this.classId!, counts as TeacherClassCounts);
  }

  /**
   * An arrow function, since the screen passes it on as a bare callback and `this` would be lost
   * otherwise.
   */
  refresh = (): void => this.list.refresh();
}
