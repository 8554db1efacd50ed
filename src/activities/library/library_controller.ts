import { computed, observable, observableRef, reaction, runInAction } from "mobx";
import { refreshDashboardInfo } from "../../console/account/dashboard";
import { orTell } from "../../console/alerts/or_tell";
import { RecordCache } from "../../console/data/record_cache";
import { navService } from "../../console/navigation/nav_service";
import { router } from "../../console/router/console_router";
import { readSearch, type SearchParams } from "../../console/router/search";
import { ScreenController } from "../../console/screen";
import { accountStore } from "../../core/account/account_store";
import { rememberClass } from "../../core/account/open_account";
import { flagStore } from "../../core/flags/flag_store";
import type { Activity, LibraryInfo } from "../../core/records/activity";
import { trackScreenEvent } from "../../core/tracking/analytics";
import { LatestOnly } from "../../core/utils/latest_only";
import { withSpinner } from "../../design/dialogs/ask";
import { t } from "../../strings";
import { activities, takeSaved, type SavedActivity, type SavedReply } from "../../console/data/activities";
import { post } from "../../core/api/request";
import { getActivityLibraryInfo, getSharedActivity } from "../library_requests";
import type { EditedActivity } from "../requests";
import { libraryFrame, safePagePath } from "./frame";
import { appPathOf, libraryLocations } from "./locations";
import { libraryNews } from "./news";
import { watchPageTurns } from "./page_turns";
import { Presentation } from "./presentation";

/** Milliseconds until a page that never tells that it has loaded is shown all the same. */
const FRAME_PATIENCE = 5000;

/** How far down somebody has left each page, by its address. */
const leftPages = new RecordCache<{ top?: number }>();

/** An activity in the editor: a copy, so that nothing unsaved shows elsewhere. */
interface Editing {
  activity: EditedActivity;
  /** Hears whether the activity was saved. */
  onFinish?: (isSaved: boolean) => void;
}

/**
 * The library: its pages stand in a frame, and the console does for them all that leaves the page. What is on show
 * follows from the console's address, so that it can be shared, reloaded and gone back to.
 */
export class LibraryController extends ScreenController {
  @observable accessor isFrameLoading = true;
  /** What the address asks for hasn't come. */
  @observable accessor hasFailed = false;
  /** What it shows, or will. */
  @observable accessor framePath: string | undefined;
  /**
   * Each page has a frame of its own. The browser keeps a history of one that stays, and would turn its pages on the way back, too,
   * be it only to close a dialog.
   */
  @observableRef accessor frame: { number: number; path: string } | undefined;
  #uncover: ReturnType<typeof setTimeout> | undefined;
  #focusesNext = false;
  /** Somebody comes back to the page that is on its way. */
  #isReturn = false;
  @observableRef accessor details: Activity | undefined;
  @observable accessor isLoadingDetails = false;
  @observableRef accessor editing: Editing | undefined;
  readonly presentation = new Presentation();
  readonly #detailLoads = new LatestOnly();
  /** Own copies that were removed: the frame's next page hears of them. */
  readonly #removed: string[] = [];

  /** The class for which somebody came, else their own. */
  get classId(): string | undefined {
    return accountStore.getUserClassId();
  }

  @computed get view(): "library" | "details" | "editor" {
    if (this.editing) return "editor";
    const { promptId, userPromptId, shareToken } = router.location.search;
    return (promptId || userPromptId) && !shareToken ? "details" : "library";
  }

  override start(): void {
    const { classId } = this.route.params;
    if (accountStore.canAccessToClass(classId)) rememberClass(classId);
    this.onLeave(libraryNews.hide);
    this.onLeave(() => clearTimeout(this.#uncover));
    this.onLeave(leavePage);
    this.onLeave(
      reaction(
        () => JSON.stringify(router.location.search),
        () => this.#followAddress(),
      ),
    );
    void this.#open();
  }

  async #open(): Promise<void> {
    const outcome = await refreshDashboardInfo();
    if (this.signal.aborted) return;
    if (outcome === "failed") navService.goToAccountHome();
    else await this.#loadInfo();
  }

  tryAgain = (): void => {
    this.hasFailed = false;
    if (this.frame) this.#followAddress();
    else void this.#loadInfo();
  };

  async #loadInfo(): Promise<void> {
    const { promptId, shareToken } = router.location.search;
    const isShared = typeof promptId === "string" && typeof shareToken === "string";
    const added = isShared
      ? await orTell(withSpinner("Adding to library...", addShared(promptId, shareToken)))
      : undefined;
    const info = added?.libraryInfo ?? (await orTell(getActivityLibraryInfo(this.classId)));
    if (this.signal.aborted) return;
    if (info) this.#begin(info, added?.duplicatedActivity.prompt_id);
    else this.hasFailed = true;
  }

