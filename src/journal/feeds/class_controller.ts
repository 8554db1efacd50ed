import {
  autorun,
  compareStructural,
  computed,
  computedStruct,
  observable,
  observableRef,
  reaction,
  runInAction,
} from "mobx";
import { accountService } from "../../console/account/account_service";
import { alertService } from "../../console/alerts/alert_service";
import { FEED_TYPES, SIGN_IN_MODES } from "../../console/constants/states";
import { classDataManager } from "../../console/data/class_data_manager";
import { reset } from "../../console/feed_cache/feed_response_cache";
import { featureFlagsService } from "../../console/flags/feature_flags_service";
import {
  findFolder,
  getFeedType,
  goToJournal,
  readFilter,
  type JournalFilter,
} from "../../console/navigation/journal_path";
import { navService } from "../../console/navigation/nav_service";
import { notificationService } from "../../console/navigation/notification_service";
import type { ServerRequest } from "../../console/requests/server_request";
import { serverService } from "../../console/requests/server_service";
import { ScreenController, type OpenRoute } from "../../console/screen";
import { updateAppConfig } from "../../console/start/app_config";
import { trackingService } from "../../console/tracking/tracking_service";
import { utilService } from "../../console/utils/util_service";
import { callbacksService } from "../../core/callbacks/callbacks_service";
import { FEATURE_FLAGS } from "../../core/flags/feature_flags";
import type { ErrorDict } from "../../core/records/errors";
import type { ItemRecord, JournalFeedPage } from "../../core/records/item";
import type { StudentGroup } from "../../core/records/school";
import { trackAngularEvent } from "../../core/tracking/analytics";
import { dropSecondPress } from "../../design/gestures/drop_second_tap";
import type { FeedActions } from "../card/feed_card";
import type { JournalFilterRecord } from "../filters/journal_filter_bar";
import { changePost, orTell } from "../records/change_post";
import { entryId, holdEntries, type HeldComment, type HeldEntry, type HeldItem } from "../records/held_item";
import * as moderation from "../records/moderation";
import type { FeedStateService } from "./feed_state_service";
import { feedStateService } from "./feed_state_service";
import { findTaggedPerson } from "./find_tagged_person";
import { filterParams, requestJournalPage } from "./journal_page";
import { PagedList, type ListState } from "./paged_list";
import { pinInList, unpinInList } from "./pin_in_list";

interface RefreshReply {
  should_refresh: boolean;
  button_title: string;
}

/** The journal of a class as its teachers see it: the feed, what waits for them, and the calendar. */
export class ClassController extends ScreenController {
  readonly classId = this.route.params.classId ?? "";
  readonly list: PagedList<HeldEntry>;
  /** The post from whose editor somebody comes back. */
  @observable accessor startId: string | null = null;

  @observable accessor hasAccessToClass = false;
  @observable accessor isArchivedClass = false;
  @observableRef accessor studentGroups: readonly StudentGroup[] = [];
  /** The service's words for posts that have come meanwhile. */
  @observable accessor refreshTitle: string | null = null;
  @observableRef accessor approveRequest: ServerRequest | null = null;

  constructor(route: OpenRoute) {
    super(route);
    this.list = new PagedList<HeldEntry>({
      state: feedStateService as FeedStateService & ListState<HeldEntry>,
      idOf: entryId,
      request: (startKey, onPage, onFailure) =>
        requestJournalPage(
          { classId: this.classId, feedType: this.feedType, ...this.filter },
          startKey,
          (page) => {
            onPage({ entries: holdEntries(page.items.objects), nextKey: page.items.last_key });
            this.#takeCounts(page, startKey);
          },
          onFailure,
        ),
    });
    const keepsFeed = feedStateService.shouldScrollToEditedItem() && !this.isCalendar;
    if (keepsFeed) runInAction(() => (this.startId = feedStateService.editingItemId));
    else feedStateService.reset();
  }

  /* Which posts: their changes keep the screen */

