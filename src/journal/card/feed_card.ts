/*
 * Holds the state of one post on show and answers what its viewer may see and do there. The
 * getters work from the post, the place around it and the account, so the components only ask the
 * card and keep no such rules themselves. The methods open modals, the editor, folders or the
 * activity, and reload the post afterwards. Editing spans a change of page: openEditItemPage notes
 * the post in feedStateService, and resume, called when a card is mounted, picks it up again.
 */
import { computed, observable, observableRef, runInAction } from "mobx";
import { getActivityById } from "../../console/data/activities";
import { errorWords, orTell, tellError } from "../../console/alerts/or_tell";
import { FEED_TYPES } from "../../console/constants/states";
import { classDataManager } from "../../console/data/class_data_manager";
import { features } from "../../console/features";
import { reset } from "../../console/feed_cache/feed_response_cache";
import { classService } from "../../console/navigation/class_service";
import { goToJournal } from "../../console/navigation/journal_path";
import { router } from "../../console/router/console_router";
import { watchPlace } from "../../console/router/watch_place";
import { accountStore } from "../../core/account/account_store";
import { getLtiLaunchId, isLtiSession } from "../../core/account/lti_launch";
import { flagStore } from "../../core/flags/flag_store";
import { loggingService } from "../../core/logging/logging_service";
import { ClassSignInMode, APPROVAL_STATUS } from "../../core/records/enums";
import { trackScreenEvent } from "../../core/tracking/analytics";
import type { ChangedIds } from "../../core/utils/changes";
import { OneAtATime } from "../../core/utils/one_at_a_time";
import { openFoldersEditor, openItemModal } from "../dialogs";
import { feedStateService } from "../feeds/feed_state_service";
import { reloadItem } from "../records/load_item";
import { isWaiting, type Post, type PostComment } from "../records/posts";
import { getTaggedPeople, type TaggedPerson } from "../records/tagged_people";
import { asksForDecision } from "../records/undecided";
import type { OpenPost } from "../viewer/collection_feed_item_page";
import type { FeedCardPlace } from "./feed_card_place";

/** A post on show, and what one may do with it there. */
export class FeedCard {
  @observable accessor isRevealed: boolean;
  @observable accessor isReloading = false;
  /**
   * Its isBusy disables the activity line in the feed item while the activity is being fetched.
   */
  readonly openingActivity = new OneAtATime();
  /** Otherwise only the latest ones. */
  @observable accessor showsAllComments: boolean;
  /** One comment at a time. */
  @observableRef accessor commentBeingEdited: PostComment | null = null;

  constructor(
    readonly item: Post,
    readonly place: FeedCardPlace,
  ) {
    // Only null or undefined falls through to the role. A place that says false shows the draft
    // even to a teacher; a teacher in a place that says nothing starts with isRevealed false.
    const isCovered = place.showTeacherDraftOverlay ?? this.role === "teacher";
    this.isRevealed = !isCovered;
    this.showsAllComments = place.notClickable ?? false;
  }

  /* Who looks, and at what */

  get role() {
    return accountStore.currentRole;
  }

  get isInstructor(): boolean {
    return accountStore.isInstructor();
  }

  get isStudent(): boolean {
    return this.role === "student";
  }

  get isParent(): boolean {
    return this.role === "parent";
  }

  get isOnBlog(): boolean {
    return this.place.feedType === FEED_TYPES.blog;
  }

  @computed get isDraft(): boolean {
    return this.item.approval_status === APPROVAL_STATUS.DRAFT;
  }

  @computed get isApproved(): boolean {
    return this.item.approval_status === APPROVAL_STATUS.APPROVED;
  }

  /** Teachers look at unfinished work only when they mean to. */
  @computed get isCovered(): boolean {
    // isRevealed alone hides nothing: it starts false for a teacher's approved posts too, and
    // counts only while the post is a draft.
    return this.isDraft && !this.isRevealed;
  }

  @computed get asksForDecision(): boolean {
    return this.isInstructor && asksForDecision(this.item, this.place.feedType);
  }

  get showsApprovalButtons(): boolean {
    return this.asksForDecision && !this.place.notClickable;
  }

  /** The class as its teachers know it; empty until somebody has it loaded. */
  get classInfo() {
    const { class_id } = this.item;
    const isOwnClass = class_id && accountStore.canAccessToClass(class_id);
    // The empty object lets callers read a field without a check: for a class that isn't one's own
    // skills_rating_scale is undefined, and showsRatings is then false.
    return isOwnClass ? classDataManager.get(class_id) : {};
  }

  /** Students of such a class have nothing of their own, drafts neither. */
  get isClassCodeShared(): boolean {
    // A class that isn't in the list gives an undefined mode, which counts as not shared.
    const { student_sign_in_mode } =
      accountStore.teachesSummaryList.find(({ class_id }) => class_id === this.item.class_id) ?? {};
    return student_sign_in_mode === ClassSignInMode.CLASS_CODE_SHARED_DEVICE;
  }

  /** Only who teaches the class knows its stars. */
  get showsRatings(): boolean {
    return (
      this.isInstructor &&
      this.classInfo.skills_rating_scale !== undefined &&
      isWaiting(this.item) &&
      flagStore.isOn("skills-activity-share-flow-and-approval-flow-improvements")
    );
  }

  /** Where a feed has posts of several classes. */
  get showsClass(): boolean {
    // A parent sees the class on any post that has one. Everybody else sees it only where the
    // address names both an organization and a student.
    const { orgId, studentId } = router.current?.params ?? {};
    return Boolean(this.item.class_id && this.isParent) || Boolean(orgId && studentId);
  }

