/*
 * Runs the journal of one class from the moment it opens until it is left. The route's params give
 * the feed type and the filter, and a change of either empties the list and opens the view again.
 * Starting settles access first, then loads, then sets up reactions, which are handed to onLeave
 * so that they end with the screen. The held posts and the entries that await approval live in
 * feedStateService, which outlasts this controller; the constructor therefore decides whether to
 * keep or empty it.
 */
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
import { introduceOfficeHours } from "../../accounts";
import { changeSession } from "../../console/account/account_session";
import { accountStore } from "../../core/account/account_store";
import { rememberSchool } from "../../core/account/open_account";
import { saveSignupActivity } from "../../console/account/save_signup_activity";
import { orTell, untilItComes } from "../../console/alerts/or_tell";
import { FEED_TYPES } from "../../console/constants/states";
import { classDataManager } from "../../console/data/class_data_manager";
import { reset } from "../../console/feed_cache/feed_response_cache";
import { leaveGoneFilter } from "../filters/gone_filter";
import {
  filterParams,
  findFolder,
  getFeedType,
  goToJournal,
  readFilter,
  type JournalFilter,
} from "../../console/navigation/journal_path";
import { navService } from "../../console/navigation/nav_service";
import { badgeCountsService } from "../../console/navigation/badge_counts_service";
import { ScreenController, type OpenRoute } from "../../console/screen";
import { trackingService } from "../../console/tracking/tracking_service";
import { router } from "../../console/router/console_router";
import { get } from "../../core/api/request";
import { flagStore } from "../../core/flags/flag_store";
import type { ApprovalInfoEntry, JournalFeedPage } from "../../core/records/item";
import type { StudentGroup } from "../../core/records/class_info";
import { trackScreenEvent } from "../../core/tracking/analytics";
import { OneAtATime } from "../../core/utils/one_at_a_time";
import { dropSecondPress } from "../../design/gestures/second_press";
import type { FeedActions } from "../card/feed_card_place";
import {
  approveAll,
  approvePost,
  deleteFromQueue,
  deletePost,
  isApprovalOfAllConfirmed,
  sendBackPost,
} from "../records/moderation";
import { entryId, posts, type PostEntry } from "../records/posts";
import { approvalEntry, waits } from "../records/undecided";
import { feedActions } from "./feed_actions";
import { feedStateService, type FeedStateService } from "./feed_state_service";
import { findTaggedPerson } from "./find_tagged_person";
import { getKeptJournalPage, requestJournalPage } from "./journal_page";
import { withNewPostFirst } from "./new_post";
import { PagedList, type ListState } from "../../console/data/paged_list";

interface RefreshReply {
  should_refresh: boolean;
  button_title: string;
}

