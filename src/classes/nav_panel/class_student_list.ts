/*
 * Loads the students and groups of one class or blog, keeps them up to date and turns choices into
 * navigation. What is chosen lives in the route: select and openFolders end in goToJournal, and
 * current reads the result back, so the rows and the address can't disagree. After construction
 * start() has to be called to load anything, and the function it returns has to be called to end
 * the reactions. Components read the getters, which derive their lists from filter, groups, the
 * account and flags.
 */
import { computed, observable, observableRef, reaction, runInAction } from "mobx";
import { orTell, untilItComes } from "../../console/alerts/or_tell";
import { FEED_TYPES } from "../../console/constants/states";
import { blogDataManager } from "../../console/data/blog_data_manager";
import { classDataManager } from "../../console/data/class_data_manager";
import type { Renewal } from "../../console/data/record_cache";
import { badgeCountsService } from "../../console/navigation/badge_counts_service";
import {
  findFolder,
  goToJournal,
  readFilter,
  type JournalFilter,
} from "../../console/navigation/journal_path";
import { renewWithBadge } from "../../console/navigation/renew_with_badge";
import { router } from "../../console/router/console_router";
import { accountStore } from "../../core/account/account_store";
import { flagStore } from "../../core/flags/flag_store";
import type { RecordList } from "../../core/records/account";
import type { ClassFolder, StudentGroup, StudentRecord, StudentsFilter } from "../../core/records/class_info";
import { trackScreenEvent } from "../../core/tracking/analytics";
import { openFolderSelector } from "../dialogs";

/** With fewer students the list says how to add some. */
const SMALL_CLASS = 3;

/** Of the blog only names and numbers are known. */
type ListedStudents = Pick<StudentsFilter, "item_count"> & {
  students: RecordList<Partial<StudentRecord> & { count?: number; last_seen_time?: number }>;
  group_item_count?: StudentsFilter["group_item_count"];
};

/** Whose posts the journal or the blog of a class can be narrowed to, with their numbers. */
export class ClassStudentList {
  /**
   * Null until a first load succeeds, which readers take as "still loading". It is replaced as a
   * whole and not changed in place.
   */
  @observableRef accessor filter: ListedStudents | null = null;
  @observableRef accessor groups: readonly StudentGroup[] = [];
  @observable accessor #isFolderSelectorOpen = false;
  /**
   * Belongs to the latest load. Aborting it forbids that load to assign its results.
   */
  #loading = new AbortController();

  constructor(
    readonly classId: string,
    readonly feedType: string = FEED_TYPES.approved,
    /** How reports call the place where it stands. */
    private readonly screen = "ClassJournalFeed",
  ) {}

  /** Follows the class until the function is called that it answers. */
  start(): () => void {
    void this.#load();
    // The first two reactions don't run their effects at once, so they don't repeat the load just
    // begun. MobX runs a reaction's effect as an action, which is why filter may be assigned there
    // directly. For blogs the second one yields false and assigns nothing.
    const stops = [
      reaction(
        () => classDataManager.versions.students,
        () => void this.#load({ fresh: true }),
      ),
      // Somebody who has posted asks for the new counts.
      reaction(
        () => !this.isBlog && classDataManager.knownStudentsFilter(this.classId, this.#isQueue),
        (filter) => filter && (this.filter = filter),
      ),
      renewWithBadge(
        () => {
          // The renewal below doesn't assign its result. New counts reach filter through the
          // reaction above, when the filter known to the manager changes.
          const badge = badgeCountsService.getClassBadgeCounts(this.classId);
          return [badge.notificationCount, badge.unapprovedItemCount];
        },
        // Nobody has asked for this, so a failure isn't told.
        () => void this.#loadFilter({ fresh: true }).catch(() => {}),
      ),
    ];
    return () => {
      this.#loading.abort();
      stops.forEach((stop) => stop());
    };
  }

  /**
   * Only the newest load may assign: starting one aborts the one before it, so a slow old answer
   * can't overwrite a newer one.
   */
  async #load(renewal?: Renewal): Promise<void> {
    this.#loading.abort();
    // The signal is kept in a local constant because the field will hold another controller once a
    // later load begins.
    const { signal } = (this.#loading = new AbortController());
    const load = async () => {
      // Both requests start here, before either is awaited, so they run side by side.
      const parts = [this.#loadGroups(renewal), this.#loadFilter(renewal)] as const;
      // Either shows without the other one.
      const [groups, filter] = await Promise.allSettled(parts);
      // Leaves before the failures are passed on below, so an outdated load stays silent as well.
      if (signal.aborted) return;
      // After an await the code is outside any action. One action for both assignments also lets
      // observers redraw once with groups and filter together.
      runInAction(() => {
        if (groups.status === "fulfilled") this.groups = groups.value;
        // A blog without an id in the route yields null, and then the earlier filter stays.
        if (filter.status === "fulfilled") this.filter = filter.value ?? this.filter;
      });
      // Both have settled by now, so this doesn't wait. It throws if one of them failed, so that
      // orTell learns of it although the other half is already shown.
      await Promise.all(parts);
    };
    await orTell(untilItComes(load, signal));
  }

  async #loadGroups(renewal?: Renewal): Promise<readonly StudentGroup[]> {
    if (this.isBlog || this.isStudent) return [];
    return classDataManager.getStudentGroups(this.classId, renewal);
  }

  async #loadFilter(renewal?: Renewal): Promise<ListedStudents | null> {
    if (!this.isBlog) return classDataManager.getStudentsFilterInfo(this.classId, this.#isQueue, renewal);
    const { blogId } = router.current?.params ?? {};
    if (!blogId) return null;
    const { students, item_count = 0 } = await blogDataManager.getStudentsFilterInfo(this.classId, blogId);
    // Blog records say id and name where class records say person_id and display_name. Renaming
    // them here lets the rows treat both alike.
    const objects = students.objects.map(({ id, name, ...student }) => ({
      person_id: id,
      display_name: name,
      ...student,
    }));
    return { students: { objects }, item_count };
  }

  get #isQueue(): boolean {
    return this.feedType === FEED_TYPES.unapproved;
  }