  /** Families find their child first, and students themselves. */
  @computed get taggedPeople(): TaggedPerson[] {
    // Two passes keep the order within each group. With Ann, Ben and Cleo tagged and Ben one's
    // own, the result is Ben, Ann, Cleo.
    const people = getTaggedPeople(this.item);
    return [...people.filter(this.isOwn), ...people.filter((person) => !this.isOwn(person))];
  }

  /**
   * An arrow function, because taggedPeople hands it to filter bare and it needs this. The check
   * for undefined comes first, so that a tag without an id can't match an account that has none
   * either.
   */
  readonly isOwn = ({ person_id }: TaggedPerson): boolean =>
    person_id !== undefined &&
    (person_id === accountStore.personId || (this.isParent && accountStore.canAccessToChild(person_id)));

  get canFilterByPerson(): boolean {
    const hasJournal = accountStore.isLoggedIn() && !this.isParent;
    return hasJournal && !this.place.preventTaggedStudentClicks;
  }

  /* What one may do */

  toggleCover = (): void => runInAction(() => void (this.isRevealed = !this.isRevealed));

  openItemModal: OpenPost = ({ pageIndex: startPageIndex, activePayloadIndex }) => {
    const { item, place } = this;
    const page = { startPageIndex, activePayloadIndex };
    feedStateService.viewingJournalModalId = item.item_id;
    // What comes later in the object wins over the place. The present cover is passed on, so a
    // draft that was revealed here isn't covered again in the modal.
    openItemModal(item.item_id, { ...place, ...page, item, showTeacherDraftOverlay: this.isCovered });
  };

  openEditItemPage = (): void => {
    const { item, place } = this;
    // Noted before the editor opens, since resume recognizes the post on the way back by this id.
    feedStateService.startEditing(item.item_id);
    const isInOtherTab = classService.openEditItemPage(
      item.item_id,
      item.class_id ?? "",
      accountStore.personId ?? "",
      {
        // Otherwise the feed waits here for the way back.
        openInNewTab: !flagStore.isOn("enable-feed-state"),
        // Any outcome but "saved" leaves cache and post alone. After saving, the cached journal
        // feeds are dropped first, then this post is loaded again.
        onFinishEditing: (outcome) => {
          if (outcome !== "saved") return;
          reset(["journal"]);
          void this.reloadItem();
        },
        ltiLaunchId: getLtiLaunchId(),
      },
    );
    // True only for another tab within an LTI session; another tab outside of one gives false.
    place.onOpenEditor?.(isLtiSession() && isInOtherTab);
  };

  reloadItem = async (): Promise<void> => {
    // The feed item draws its cover for as long as this is true. It is lowered only when the await
    // below returns normally, so that call must not be swapped for one that can reject.
    this.isReloading = true;
    await orTell(reloadItem(this.item, this.place));
    this.isReloading = false;
  };

  /** Somebody comes back from changing this very post. */
  async resume(): Promise<void> {
    // Every mounted card asks this, and only the one whose post was being edited goes on.
    if (feedStateService.editingItemId !== this.item.item_id) return;
    // Asked while the editing is still noted, before finishEditing ends it. The modal opens again
    // only after the reload, and not where the post stands by itself already.
    const wasOpen = feedStateService.shouldRestoreJournalItemModal();
    feedStateService.finishEditing();
    await this.reloadItem();
    if (wasOpen && !this.place.notClickable) this.openItemModal({ pageIndex: 0 });
  }

  openTaggedFoldersEditor = (): void => {
    const { item, place } = this;
    const onFiled = ({ removed }: ChangedIds) => {
      // Runs after any filing, whether or not a folder was taken away.
      classDataManager.noteStudentsChange();
      // They may have gone on to another folder meanwhile.
      const shown = router.current?.params.folderId;
      // With folder "a" open and "a" and "b" removed, the post leaves the feed. With no folder in
      // the address it stays, since nothing on show depends on the filing.
      if (shown && removed.includes(shown)) place.removeFromFeedFn?.(item);
    };
    openFoldersEditor({ item, onFiled });
  };

  /** The activity that the post answers: with all answers, or to read where nothing is to be done any more. */
  openActivity = async (): Promise<void> => {
    const { class_id, in_response_to_prompt_id: promptId = "", is_class_archived } = this.item;
    // Taken before the wait, so that isHere can tell afterwards whether one is still at the same
    // place. Without it a slow answer could open a modal over another page.
    const isHere = watchPlace();
    trackScreenEvent("clickInResponseToLesson", "feed");
    try {
      const activity = await this.openingActivity.run(() =>
        getActivityById(promptId, router.current?.params.classId),
      );
      // Ends quietly if no activity came back or the viewer has moved on.
      if (!activity || !isHere()) return;
      if (this.isParent || is_class_archived) features.openActivityViewModal({ activity });
      else features.openActivityResponses({ activity });
    } catch (error) {
      // The failure is logged with its title and the class, and then told to the viewer as well.
      const { error_title } = errorWords(error);
      const details = { action: "feed_item_open_prompt", error: error_title, class_id };
      loggingService.info("Failed to Retrieve Prompt", details);
      void tellError(error);
    }
  };

  clickTaggedStudent = (studentId?: string): void => {
    const { classId, blogId } = router.current?.params ?? {};
    const { feedType } = this.place;
    // The class in the address goes before the post's own. Without a studentId the same call leads
    // to the journal with no student chosen.
    goToJournal({ classId: classId ?? this.item.class_id ?? "", feedType, blogId, studentId });
  };
}
