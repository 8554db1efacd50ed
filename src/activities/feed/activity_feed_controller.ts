import { computed, observable, reaction } from "mobx";
import { orTell } from "../../console/alerts/or_tell";
import { classDataManager } from "../../console/data/class_data_manager";
import { badgeCountsService } from "../../console/navigation/badge_counts_service";
import { classService } from "../../console/navigation/class_service";
import { navService } from "../../console/navigation/nav_service";
import { findFolder } from "../../console/navigation/journal_path";
import { renewWithBadge } from "../../console/navigation/renew_with_badge";
import { router } from "../../console/router/console_router";
import { watchPlace } from "../../console/router/watch_place";
import { ScreenController, type OpenRoute } from "../../console/screen";
import { trackingService } from "../../console/tracking/tracking_service";
import { accountStore } from "../../core/account/account_store";
import type { Activity } from "../../core/records/activity";
import { trackScreenEvent } from "../../core/tracking/analytics";
import {
  awaitsName,
  closeCampaign,
  feedStateService,
  leaveGoneFilter,
  showsCampaign,
  type FeedStateService,
} from "../../journal";
import { PagedList, type ListState } from "../../console/data/paged_list";
import { ActivityCalendar } from "../calendar/activity_calendar";
import { SCREEN } from "../card/respond";
import { openBulkArchive } from "../dialogs";
import { openActivityResponses } from "../open_activity";
import { bulkArchiveActivities } from "../requests";
import { activities, getActivityById } from "../../console/data/activities";
import { saveSignupActivity } from "../../console/account/save_signup_activity";
import { feedPages } from "./feed_page";
import { getFeedQuestion, viewerOf } from "./feed_question";

/** What a class has to do. Its filter, and its folder, stand in the address. */
export class ActivityFeedController extends ScreenController {
  /**
   * Fields are set from top to bottom once the parent constructor has returned, so these three
   * must stand above the calendar, question and list that read them.
   */
  readonly classId = this.route.params.classId ?? "";
  readonly filter = this.route.params.filter;
  readonly folderId = this.route.params.folderId;
  /** In the place of the list. */
  readonly calendar =
    this.filter === "calendar"
      ? new ActivityCalendar(this.classId, this.folderId, this.route.params.timestamp)
      : undefined;
  readonly isInstructor = accountStore.isInstructor();
  /**
   * An observable copy of the answer, so that closing the campaign takes the banner away at once.
   */
  @observable accessor showsCampaign = showsCampaign();
  readonly #question = getFeedQuestion(viewerOf(accountStore.currentRole), this.filter);

  /** What is archived or published here belongs to another view from then on. */
  readonly list = new PagedList<Activity>({
    state: feedStateService as FeedStateService & ListState<Activity>,
    idOf: ({ prompt_id }) => prompt_id,
    page: () => router.location,
    // An activity without a state stays listed; a deleted one goes whatever its state.
    isListed: ({ prompt_id, state }) =>
      !activities.deleted.has(prompt_id) && (!state || this.#question.states.includes(state)),
    ...feedPages(this, this.#question, (count) => {
      // Set before the badge: the reaction in `start` compares the badge with this number, and in
      // the other order the list's own count would look like news and cause another renewal.
      this.#toDo = count;
      badgeCountsService.setActivitiesCount(this.classId, count);
    }),
  });
  /** How much a student had to do when the list came. */
  #toDo: number | undefined;
  /** The activity from whose answers somebody left to change one: the list is as they left it. */
  readonly startId =
    feedStateService.shouldRestoreResponses() && !this.calendar
      ? feedStateService.viewingActivityModalId
      : null;

  constructor(route: OpenRoute) {
    super(route);
    // `startId` has been read by now, since fields are set before this body runs. Without an
    // activity to return to, the kept feed state is dropped and the list begins afresh.
    if (!this.startId) feedStateService.reset();
  }

  get classInfo() {
    return classDataManager.get(this.classId);
  }

  @computed get folder() {
    return findFolder(this.classId, this.folderId);
  }