/** The journal of a class as its teachers see it: the feed, what waits for them, and the calendar. */
export class ClassController extends ScreenController {
  /**
   * Field initializers run after super(route) has returned, which is why the route can be read
   * here.
   */
  readonly classId = this.route.params.classId ?? "";
  readonly list = new PagedList<PostEntry>({
    state: feedStateService as FeedStateService & ListState<PostEntry>,
    idOf: entryId,
    page: () => router.location,
    // A held entry that fails this test is missing from list.items. In the queue a decided post
    // thus disappears without a request, and the reaction in start notices it.
    isListed: (entry) => posts.isThere(entry) && (!this.isQueue || waits(entry)),
    // Undefined tells the list that no page was kept for this place.
    kept: () => {
      const items = getKeptJournalPage(this.#place)?.items;
      return items && { entries: posts.takeEntries(items.objects), nextKey: items.last_key };
    },
    // A null startKey asks for the first page, and there alone a new post is put in front. The
    // counts of an aborted request are dropped because #takeCounts reads the present filter, which
    // may no longer be the one that was asked for.
    request: async (startKey, signal, shown) => {
      const page = await requestJournalPage(this.#place, startKey, signal, shown);
      if (!signal.aborted) this.#takeCounts(page, startKey);
      const entries = posts.takeEntries(page.items.objects);
      return { entries: startKey ? entries : withNewPostFirst(entries), nextKey: page.items.last_key };
    },
  });
  /** The post from whose editor somebody comes back. */
  @observable accessor startId: string | null = null;

  /**
   * Stays false until start has passed the access check, and also for an archived class, which has
   * its own flag below.
   */
  @observable accessor hasAccessToClass = false;
  @observable accessor isArchivedClass = false;
  @observableRef accessor studentGroups: readonly StudentGroup[] = [];
  /** The service's words for posts that have come meanwhile. */
  @observable accessor refreshTitle: string | null = null;
  readonly approvingAll = new OneAtATime();

  constructor(route: OpenRoute) {
    super(route);
    // Whoever returns from the editor finds the held posts again, and the feed can start at the
    // edited one. Otherwise the shared state is emptied here, before the first load, so that posts
    // from an earlier feed don't stand in this one.
    const keepsFeed = feedStateService.shouldScrollToEditedItem() && !this.isCalendar;
    if (keepsFeed) this.startId = feedStateService.editingItemId;
    else feedStateService.reset();
  }

  /* Which posts: their changes keep the screen */

  @computed get feedType(): string {
    return getFeedType(this.route.params);
  }

  /**
   * Compared by structure, an equal filter keeps its old object. The check with !== in approveAll
   * depends on this: a new object with the same ids would look like a change of view.
   */
  @computedStruct get filter(): JournalFilter {
    return readFilter(this.route.params);
  }

  /**
   * Put together at each use, so a request after a change of view asks for the new place.
   */
  get #place() {
    return { classId: this.classId, feedType: this.feedType, ...this.filter };
  }

  get isQueue(): boolean {
    return this.feedType === FEED_TYPES.unapproved;
  }

  get isCalendar(): boolean {
    return this.feedType === FEED_TYPES.calendar;
  }

  /**
   * Nothing is requested before access is settled. The reaction to feed type and filter doesn't
   * fire at once, so #openView does the first load and #changeView the later ones.
   */
  override start(): void {
    if (!this.#checkAccess()) return;
    this.hasAccessToClass = true;
    this.#openView();
    // The expression makes a new array each time it runs. Compared by reference, each run would
    // count as a change and empty the feed.
    this.onLeave(
      reaction(
        () => [this.feedType, this.filter],
        () => this.#changeView(),
        { equals: compareStructural },
      ),
    );
    void saveSignupActivity(this.classId);
    // Firing at once makes this the first load of the groups as well as the later ones.
    this.onLeave(
      reaction(
        () => classDataManager.versions.groups,
        () => void this.#loadGroups(),
        { fireImmediately: true },
      ),
    );
    this.onLeave(
      leaveGoneFilter(this.classId, () => ({
        ...this.filter,
        // The posts of a student who has left the class still stand there.
        studentId: this.list.isEmpty ? this.filter.studentId : undefined,
      })),
    );
    this.onLeave(introduceOfficeHours());
    this.onLeave(() => this.list.stop());
    // The first arrival of the colours is no change of scale: from undefined to 5 nothing happens,
    // from 5 to 4 the feed is refreshed.
    this.onLeave(
      // With another scale the service has changed all ratings. Each step of it has a colour.
      reaction(
        () => this.classInfo.skills_color_scheme_colors?.length,
        (now, before) => now && before && this.refreshEntireFeed(),
      ),
    );
    this.onLeave(
      reaction(
        () => this.list.items,
        (items, before) => this.isQueue && this.#leaveDecided(items, before),
      ),
    );
    // With a count of 2 and an empty queue the list is renewed. A count of 0 leaves nothing to
    // fetch, and a queue that still shows posts is left as it is.
    this.onLeave(
      // Where nothing waits any more, the badge hears first of what comes next.
      reaction(
        () => this.unapprovedCounts.unapprovedItemCount,
        (count) => count && this.isQueue && this.list.isEmpty && void this.list.renew(),
      ),
    );
    this.onLeave(autorun(() => this.#rememberClass()));
  }

  /**
   * Recognises a decision by a post that is still held but no longer listed; a change of view
   * empties what is held, so it doesn't match. Say A and B were listed and now B alone, with A
   * still held: a second press is dropped. Had A been the last one, the feed would be refreshed
   * too.
   */
  #leaveDecided(items: readonly PostEntry[], before: readonly PostEntry[]): void {
    const { items: held } = feedStateService;
    // Somebody may just have gone to another view.
    if (!before.some((entry) => held.includes(entry) && !items.includes(entry))) return;
    // The buttons of the next post come up under the pointer.
    dropSecondPress();
    // More may have come since the list was opened.
    if (!items.length) this.refreshEntireFeed();
  }

  /**
   * A failure is told once and the load is tried again at a later press, until the signal ends it
   * when the screen is left. Without a result the former groups stay.
   */
  async #loadGroups(): Promise<void> {
    const load = () => classDataManager.getStudentGroups(this.classId);
    const groups = await orTell(untilItComes(load, this.signal));
    if (groups) this.studentGroups = groups;
  }

  /**
   * The calendar doesn't use the list. With a startId the posts are still held from before, so it
   * is enough to ask whether newer ones exist.
   */
  #openView(): void {
    if (this.isCalendar) return;
    if (this.startId) void this.#askForNewPosts();
    else this.list.loadMoreItems();
  }

  #changeView(): void {
    this.list.clear();
    feedStateService.reset();
    // The startId must be gone before #openView runs. Otherwise that would merely ask for newer
    // posts, and the list just emptied would stay empty.
    runInAction(() => {
      this.startId = null;
      this.refreshTitle = null;
    });
    window.scrollTo(0, 0);
    this.#openView();
  }