  #begin(info: LibraryInfo, addedPromptId?: string): void {
    libraryLocations.keepInfo(info);
    // What was added stands in the teacher's own library; a reload must not add it again.
    if (addedPromptId) router.location.setSearch({ my_library: true }).replace();
    this.#turnTo(libraryLocations.firstPage(info, addedPromptId));
    if (this.view === "details") this.#followAddress();
  }

  /* The two addresses */

  #turnTo(path: string): void {
    clearTimeout(this.#uncover);
    this.#uncover = setTimeout(() => (this.isFrameLoading = false), FRAME_PATIENCE);
    this.#focusesNext = libraryFrame.hasFocus;
    this.#isReturn = router.location.isBack;
    leavePage();
    const frame = { number: (this.frame?.number ?? 0) + 1, path: safePagePath(path) };
    runInAction(() => Object.assign(this, { frame, framePath: frame.path, isFrameLoading: true }));
  }

  /** The frame shows a page: the console's address says the same. */
  followFrame = (): void => {
    const { window: page } = libraryFrame;
    if (!page) {
      runInAction(() =>
        Object.assign(this, {
          isFrameLoading: true,
          framePath: undefined,
          hasFailed: this.view === "library",
        }),
      );
      return;
    }
    // The session has ended elsewhere: whatever asks the console's own way leads to the sign-in.
    if (libraryFrame.isForVisitors) void orTell(getActivityLibraryInfo(this.classId));
    watchPageTurns(page, this.goToPage);
    if (this.#isReturn) page.scrollTo(0, leftPages.peek(libraryFrame.path ?? "")?.top ?? 0);
    this.#isReturn = false;
    if (this.#focusesNext && document.activeElement === document.body) page.focus();
    this.isFrameLoading = false;
    for (const promptId of this.#removed.splice(0)) libraryFrame.bridge?.promptWasDeleted(promptId);
    const { preview, present } = router.location.search;
    if (preview || present) void this.presentation.followAddress();
    this.followPage();
  };

  /** Its address may also change while it stays. */
  followPage = (): void => {
    const { path } = libraryFrame;
    this.framePath = path;
    if (!path || this.view !== "library") return;
    const search = searchOf(path);
    const { search: shown } = router.location;
    if (!isSame(search, shown) || search.shown !== shown.shown) router.location.setSearch(search).replace();
  };

  #followAddress(): void {
    // The way back closes the editor, and leaves the address as it is.
    if (this.view === "editor") return;
    const { promptId, userPromptId } = router.location.search;
    if (this.view === "details") {
      void this.#loadDetails(String(promptId || userPromptId), userPromptId && String(userPromptId));
    } else {
      this.#followPages();
    }
    // The page says what to present. One that is on its way is asked once it has come.
    if (this.isFrameLoading) this.presentation.endUnlessAsked();
    else void this.presentation.followAddress();
  }

  #followPages(): void {
    const { search } = router.location;
    runInAction(() => Object.assign(this, { details: undefined, hasFailed: false }));
    const { framePath: path } = this;
    const { shown, ...page } = path ? searchOf(path) : {};
    if (!path || !isSame(page, search)) {
      this.#turnTo(libraryLocations.appPathToLibraryPath(appPathOf(search)));
    } else if (shown !== search.shown) {
      // The tab on show was pressed, which leads nowhere.
      router.location.setSearch({ ...search, shown });
    }
  }

  /** Opens a page of the library; the way back leads to the one on show. */
  goToPage = (path: string): void => {
    libraryNews.hide();
    router.location.setSearch(searchOf(`/${path.replace(/^\//, "")}`));
  };

  get windowTitle(): string | undefined {
    const { search } = router.location;
    if (this.view !== "library") return this.details?.name;
    const shelves = {
      community: "community",
      school: "school",
      district: "district",
      my_library: "my",
    } as const;
    const shelf = Object.entries(shelves).find(([name]) => search[name])?.[1];
    const grade = typeof search.grade_level === "string" ? search.grade_level : "All";
    const parts = [
      shelf && t(`windowTitles:activityLibrary.${shelf}Library`),
      t(`gradeLevels:gradeLevel${grade}` as "gradeLevels:gradeLevelAll"),
      typeof search.subject === "string" ? search.subject : t("windowTitles:activityLibrary.allSubjects"),
    ];
    return `${parts.filter(Boolean).join(" - ")} - Kivora`;
  }

  /* Details */

  async #loadDetails(promptId: string, userPromptId?: string): Promise<void> {
    const isLatest = this.#detailLoads.start();
    // The way back may lead to it before the next one has come.
    const isThere = this.details && [promptId, userPromptId].includes(this.details.prompt_id);
    runInAction(() => Object.assign(this, { isLoadingDetails: !isThere, hasFailed: false }));
    if (isThere) return;
    const activity = await orTell(getSharedActivity(promptId, userPromptId, !userPromptId));
    if (!isLatest()) return;
    runInAction(() =>
      Object.assign(this, { details: activity, isLoadingDetails: false, hasFailed: !activity }),
    );
  }

  /** In place of the one for which somebody came. The address names it too, so that a reload finds it. */
  #showOwn(activity: Activity): void {
    this.details = activity;
    const { userPromptId: _, ...search } = router.location.search;
    if (search.promptId === activity.prompt_id) return;
    router.location.setSearch({ ...search, promptId: activity.prompt_id }).replace();
  }

  /** The teacher goes on with their own copy. */
  takeSaved = (copy: Activity): void => {
    libraryNews.show({ kind: "saved", activity: copy });
    if (this.view === "details") this.#showOwn(copy);
  };

  /** A dialog has changed it. */
  changeDetails(changes: Partial<Activity>): void {
    if (this.details) activities.take({ ...this.details, ...changes });
  }

  showDetails = (promptId?: string, userPromptId?: string): void => {
    libraryNews.hide();
    const { search } = router.location;
    const shownId = promptId ?? userPromptId;
    if (flagStore.isOn("prompt-details-as-page-state")) {
      router.location.setSearch({ ...search, promptId: shownId, userPromptId });
    } else if (shownId) {
      // The library begins anew there.
      navService.goToPath(`/activities/library/prompt/${encodeURIComponent(shownId)}`, false, search);
    }
  };

  /** More of the same kind, to be shown below the details. */
  @computed get relatedActivitiesUrl(): string | undefined {
    const tab = libraryLocations.getCurrentTabId();
    const { details, framePath: path } = this;
    if (!details || !path || ["same_author", "my_profile"].includes(tab)) return undefined;
    const query = new URLSearchParams({
      path,
      grade_level: details.grade_levels?.join(",") ?? "",
      subject: details.subjects?.objects.map(({ display_name }) => display_name).join(",") ?? "",
      library_prompt_id: details.prompt_id,
    });
    if (accountStore.lastOwnOrgId) query.set("org_id", accountStore.lastOwnOrgId);
    return `/pages/activity_library/related_activities?${query}`;
  }

  /* Editing */

  edit = (activity: Activity, onFinish?: (isSaved: boolean) => void): void => {
    libraryNews.hide();
    this.editing = { activity: structuredClone({ ...activity }), onFinish };
  };

  takeEdited = (saved: Activity): void => {
    this.#finishEditing(true);
    if (this.view === "details") this.#showOwn(saved);
  };

  cancelEditing = (): void => this.#finishEditing(false);

  #finishEditing(isSaved: boolean): void {
    const { editing } = this;
    this.editing = undefined;
    editing?.onFinish?.(isSaved);
  }

  /** The next page hears of it, too, as the one on show may be about to go. */
  tellOfRemoval(userPromptId: string): void {
    libraryFrame.bridge?.promptWasDeleted(userPromptId);
    this.#removed.push(userPromptId);
  }

  /** Where one comes in: the first page of a tab. From here the way back leads out of the library. */
  @computed get isAtHome(): boolean {
    const names = [
      "community",
      "school",
      "my_library",
      "kivora",
      "grade_level",
      "school_or_district",
      "shown",
    ];
    return (
      this.view === "library" && Object.keys(router.location.search).every((name) => names.includes(name))
    );
  }

  goBack = (): void => (this.isAtHome ? this.exit() : navService.goBack());

  exit = (): void => {
    trackScreenEvent("LibraryExit", "LibraryScreen");
    const { currentRole } = accountStore;
    if (currentRole === "org_admin") navService.goToSchoolDashboard(accountStore.getUserOrgId() ?? "");
    else if (this.classId) navService.goToActivitiesFeed(this.classId);
    else navService.goToAccountHome();
  };
}

/** What somebody has shared by its link. */
async function addShared(prompt_id: string, share_token: string): Promise<SavedActivity> {
  return takeSaved(await post<SavedReply>("/api/prompt/share/add_v2", { prompt_id, share_token }));
}

function leavePage(): void {
  const { path, window: page } = libraryFrame;
  if (path && page) leftPages.change(path, { top: page.scrollY });
}

/** What the console's address says for a page of the library. */
function searchOf(pagePath: string): SearchParams {
  return readSearch(libraryLocations.libraryPathToAppPath(pagePath).split("?")[1] ?? "");
}

/** By what they say: compared as texts, each would chase the other for ever. */
function isSame(one: SearchParams, other: SearchParams): boolean {
  const read = (search: SearchParams) =>
    JSON.stringify(
      Object.entries(search)
        .filter(([name]) => !["recently_added_prompt_id", "preview", "present", "shown"].includes(name))
        .sort(([first], [second]) => (first < second ? -1 : 1)),
    );
  return read(one) === read(other);
}