  /**
   * When `awaitsName()` holds, the account home takes this screen's place before anything is
   * loaded or watched, so there is nothing to undo.
   */
  override start(): void {
    if (awaitsName()) {
      navService.goToAccountHome().replace();
      return;
    }
    this.onLeave(() => this.list.stop());
    this.onLeave(leaveGoneFilter(this.classId, () => ({ folderId: this.folderId })));
    void saveSignupActivity(this.classId);
    if (!this.calendar) {
      // A restored list already has its items and is not loaded again here; it is renewed after
      // the answers are closed.
      if (!this.list.items.length) this.list.loadMoreItems();
      if (this.isInstructor) this.onLeave(this.#showPinnedFirst());
      // Tablets sleep between two lessons.
      document.addEventListener("visibilitychange", this.#renewInSight);
      this.onLeave(() => document.removeEventListener("visibilitychange", this.#renewInSight));
      // A student's badge hears first of what is assigned meanwhile.
      this.onLeave(
        reaction(
          () => badgeCountsService.getClassBadgeCounts(this.classId).activityCount,
          (count) => count !== this.#toDo && this.#renewInSight(),
        ),
      );
      // A teacher's hears first of what is handed in.
      this.onLeave(
        renewWithBadge(() => {
          // Read inside the function so that changes of the counts are noticed. Students give an
          // empty list, as the reaction on `activityCount` serves them.
          const badge = badgeCountsService.getClassBadgeCounts(this.classId);
          return this.isInstructor ? [badge.unapprovedItemCount, badge.notificationCount] : [];
        }, this.#renewInSight),
      );
    }
    void this.#openNamedActivity();
  }

  /**
   * A hidden page skips the renewal and catches up when it comes into sight, because the
   * visibility listener calls this same function. It is a field, not a method, so that adding and
   * removing the listener use one identical function.
   */
  readonly #renewInSight = (): void => {
    if (!document.hidden) this.renew();
  };

  /** Behind what is on show. */
  readonly renew = (): void => {
    void (this.calendar ? this.calendar.loadCounts() : this.list.renew());
  };

  /** The pinned ones stand on top, and in sight, from the moment that somebody pins one. */
  #showPinnedFirst(): () => void {
    // Runs on later changes of `lastPin`, not at the start. Unpinning reorders the list too, but
    // does not scroll. What is returned ends the watching.
    return reaction(
      () => activities.lastPin,
      (pin) => {
        this.list.reorder(pinnedFirst);
        if (pin?.is_pinned) window.scrollTo({ top: 0 });
      },
    );
  }

  /** The one of the address, or the one whose answers somebody left to change one of them. */
  async #openNamedActivity(): Promise<void> {
    const named = this.route.params.activity;
    const promptId = this.startId ?? named;
    if (!promptId) return;
    // Taken before the first wait, so that moving elsewhere during the request or while the
    // answers are open is noticed afterwards.
    const isHere = watchPlace();
    const activity = await orTell(getActivityById(promptId, this.classId));
    if (activity && isHere()) await this.openResponses(activity).closed;
    if (!isHere()) return;
    // Waits until the answers are closed, then clears the search part in place, without a new
    // history entry. If the activity could not be fetched, the address stays as it was.
    if (activity && named) router.location.setSearch({}).replace();
    if (this.startId) void this.list.renew();
  }

  readonly openResponses = (activity: Activity) => {
    trackScreenEvent("ActivitiesOpen1Up", SCREEN);
    return openActivityResponses({ activity });
  };

  readonly refresh = (): void => this.list.refresh();

  readonly closeCampaign = (): void => {
    closeCampaign();
    this.showsCampaign = false;
  };

  readonly openLibrary = (): void => {
    trackScreenEvent("ActivitiesEmptyStateGoToLibrary", SCREEN, { class_id: this.classId });
    trackingService.trackGenericEvent(
      trackingService.CATEGORIES.OPEN_PROMPT_LIBRARY,
      "activities_tab_empty_state",
    );
    classService.openActivityLibraryPage();
  };

  readonly archiveMany = async (): Promise<void> => {
    const endDate = await openBulkArchive().result;
    // Without a date, or when archiving did not succeed, the list is left alone.
    if (!endDate || !(await bulkArchiveActivities(this.classId, endDate))) return;
    this.refresh();
  };
}

/**
 * Pinned before unpinned, then the latest publish date first; a missing date counts as 0 and sinks
 * to the end of its group. Dates 9 and 7 unpinned with 5 pinned come out as 5, 9, 7. `toSorted`
 * returns a new array and leaves the given one as it is.
 */
function pinnedFirst(entries: readonly Activity[]): readonly Activity[] {
  return entries.toSorted(
    (first, second) =>
      Number(Boolean(second.is_pinned)) - Number(Boolean(first.is_pinned)) ||
      (second.publish_date ?? 0) - (first.publish_date ?? 0),
  );
}