  @computed get feedType(): string {
    return getFeedType(this.route.params);
  }

  @computedStruct get filter(): JournalFilter {
    return readFilter(this.route.params);
  }

  get isQueue(): boolean {
    return this.feedType === FEED_TYPES.unapproved;
  }

  get isCalendar(): boolean {
    return this.feedType === FEED_TYPES.calendar;
  }

  override start(): void {
    if (!this.#checkAccess()) return;
    runInAction(() => (this.hasAccessToClass = true));
    accountService.setLastAccessedClassId(this.classId);
    updateAppConfig({ useShortHeader: true });
    this.#openView();
    this.onLeave(
      reaction(
        () => [this.feedType, this.filter],
        () => this.#changeView(),
        { equals: compareStructural },
      ),
    );
    classDataManager.getStudentGroups(this.classId).then(
      (groups) => runInAction(() => (this.studentGroups = groups)),
      (error: ErrorDict) => void utilService.handleRequestError(error),
    );
    this.onLeave(() => this.list.stop());
    this.onLeave(
      callbacksService.register(classDataManager.EVENTS.SKILLS_RATING_SCALE_UPDATED, () =>
        this.refreshEntireFeed(),
      ),
    );
    // It may also have been decided about below its post.
    this.onLeave(
      callbacksService.register(moderation.COMMENT_DECIDED, (id: string) => this.#removeDecided(id)),
    );
    this.onLeave(autorun(() => this.#describePage()));
  }

  #openView(): void {
    updateAppConfig({ view: this.feedType });
    if (this.isCalendar) return;
    if (this.startId) this.#askForNewPosts();
    else this.list.loadMoreItems();
  }

  #changeView(): void {
    this.list.clear();
    feedStateService.reset();
    runInAction(() => {
      this.startId = null;
      this.refreshTitle = null;
    });
    window.scrollTo(0, 0);
    this.#openView();
  }

  #checkAccess(): boolean {
    const mayCome =
      accountService.canAccessToClass(this.classId) ||
      accountService.isAdmin() ||
      accountService.isOrgAdmin() ||
      accountService.isDistrictAdmin();
    if (mayCome) return true;
    if (accountService.canAccessArchivedClass(this.classId)) {
      runInAction(() => (this.isArchivedClass = true));
      alertService.openAlertModal(
        "Class Archived",
        "Please create a new class or unarchive this class in Account Settings. If you keep seeing this message, please clear your bookmarks and browser cache/cookies.",
      );
    } else {
      navService.goToAccountHomeWithoutAccess();
    }
    return false;
  }

  /** The frame around the journal, once the class is known. */
  #describePage(): void {
    const { name, org_id, archived, student_sign_in_mode_v2 } = this.classInfo;
    if (!name) return;
    const isGoogle = student_sign_in_mode_v2 === SIGN_IN_MODES.google;
    updateAppConfig({
      showItemButton: true,
      showBlogView: true,
      showFilterButton: true,
      showJoinCodeButton: isGoogle,
      showClassCodeButton: !isGoogle,
      showPageTitleMobile: true,
      pageTitle: [{ text: name }],
      screenReaderPageTitle: `${this.isQueue ? "Unapproved Posts" : "Journal"}${archived ? " (archived)" : ""}`,
    });
    accountService.setCurrentMenuItem(this.classInfo as { class_id: string });
    accountService.setLastAccessedOrgId(org_id);
  }

  get classInfo() {
    return classDataManager.classInfo(this.classId);
  }

  @computed get studentFilter() {
    const { studentId } = this.filter;
    return (
      classDataManager.getStudent(this.classId, studentId) ?? findTaggedPerson(this.list.items, studentId)
    );
  }

  @computed get studentGroupFilter() {
    const { groupId } = this.filter;
    return this.studentGroups.find(({ person_group_id }) => person_group_id === groupId) ?? null;
  }

  @computed get folderFilter() {
    return findFolder(this.classId, this.filter.folderId);
  }

