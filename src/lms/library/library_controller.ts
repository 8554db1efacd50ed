import { observable, observableRef, runInAction } from "mobx";
import {
  getActivityLibraryInfo,
  getSharedActivity,
  isOnOwnShelf,
  libraryFrame,
  writeLessonCopies,
  type LibraryMessage,
  type PageParameters,
} from "../../activities";
import { bookmarkActivity, getActivityById } from "../../console/data/activities";
import { orTell } from "../../console/alerts/or_tell";
import { openLaunchTab } from "../../console/navigation/open_in_launch";
import { router } from "../../console/router/console_router";
import { ScreenController } from "../../console/screen";
import { accountStore } from "../../core/account/account_store";
import { get } from "../../core/api/request";
import type { Activity, LibraryTab } from "../../core/records/activity";
import type { LtiLaunchClass } from "../../core/records/lms";
import { trackScreenEvent } from "../../core/tracking/analytics";
import { OneAtATime } from "../../core/utils/one_at_a_time";
import { tellFailure } from "../../design/dialogs/tell_failure";
import { loadi18nNamespaces, t } from "../../strings";
import { openSchedule } from "../dialogs";
import { orErrorPage } from "../../console/learning_platform/or_error_page";
import { handBack } from "./hand_back";

/** How reports call it. */
export const SCREEN = "LMSActivityLibrary";
const DETAILS = "lmsPromptDetailsView";

/** An activity by its id in the library, by that of the teacher's own copy, or both. */
interface ActivityIds {
  promptId?: string;
  userPromptId?: string;
}

/** A teacher chooses an activity for a course of their learning platform, and hands it back there. */
export class LmsLibraryController extends ScreenController {
  readonly #launchId = this.route.params.ltiLaunchId ?? "";
  /** Nothing can be chosen for a course before its class is known. */
  @observableRef accessor launchClass: LtiLaunchClass | undefined;
  @observableRef accessor tabs: readonly LibraryTab[] = [];
  @observableRef accessor tab: LibraryTab | undefined;
  /** Another number loads the tab's page anew. */
  @observable accessor visit = 0;
  @observable accessor isFrameLoading = true;
  /** Something is on its way that ends elsewhere; nothing else can be pressed meanwhile. */
  readonly work = new OneAtATime();
  @observableRef accessor details: Activity | undefined;

  get classId(): string | undefined {
    return this.launchClass?.class_id;
  }

  override start(): void {
    window.processPromptLibraryMessage = (message) => void this.#answer(message);
    this.onLeave(() => delete window.processPromptLibraryMessage);
    void this.#open();
  }