  get classInfo() {
    return classDataManager.get(this.classId);
  }

  /** What the feed is narrowed to now. */
  @computed get current() {
    return readFilter(router.current?.params ?? {});
  }

  get currentFolder(): Partial<ClassFolder> | null {
    const { folderId } = this.current;
    const { blogId } = router.current?.params ?? {};
    if (!this.isBlog) return findFolder(this.classId, folderId);
    const folder = blogDataManager.findFolder(blogId, folderId);
    // Gives a blog's folder the field names of a class folder, for the same reason.
    return folder ? { tag_id: folder.id, tag_name: folder.name, tag_color: folder.color } : null;
  }

  get isStudent(): boolean {
    return accountStore.currentRole === "student";
  }

  /** Students see themselves on top. */
  get self() {
    const { currentUser, personId } = accountStore;
    if (!this.isStudent || !currentUser) return null;
    // Until the list has come, the account's own record stands in, without a count.
    return this.filter?.students.objects.find(({ person_id }) => person_id === personId) ?? currentUser;
  }

  @computed get students() {
    const { personId } = accountStore;
    // A student's own entry is left out because self already supplies it for the top row.
    return (this.filter?.students.objects ?? []).filter(
      ({ person_id }) => !this.isStudent || person_id !== personId,
    );
  }

  @computed get groupsWithMembers() {
    const isOn = flagStore.isOn("enable-student-groups-filtering");
    if (!isOn || !this.filter?.group_item_count) return [];
    const counts = new Map(
      this.filter.group_item_count.objects.map(({ person_group_id, count }) => [person_group_id, count]),
    );
    // Groups without members are dropped, and a group missing from the counts gets 0. Of A with
    // two members and 5 posts, B with one member and no count, and C with no members, A (5) and B
    // (0) remain.
    return this.groups
      .filter(({ person_ids }) => person_ids.objects.length > 0)
      .map((group) => ({ ...group, count: counts.get(group.person_group_id) ?? 0 }));
  }

  get isBlog(): boolean {
    return this.feedType === FEED_TYPES.blog;
  }

  get canManageStudents(): boolean {
    return !this.isStudent && !this.isBlog;
  }

  get hasMessagesShortcuts(): boolean {
    return this.canManageStudents && flagStore.isOn("messaging-shortcut-from-journal");
  }

  get isSmallClass(): boolean {
    // Two students are few, three are not. A null filter isn't a small class, so the hint doesn't
    // flash up during loading.
    return this.filter !== null && this.filter.students.objects.length < SMALL_CLASS;
  }

  select = (studentOrGroupId?: string): void => {
    if (this.#isFolderSelectorOpen) return;
    const { studentId, groupId, folderId } = this.current;
    // Pressing the row already shown does nothing unless a folder is set. With student s1 and a
    // folder in the route, pressing s1 goes to s1 without the folder.
    const isShown = studentOrGroupId === (studentId ?? groupId) && !folderId;
    if (isShown) return;
    this.#track("FilterByStudent");
    this.#go(readFilter({ studentOrGroupId }));
  };

  /** Of one student, or of whoever is shown now. */
  openFolders = async (person_id?: string): Promise<void> => {
    this.#track("FilterByFolder");
    // Taken before the dialog opens, so the folder is applied to whoever was meant then, even if
    // the route changes meanwhile.
    const whose = person_id ? { studentId: person_id } : this.current;
    const { blogId } = router.current?.params ?? {};
    this.#isFolderSelectorOpen = true;
    const folder = await openFolderSelector({
      classId: this.classId,
      studentId: person_id,
      blogId: this.isBlog ? blogId : undefined,
    }).result;
    this.#isFolderSelectorOpen = false;
    // Undefined ends here and leaves the filter alone. Null goes on to the next line and gives no
    // folderId, which clears the folder.
    if (folder === undefined) return;
    this.#go({ ...whose, folderId: folder?.tag_id });
  };

  /**
   * The blog and the timestamp are carried over from the route, so narrowing to another student
   * keeps the place in time.
   */
  #go(filter: JournalFilter): void {
    const { blogId, timestamp } = router.current?.params ?? {};
    const { classId, feedType } = this;
    goToJournal({ classId, feedType, blogId, timestamp, ...filter });
  }

  #track(event: string): void {
    trackScreenEvent(event, this.screen, { class_id: this.classId });
  }
}