  get unapprovedCounts() {
    return notificationService.getClassBadgeCounts(this.classId);
  }

  /** How many posts and comments "Approve All" approves. */
  get waitingCount(): number {
    return feedStateService.unapprovedItemInfo.length;
  }

  #takeCounts({ unapproved_item_info, unapproved_item_count }: JournalFeedPage, startKey: string | null) {
    runInAction(() => {
      if (unapproved_item_info) feedStateService.unapprovedItemInfo = unapproved_item_info;
      if (!startKey) this.refreshTitle = null;
    });
    // Narrowed to a student, the service counts that student's posts alone.
    if (unapproved_item_count != null && !this.filter.studentId) {
      notificationService.updateUnapprovedItemBadgeCount(this.classId, unapproved_item_count);
    }
  }

  /** The feed that was kept may be old by now. */
  #askForNewPosts(): void {
    const newest = Math.max(
      ...this.list.items.map((entry) => (entry.type === "item" ? entry.item : entry.comment).create_date),
    );
    const request = serverService.makeGetRequest<RefreshReply>(
      this.isQueue ? "/api/class/approval_queue_v2/should_refresh" : "/api/class/feed/should_refresh_v2",
      { class_id: this.classId, ...filterParams(this.filter), timestamp: newest },
      ({ should_refresh, button_title }) => {
        // By now these may be other posts.
        if (this.startId && should_refresh) runInAction(() => (this.refreshTitle = button_title));
      },
      utilService.handleRequestErrorSilently,
    );
    this.onLeave(() => request.cancel());
  }

  refreshEntireFeed = (): void => {
    reset();
    runInAction(() => (this.refreshTitle = null));
    this.list.refresh();
  };

  /* What one does with posts and comments */

  /** One object for all cards, so that none is drawn again for nothing. */
  readonly actions: FeedActions = {
    approveItemFn: async (item) => {
      if (await moderation.approveSingleItemAsync(item)) this.#removeDecided(item.item_id);
    },
    sendBackAsDraftItemFn: async (item) => {
      const wasWaiting = moderation.isWaiting(item);
      const isSentBack = await moderation.sendBackSingleItemAsDraft(item);
      if (isSentBack && wasWaiting) this.#removeDecided(item.item_id);
    },
    deleteItemFn: (item) => this.#deleteItem(item),
    pinItemFn: (item) => pinInList(this.list, item),
    unpinItemFn: (item) => unpinInList(this.list, item),
    removeFromFeedFn: (item) => this.#removePost(item),
    onItemApprovalFromModalFn: (item) => {
      if (this.isQueue) this.#removeDecided(item.item_id);
      else this.refreshEntireFeed();
    },
  };

  approveComment = async (comment: HeldComment): Promise<void> => {
    const reply = await moderation.approveComment(comment);
    if (!reply) return;
    // An answer changes the post that it stands under.
    runInAction(() => {
      feedStateService.unapprovedItemInfo = feedStateService.unapprovedItemInfo.map((entry) => ({
        ...entry,
        ...reply.updated_item_versions[entry.obj_id],
      }));
      for (const entry of this.list.items) {
        const version = reply.updated_item_versions[entryId(entry)]?.version;
        if (entry.type === "item" && version) entry.item.version = version;
      }
    });
  };

  /** With the answers to it that still wait. */
  #removePost({ item_id }: HeldItem): void {
    for (const entry of this.list.items) {
      const isItsAnswer = entry.type === "comment" && entry.comment.item?.item_id === item_id;
      if (isItsAnswer) this.#removeDecided(entry.comment.comment_id);
    }
    this.#removeDecided(item_id);
  }

  #removeDecided(id: string): void {
    runInAction(() => {
      feedStateService.unapprovedItemInfo = feedStateService.unapprovedItemInfo.filter(
        ({ obj_id }) => obj_id !== id,
      );
    });
    const position = this.list.items.findIndex((entry) => entryId(entry) === id);
    if (position < 0) return;
    // The buttons of the next one come up under the pointer.
    if (this.isQueue) dropSecondPress();
    this.list.remove(id);
    const next = this.list.items[position] ?? this.list.items.at(-1);
    if (next) requestAnimationFrame(() => takeUpLostFocus(entryId(next)));
  }

  async #deleteItem(item: HeldItem): Promise<void> {
    const remove = async () => {
      if (await moderation.deleteSingleItemAsync(item)) this.#removePost(item);
    };
    if (!this.isQueue || !item.published_to_blog) return remove();
    alertService.openMultiOptionModal(null, "Are you sure?", [
      { text: "Delete Item From Class", status: "DANGER", id: "delete", callback: () => void remove() },
      {
        text: "Remove from Blog",
        status: "NEUTRAL",
        id: "remove-from-blog",
        callback: () => void this.#removeFromBlog(item),
      },
      { text: "Cancel", status: "CANCEL", id: "cancel" },
    ]);
    return undefined;
  }

  async #removeFromBlog(item: HeldItem): Promise<void> {
    const params = {
      item_id: item.item_id,
      class_id: this.classId,
      lti_launch_id: this.route.params.lti_launch_id,
    };
    const change = changePost<{ item: ItemRecord }>("/api/item/remove_blog", params, item);
    const reply = await orTell(change);
    if (!reply) return;
    runInAction(() => (item.published_to_blog = reply.item.published_to_blog));
    alertService.openAlertModal(
      "Warning",
      "You will still need to approve this item if you want it to show in your student's journal.",
    );
  }

  bulkApproveItems = async (): Promise<void> => {
    trackAngularEvent("ApprovalQueueApproveAll", "", { class_id: this.classId });
    trackingService.trackGenericEvent("item_approval", "bulk_approve_clicked");
    const { filter } = this;
    const entries = feedStateService.unapprovedItemInfo;
    const request = await moderation.bulkApproveItems(
      this.classId,
      entries,
      ({ updated_item_versions }) => {
        reset(["journal"]);
        if (!this.isQueue || this.filter !== filter) return;
        // What somebody has changed meanwhile still waits for a look at it.
        if (Object.keys(updated_item_versions).length < entries.length) {
          this.refreshEntireFeed();
          return;
        }
        runInAction(() => (feedStateService.unapprovedItemInfo = []));
        this.list.finishEmpty();
      },
      (error) => void utilService.handleRequestError(error),
    );
    runInAction(() => (this.approveRequest = request as ServerRequest | null));
  };

  /* Ways to other views */

  goToUnapprovedItems = (): void => {
    trackAngularEvent("ReviewUnapprovedPosts", "ClassJournalFeed", { class_id: this.classId });
    navService.goToPath(`/class/${encodeURIComponent(this.classId)}/display/unapproved`);
  };

  goToClassFeed = (): void => {
    navService.goToPath(`/class/${encodeURIComponent(this.classId)}`);
  };

  goToFilteredView = ({ students, groups }: JournalFilterRecord): void => {
    const studentOrGroupId = students?.[0] ?? groups?.[0];
    const { studentId, groupId } = this.filter;
    if (studentOrGroupId === (studentId ?? groupId)) return;
    const { blogId, timestamp } = this.route.params;
    goToJournal({ classId: this.classId, feedType: this.feedType, blogId, timestamp, studentOrGroupId });
  };

  get usesFilterBar(): boolean {
    return Boolean(featureFlagsService.variation(FEATURE_FLAGS.ENABLE_REACT_FILTER_BAR));
  }
}

/** Whoever decides by keyboard goes on with the next post: the focus went with the buttons of the last one. */
function takeUpLostFocus(id: string): void {
  if (document.activeElement !== document.body) return;
  const post = document.getElementById(id)?.querySelector("article");
  if (!post) return;
  post.tabIndex = -1;
  post.focus({ preventScroll: true });
}