  /**
   * Any admin passes without the class being looked up. For an archived class the person stays, so
   * that the screen can say so; without any access they are sent home. Both of these return false,
   * which stops start before its first request.
   */
  #checkAccess(): boolean {
    if (accountStore.isAnyAdmin() || accountStore.canAccessToClass(this.classId)) return true;
    this.isArchivedClass = accountStore.canAccessArchivedClass(this.classId);
    if (!this.isArchivedClass) void navService.goToAccountHomeWithoutAccess();
    return false;
  }

  /**
   * Without a name, the session and the remembered school stay as they are. The autorun in start
   * calls this again when the observables read here change.
   */
  #rememberClass(): void {
    const { name, org_id } = this.classInfo;
    if (!name) return;
    changeSession({ currentMenuItem: this.classInfo as { class_id: string } });
    rememberSchool(org_id);
  }

  get classInfo() {
    return classDataManager.get(this.classId);
  }

  /**
   * The class's own students are searched first, then the people tagged in the listed posts. The
   * second search can therefore succeed later, as more pages come in.
   */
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
    return badgeCountsService.getClassBadgeCounts(this.classId);
  }

  /** What "Approve All" approves: what is listed in the versions that somebody has seen. */
  @computed get waitingEntries(): readonly ApprovalInfoEntry[] {
    // Leads from an item's id to an approval entry built from the post as it is listed here.
    // Entries of other types are left out.
    const listed = new Map(
      this.list.items.flatMap((entry) =>
        entry.type === "item" ? [[entry.item.item_id, approvalEntry(entry.item)]] : [],
      ),
    );
    // The service may name posts that aren't listed yet. Of three named, with one decided and one
    // listed, two remain: the listed one in the version shown here, the other as the service gave
    // it.
    return feedStateService.unapprovedItemInfo
      .filter((entry) => !posts.isDecided(entry))
      .map((entry) => listed.get(entry.obj_id) ?? entry);
  }

  /**
   * Either part may be missing from an answer, and then the former value stays; a count of 0 is a
   * value and is passed on. A first page already brings what the refresh title announced, so the
   * title goes, while a later page leaves it.
   */
  #takeCounts({ unapproved_item_info, unapproved_item_count }: JournalFeedPage, startKey: string | null) {
    runInAction(() => {
      if (unapproved_item_info) feedStateService.unapprovedItemInfo = unapproved_item_info;
      if (!startKey) this.refreshTitle = null;
    });
    // Narrowed to a student, the service counts that student's posts alone.
    if (unapproved_item_count != null && !this.filter.studentId) {
      badgeCountsService.updateUnapprovedItemBadgeCount(this.classId, unapproved_item_count);
    }
  }

  /** The feed that was kept may be old by now. */
  async #askForNewPosts(): Promise<void> {
    // The latest date is sought over posts and comments alike, so it doesn't depend on the order
    // of the list.
    const newest = Math.max(
      ...this.list.items.map((entry) => (entry.type === "item" ? entry.item : entry.comment).create_date),
    );
    const path = this.isQueue
      ? "/api/class/approval_queue_v2/should_refresh"
      : "/api/class/feed/should_refresh_v2";
    const params = { class_id: this.classId, ...filterParams(this.filter), timestamp: newest };
    // A failed question counts as "nothing new": no title appears and no alert is raised.
    const reply = await get<RefreshReply>(path, params).catch(() => null);
    // By now these may be other posts.
    if (this.startId && reply?.should_refresh) this.refreshTitle = reply.button_title;
  }

  /**
   * The response cache is emptied before the list asks again, so that an old answer can't fill it.
   * As an arrow function it can be handed over as a handler and keep its "this".
   */
  refreshEntireFeed = (): void => {
    reset();
    this.refreshTitle = null;
    this.list.refresh();
  };

  /* What one does with posts and comments */

  /** One object for all cards, so that none is drawn again for nothing. */
  readonly actions: FeedActions = {
    ...feedActions(this.list),
    approveItemFn: approvePost,
    sendBackAsDraftItemFn: sendBackPost,
    // The queue is asked about at the moment of the press, so this one object stays right when the
    // feed type changes.
    deleteItemFn: (post) => (this.isQueue ? deleteFromQueue(post) : deletePost(post)),
  };

  approveAll = async (): Promise<void> => {
    trackScreenEvent("ApprovalQueueApproveAll", "", { class_id: this.classId });
    trackingService.trackGenericEvent("item_approval", "bulk_approve_clicked");
    // Both are taken before the confirmation opens. Posts that arrive while it is open aren't
    // approved along with the rest, and the filter can be compared afterwards.
    const { filter, waitingEntries } = this;
    if (!(await isApprovalOfAllConfirmed(waitingEntries))) return;
    const isDone = await this.approvingAll.run(() => approveAll(this.classId, waitingEntries));
    // After a run that wasn't completed, or once another view is open, the list is left alone.
    if (!isDone || !this.isQueue || this.filter !== filter) return;
    // What somebody has changed meanwhile still waits for a look at it.
    if (!waitingEntries.every((entry) => posts.isDecided(entry))) this.refreshEntireFeed();
  };

  /* Ways to other views */

  goToUnapprovedItems = (): void => {
    trackScreenEvent("ReviewUnapprovedPosts", "ClassJournalFeed", { class_id: this.classId });
    navService.goToPath(`/class/${encodeURIComponent(this.classId)}/display/unapproved`);
  };

  goToClassFeed = (): void => {
    navService.goToPath(`/class/${encodeURIComponent(this.classId)}`);
  };

  /**
   * Choosing what is already chosen does nothing, and neither does choosing nobody while no
   * student or group is set. The new filter is read from the id alone, so a chosen folder isn't
   * carried over, while the feed type, blog and timestamp are.
   */
  goToFilteredView = (studentOrGroupId?: string): void => {
    const { studentId, groupId } = this.filter;
    if (studentOrGroupId === (studentId ?? groupId)) return;
    const { blogId, timestamp } = this.route.params;
    const filter = readFilter({ studentOrGroupId });
    goToJournal({ classId: this.classId, feedType: this.feedType, blogId, timestamp, ...filter });
  };

  get usesFilterBar(): boolean {
    return flagStore.isOn("enable-react-filter-bar");
  }
}