  async #open(): Promise<void> {
    const launchId = this.#launchId;
    const [launchClass, info] = await Promise.all([
      orErrorPage(get<LtiLaunchClass>("/api/lti/get_class", { launch_id: launchId })),
      orErrorPage(getActivityLibraryInfo(undefined, undefined, true)),
      loadi18nNamespaces(),
    ]);
    if (!launchClass || !info) return;
    if (!launchClass.class_id) {
      router.location.setPath(`/lti_app/teacher_setup/launch_id/${encodeURIComponent(launchId)}`).replace();
      return;
    }
    runInAction(() => Object.assign(this, { launchClass, tabs: info.tabs.objects }));
    this.goToTab(info.initial_tab_id ?? info.tabs.objects[0]?.id ?? "");
  }

  /** The current one opens anew. */
  goToTab = (tabId: string): void => {
    const tab = this.tabs.find(({ id }) => id === tabId);
    if (!tab) return;
    trackScreenEvent("lmsActivityLibraryTabSelected", SCREEN, { tabId });
    const visit = this.visit + 1;
    runInAction(() => Object.assign(this, { tab, visit, isFrameLoading: true, details: undefined }));
  };

  frameLoaded = (): void => {
    this.isFrameLoading = false;
  };

  /** What the pages of the library may ask for here. All else is for other places. */
  readonly #actions: Record<string, (parameters: PageParameters) => unknown> = {
    goToTab: ({ tabId }) => this.goToTab(tabId ?? ""),

    bookmarkPrompt: async ({ promptId, returnPromptObj }) => {
      if (!promptId) return undefined;
      trackScreenEvent("lmsActivityLibraryPromptBookmarked", SCREEN, { promptId });
      const saved = await orTell(bookmarkActivity(promptId, null, this.classId));
      if (!saved) return false;
      return returnPromptObj ? saved.duplicatedActivity : saved.duplicatedActivity.prompt_id;
    },

    createNewPrompt: () => this.#createActivity(),

    sharePrompt: ({ promptId, userPromptId }) => void this.#share({ promptId, userPromptId }),

    /** An activity of a lesson goes with the lesson: that is saved first, if the teacher hasn't done so. */
    shareContainedPrompt: async ({ promptId, userPromptId, containerId }) => {
      if (!promptId || !containerId) return;
      const copyId = userPromptId ?? (await this.work.run(() => this.#saveLesson(containerId, promptId)));
      if (copyId) void this.#share({ promptId, userPromptId: copyId });
    },

    viewPromptDetails: ({ promptId, userPromptId }) => {
      if (promptId || userPromptId) void this.#showDetails({ promptId, userPromptId });
    },
  };

  /** Only where the page waits for something. */
  async #answer({ action, messageId, parameters = {} }: LibraryMessage): Promise<void> {
    const run = Object.hasOwn(this.#actions, action) ? this.#actions[action] : undefined;
    const answer = await run?.(parameters);
    if (answer !== undefined) libraryFrame.bridge?.respond(messageId, answer);
  }

  /** In a tab of its own, as the frame is small. The new activity shows when the teacher comes back. */
  #createActivity(): void {
    const showAnew = () => this.goToTab(this.tabs[0]?.id ?? "");
    const followReturn = () => {
      if (document.visibilityState !== "visible") return;
      document.removeEventListener("visibilitychange", followReturn);
      showAnew();
    };
    if (!openLaunchTab("/activities/library/create/class", this.#launchId)) return;
    document.addEventListener("visibilitychange", followReturn);
    this.onLeave(() => document.removeEventListener("visibilitychange", followReturn));
    showAnew();
  }

  async #load({ promptId, userPromptId }: ActivityIds): Promise<Activity | undefined> {
    if (userPromptId) return orTell(getActivityById(userPromptId, this.classId));
    return promptId ? orTell(getSharedActivity(promptId)) : undefined;
  }

  /* Details */

  async #showDetails(ids: ActivityIds): Promise<void> {
    trackScreenEvent("lmsActivityLibraryPromptDetailsViewed", SCREEN, { ...ids });
    const details = await this.work.run(() => this.#load(ids));
    if (details) this.details = details;
  }

  /** The library still stands where the teacher left it. */
  closeDetails = (): void => (this.details = undefined);

  isOwn({ author_id }: Activity): boolean {
    return author_id === accountStore.personId;
  }

  /** The heart. */
  saveDetails = async (activity: Activity): Promise<void> => {
    if (isOnOwnShelf(activity)) return;
    const saved = await this.work.run(() => orTell(bookmarkActivity(activity.prompt_id, null, this.classId)));
    if (!saved || this.details !== activity) return;
    libraryFrame.bridge?.bookmarkDidSucceed(activity.prompt_id, saved.duplicatedActivity.prompt_id);
    this.details = saved.duplicatedActivity;
  };

  /* Assigning */

  /** The library's activity as it is, or the teacher's copy of it. */
  async #share(ids: ActivityIds): Promise<void> {
    await this.#assign(async () => {
      const activity = await this.#load(ids);
      if (activity)
        trackScreenEvent("lmsActivityLibraryAssignClicked", SCREEN, { promptId: activity.prompt_id });
      return activity;
    });
  }

  async #saveLesson(lessonId: string, promptId: string): Promise<string | undefined> {
    const saved = await orTell(bookmarkActivity(lessonId, null, this.classId));
    if (!saved) return undefined;
    const copyId = writeLessonCopies(saved.duplicatedActivity, promptId);
    if (!copyId) {
      void tellFailure({
        error_title: t("ltiIntegration:activityLibrary.sharePromptFailed.title"),
        error_message: t("ltiIntegration:activityLibrary.sharePromptFailed.message"),
      });
    }
    return copyId;
  }

  /** What somebody else has written becomes the teacher's own first. */
  assignDetails = async (activity: Activity): Promise<void> => {
    const { prompt_id: promptId } = activity;
    if (!this.#isTimeSettled) {
      trackScreenEvent("lmsPromptDetailsViewedScheduleAssignmentModal", DETAILS, { promptId });
    }
    await this.#assign(async () => {
      const own = this.isOwn(activity)
        ? activity
        : (await orTell(bookmarkActivity(promptId, null, this.classId)))?.duplicatedActivity;
      if (own) trackScreenEvent("lmsPromptDetailsViewAssignClicked", DETAILS, { promptId: own.prompt_id });
      return own;
    });
  };

  /** Where students find such activities in the learning platform alone, that decides when. */
  get #isTimeSettled(): boolean {
    return this.launchClass?.lms_activities_hidden_in_kivora ?? false;
  }

  async #assign(prepare: () => Promise<Activity | undefined>): Promise<void> {
    if (this.work.isBusy) return;
    const time = this.#isTimeSettled ? "" : await openSchedule().result;
    if (time === undefined) return;
    await this.work.run(async () => {
      const activity = await prepare();
      const isLeaving = activity && (await handBack(activity.prompt_id, this.#launchId, time));
      // The frame is about to go; until then a second press would assign it again.
      if (isLeaving) await new Promise(() => {});
    });
  }
}
