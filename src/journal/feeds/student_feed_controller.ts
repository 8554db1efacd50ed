import { compareStructural, computed, observable, observableRef, reaction } from "mobx";
import { refreshDashboardInfo } from "../../console/account/dashboard";
import { setCurrentStudentId } from "../../console/account/sign_in";
import { accountStore } from "../../core/account/account_store";
import { openStudentPicker } from "../../accounts";
import { FEED_TYPES } from "../../console/constants/states";
import { classDataManager } from "../../console/data/class_data_manager";
import { isReaderFree } from "../../console/data/free_reader";
import { badgeCountsService } from "../../console/navigation/badge_counts_service";
import { classService } from "../../console/navigation/class_service";
import { leaveGoneFilter } from "../filters/gone_filter";
import { findFolder, getFeedType, getJournalPath } from "../../console/navigation/journal_path";
import { getStudentHomePath } from "../../console/navigation/account_home";
import { navService } from "../../console/navigation/nav_service";
import { ScreenController } from "../../console/screen";
import { ClassSignInMode } from "../../core/records/enums";
import type { StudentRecord } from "../../core/records/class_info";
import type { ItemRecord } from "../../core/records/item";
import { isOutdated } from "../records/change_post";
import { requestItem } from "../records/load_item";
import { entryId, posts } from "../records/posts";
import { waits } from "../records/undecided";
import { isRightStudent } from "./confirm_student";
import { feedActions } from "./feed_actions";
import { findTaggedPerson } from "./find_tagged_person";
import { createPostFeed } from "./post_feed";
import { STUDENT_FEED, studentFeedParams } from "./questions";

/** The journal of a class as its students see it. */
export class StudentFeedController extends ScreenController {
  readonly classId = this.route.params.classId ?? "";
  /** Nothing before it is clear what this student may see. */
  @observable accessor showItems: boolean | null = null;
  @observableRef accessor #classmate: Partial<StudentRecord> | null = null;
  /** Of the posts that wait: which is asked about next. */
  #turn = 0;

  readonly list = createPostFeed({
    ...STUDENT_FEED,
    getParams: () => studentFeedParams(this.route.params, accountStore.personId),
  });

  readonly actions = feedActions(this.list);

  /* Which posts: their changes keep the screen */

  @computed get feedType(): string {
    return getFeedType(this.route.params);
  }

  get studentId(): string | undefined {
    return this.route.params.studentId;
  }

  get folderId(): string | undefined {
    return this.route.params.folderId;
  }

  get isCalendar(): boolean {
    return this.feedType === FEED_TYPES.calendar;
  }

  get classInfo() {
    return classDataManager.get(this.classId);
  }

  /** Otherwise students see nobody's work but their own. */
  get showClassList(): boolean {
    return Boolean(this.showItems && this.classInfo.approved_items_visible_to_class);
  }

  /** To whom the feed is narrowed. */
  @computed get currentStudent(): Partial<StudentRecord> | null {
    return this.#classmate ?? findTaggedPerson(this.list.items, this.studentId);
  }

  @computed get currentFolder() {
    return findFolder(this.classId, this.folderId);
  }

  override start(): void {
    if (!accountStore.authToken) {
      navService.logoutUserWithoutAccess();
      return;
    }
    this.onLeave(() => this.list.stop());
    this.onLeave(leaveGoneFilter(this.classId, () => ({ folderId: this.folderId })));
    this.onLeave(
      reaction(
        () => [Boolean(this.classInfo.name), this.feedType, this.studentId, this.folderId] as const,
        ([isKnown]) => isKnown && this.#openView(),
        { equals: compareStructural, fireImmediately: true },
      ),
    );
    this.onLeave(
      // Each count is a new record, also where its numbers are the same.
      reaction(
        () => badgeCountsService.getClassBadgeCounts(this.classId),
        () => void this.#askForDecision(),
      ),
    );
  }

  /**
   * No number tells children what their teacher has decided about their posts. So with each count the list asks about one of
   * those that wait in it, and with the next about another: thousands of devices count.
   */
  async #askForDecision(): Promise<void> {
    const waiting = this.list.items.filter(waits);
    const entry = waiting[this.#turn++ % waiting.length];
    if (!entry || document.hidden || !isReaderFree()) return;
    let record: ItemRecord | undefined;
    try {
      record = await requestItem(entryId(entry), {}, {}, { signal: this.signal, movesNobody: true });
    } catch (error) {
      if (!isOutdated(error)) return;
    }
    // By now they may write there, or press something: the next count asks again.
    if (!isReaderFree()) return;
    if (record) posts.take(record);
    else this.list.remove(entryId(entry));
    // Teachers decide about several at once.
    if (!record || !waits(entry)) void this.#askForDecision();
  }

  #openView(): void {
    const { classId, studentId } = this;
    this.list.clear();
    window.scrollTo(0, 0);
    this.#classmate = null;
    if (studentId) {
      classDataManager.getStudentFilter(classId, studentId).then(
        (student) => {
          if (studentId === this.studentId) this.#classmate = student ?? null;
        },
        () => {},
      );
    }
    this.#decideWhatShows();
  }

  #decideWhatShows(): void {
    const { student_sign_in_mode_v2: mode, approved_items_visible_to_class: isOpen = false } = this.classInfo;
    const isOwnDevice = mode !== ClassSignInMode.CLASS_CODE_SHARED_DEVICE || accountStore.isAuthedUser();
    if (isOwnDevice && !accountStore.personId) {
      this.#askForName();
    } else if (isOwnDevice && !isOpen && this.studentId !== accountStore.personId) {
      // Nobody but oneself to look at.
      this.#replacePath(accountStore.personId ?? undefined);
    } else if (!isOwnDevice && !isOpen) {
      this.showItems = false;
      if (this.studentId ?? this.folderId) this.#replacePath();
    } else {
      this.showItems = true;
      if (!this.isCalendar) this.list.loadMoreItems();
    }
  }

  #replacePath(studentId?: string): void {
    const { classId, feedType } = this;
    navService.goToPath(getJournalPath({ classId, feedType, studentId })).replace();
  }

  /** The device belongs to one student: who is it? */
  #askForName(): void {
    const onSelectHandler = async (student: StudentRecord) => {
      // The picker stays open.
      if (!(await isRightStudent(student))) throw new Error("Somebody else was meant.");
      await setCurrentStudentId(student.person_id);
      const outcome = await refreshDashboardInfo();
      if (outcome === "gone") return;
      picker.close(student);
      // Whoever turns back before the next screen has come finds the journal here.
      this.#decideWhatShows();
      navService.goToPath(
        outcome === "loaded"
          ? getStudentHomePath(student.person_id, this.classId)
          : `/student/feed/${encodeURIComponent(this.classId)}/${encodeURIComponent(student.person_id)}`,
      );
    };
    const picker = openStudentPicker({ classId: this.classId, onSelectHandler });
    // Without a name there is nothing to see here.
    void picker.result.then((student) => {
      if (!student && !picker.isTakenAway) navService.goToPath("/logout");
    });
    this.onLeave(() => picker.takeAway());
  }

  refreshEntireFeed = (): void => this.list.refresh();

  openAddItemPage = (): void => classService.openAddItemPage();
}
