import { computed, observable, observableRef, reaction, runInAction } from "mobx";
import { accountService } from "../../console/account/account_service";
import { FEED_TYPES } from "../../console/constants/states";
import { ClassDataManagerEvents, classDataManager } from "../../console/data/class_data_manager";
import { featureFlagsService } from "../../console/flags/feature_flags_service";
import { findFolder, goToJournal, readFilter } from "../../console/navigation/journal_path";
import { router } from "../../console/router/console_router";
import { utilService } from "../../console/utils/util_service";
import { callbacksService } from "../../core/callbacks/callbacks_service";
import { FEATURE_FLAGS } from "../../core/flags/feature_flags";
import type { ErrorDict } from "../../core/records/errors";
import type { StudentGroup, StudentsFilter } from "../../core/records/school";
import { trackAngularEvent } from "../../core/tracking/analytics";
import { openFolderSelector } from "../dialogs";
import { isIntroductionDue } from "../students/dialogs";

/** With fewer students the list says how to add some. */
const SMALL_CLASS = 3;

const { STUDENT_LIST_EDITED, STUDENT_LIST_UPDATED, ITEM_COUNT_UPDATED } = ClassDataManagerEvents;

/** Whose posts the journal of a class can be narrowed to, with their numbers. */
export class ClassStudentList {
  @observableRef accessor filter: StudentsFilter | null = null;
  @observableRef accessor groups: readonly StudentGroup[] = [];
  @observable accessor #isFolderSelectorOpen = false;

  constructor(
    private readonly classId: string,
    readonly feedType: string = FEED_TYPES.approved,
  ) {}

  /** Follows the class until the function is called that it answers. */
  start(): () => void {
    this.#load();
    // What has come already isn't asked for again.
    const catchUp = () => this.#load();
    window.addEventListener("online", catchUp);
    const stops = [
      () => window.removeEventListener("online", catchUp),
      ...[STUDENT_LIST_EDITED, ITEM_COUNT_UPDATED].map((event) =>
        callbacksService.register(event, () => this.#load(true)),
      ),
      callbacksService.register(STUDENT_LIST_UPDATED, () => this.#load()),
      // After a failure the next move within the class asks again.
      reaction(
        () => this.current,
        () => this.filter ?? this.#load(),
      ),
    ];
    return () => stops.forEach((stop) => stop());
  }

  #load(force = false): void {
    const tell = (error: ErrorDict) => void utilService.handleRequestError(error);
    classDataManager
      .getStudentsFilterInfo(this.classId, this.feedType === FEED_TYPES.unapproved, force)
      .then((filter) => runInAction(() => (this.filter = filter)), tell);
    if (accountService.currentRole === "student") return;
    classDataManager
      .getStudentGroups(this.classId, force)
      .then((groups) => runInAction(() => (this.groups = groups)), tell);
  }

  get classInfo() {
    return classDataManager.classInfo(this.classId);
  }

  /** What the feed is narrowed to now. */
  @computed get current() {
    return readFilter(router.current?.params ?? {});
  }

  get currentFolder() {
    return findFolder(this.classId, this.current.folderId);
  }

  get isStudent(): boolean {
    return accountService.currentRole === "student";
  }

  /** Students see themselves on top. */
  get self() {
    const { currentUser, personId } = accountService;
    if (!this.isStudent || !currentUser) return null;
    return this.filter?.students.objects.find(({ person_id }) => person_id === personId) ?? currentUser;
  }

  @computed get students() {
    const { personId } = accountService;
    return (this.filter?.students.objects ?? []).filter(
      ({ person_id }) => !this.isStudent || person_id !== personId,
    );
  }

  @computed get groupsWithMembers() {
    const isOn = featureFlagsService.variation(FEATURE_FLAGS.ENABLE_STUDENT_GROUPS_FILTERING);
    if (!isOn || !this.filter) return [];
    const counts = new Map(
      this.filter.group_item_count.objects.map(({ person_group_id, count }) => [person_group_id, count]),
    );
    return this.groups
      .filter(({ person_ids }) => person_ids.objects.length > 0)
      .map((group) => ({ ...group, count: counts.get(group.person_group_id) ?? 0 }));
  }

  get canManageStudents(): boolean {
    return !this.isStudent && this.feedType !== FEED_TYPES.blog;
  }

  get isSmallClass(): boolean {
    const isSmall = this.filter !== null && this.filter.students.objects.length < SMALL_CLASS;
    return isSmall && !isIntroductionDue(this.classInfo);
  }

  select = (studentOrGroupId?: string): void => {
    if (this.#isFolderSelectorOpen) return;
    const { studentId, groupId, folderId } = this.current;
    const isShown = studentOrGroupId === (studentId ?? groupId) && !folderId;
    if (isShown) return;
    this.#track("FilterByStudent");
    this.#go({ studentOrGroupId });
  };

  openFolderSelector = (): void => {
    this.#track("FilterByFolder");
    const { studentId, groupId } = this.current;
    runInAction(() => (this.#isFolderSelectorOpen = true));
    const { blogId } = router.current?.params ?? {};
    const dialog = openFolderSelector({ classId: this.classId, blogId });
    void dialog.result.then((folder) => {
      if (folder === undefined) return;
      this.#go({ studentOrGroupId: studentId ?? groupId, folderId: folder?.tag_id });
    });
    void dialog.closed.then(() => runInAction(() => (this.#isFolderSelectorOpen = false)));
  };

  #go(filter: { studentOrGroupId?: string; folderId?: string }): void {
    const { blogId, timestamp } = router.current?.params ?? {};
    const { classId, feedType } = this;
    goToJournal({ classId, feedType, blogId, timestamp, ...filter });
  }

  #track(event: string): void {
    trackAngularEvent(event, "ClassJournalFeed", { class_id: this.classId });
  }
}
