import { accountStore } from "../../core/account/account_store";
import { makeRoom } from "../../core/account/open_account";
import { browserHistory } from "../../core/routing/history";
import { decode } from "../../core/routing/match_path";
import { goToBrevolinFromWebapp } from "../../core/routing/navigation";
import { MAX_ACCOUNT_SWITCHER_ACCOUNTS } from "../../core/utils/constants";
import { OneAtATime } from "../../core/utils/one_at_a_time";
import { tell } from "../../design/dialogs/ask";
import { loadTextsOfScreens, t } from "../../strings";
import { leadToSignIn } from "../account/sign_out";
import { features } from "../features";
import type { ConsoleLocation } from "../router/console_location";
import { router } from "../router/console_router";
import { readSearch } from "../router/search";
import { NO_ACCESS_REASON } from "../start/logout_reasons";
import { getAccountHomePath } from "./account_home";

type Search = Parameters<ConsoleLocation["setSearch"]>[0];

/** What the addresses of feeds need to know of a post. */
interface PostPlace {
  item_id?: string;
  class_id: string;
  is_tagged_with_everyone?: boolean;
  people_tags?: { objects: { person_id: string }[] };
}

/** The ways from one screen to another. */
class NavService {
  /** The way back leads to another screen of the console. */
  hasNavigated = false;
  /** The path to which a mail's link has led somebody else than the mail was for. They may see it, too. */
  mailedToAnother?: string;

  /**
   * Keeps the search part unless told otherwise. The path that is already shown opens anew. The answer takes a search,
   * or a `replace()` of the entry in the browser's history.
   */
  goToPath(path: string, clearSearch = false, search?: Search): ConsoleLocation {
    const { location } = router;
    const shown = location.path;
    if (location.setPath(path).path === shown) return location.reload();
    if (clearSearch) return location.setSearch({});
    return search ? location.setSearch(search) : location;
  }

  refresh(): void {
    router.location.reload();
  }

  /** What was opened in a tab of its own, or by its address, leads to the library's shelf if it stands there, else home. */
  goBack(): void {
    const { path, search } = router.location;
    const shelf = `/activities/library${search.my_library ? "?my_library" : ""}`;
    browserHistory.goBack({ hash: path.startsWith("/activities/library") ? shelf : "/" });
  }

  /** What stands in front of a console path in a whole address. */
  getFullBasePath(): string {
    return `${window.location.origin}${window.location.pathname}#`;
  }

  goToAccountHome(pageState?: string): ConsoleLocation {
    if (pageState) this.checkPageState(pageState);
    return this.goToPath(getAccountHomePath(), true);
  }

  goToActivitiesFeed(classId: string, display?: string): void {
    this.goToPath(`${activitiesOf(classId)}${display === "scheduled" ? "/display/scheduled/" : ""}`, true);
  }

  goToClassActivitiesTab(classId?: string | null, display?: string): void {
    if (!classId) this.goToAccountHome();
    else this.goToPath(`${activitiesOf(classId)}${display ? `/display/${encode(display)}` : ""}`, true);
  }

  /** The class's activities, opened on one of them. */
  goToClassActivity(classId: string, activity: string): void {
    this.goToPath(activitiesOf(classId)).setSearch({ activity });
  }

  goToLtiClassActivity(classId: string, promptId: string): void {
    const { lti_launch_id } = router.location.search;
    this.goToPath(`/lti${activitiesOf(classId)}/prompt/${encode(promptId)}`).setSearch({ lti_launch_id });
  }

  goToSchoolDashboard(orgId: string): void {
    this.goToPath(`/org/${encode(orgId)}`, true);
  }

  /** Whoever has changed the post comes back to the feed in which they found it. */
  goToClassFeedForItem({ item_id, class_id, is_tagged_with_everyone, people_tags }: PostPlace): void {
    const { editingItemId, feedPath } = features.feedStateService ?? {};
    if (feedPath && editingItemId === item_id) {
      this.goToPath(feedPath);
      return;
    }
    const { currentRole, personId } = accountStore;
    const isStudent = currentRole === "student";
    const person = (isStudent && personId) || people_tags?.objects[0]?.person_id;
    const feed = `${isStudent ? "/student/feed/" : "/class/"}${encode(class_id)}`;
    this.goToPath(is_tagged_with_everyone || !person ? feed : `${feed}/${encode(person)}`);
  }

  goToChildFeedForItem({ class_id, people_tags }: PostPlace): void {
    const child = people_tags?.objects.find(({ person_id }) => accountStore.canAccessToChild(person_id));
    const isFamily = accountStore.currentRole === "parent";
    this.goToPath(
      isFamily && child ? `/family/journals/${encode(child.person_id)}/${encode(class_id)}` : "/",
    );
  }

  /** Both addresses come encoded, out of another address: they lead to our own screens or nowhere. */
  goToContinueUrlOrAccountHome(continueUrl?: string | null, shellUrl?: string | null): void {
    const address = continueUrl && decode(continueUrl);
    if (address && router.canReturnTo(address)) {
      const [path = "", search = ""] = address.split("?");
      this.goToPath(path, false, { ...readSearch(search), used_continue_url: "1" });
      return;
    }
    const url = !address && shellUrl && decode(shellUrl);
    if (url && URL.canParse(url)) goToBrevolinFromWebapp({ url });
    else this.goToAccountHome();
  }

  async goToAddAccount(continueUrl?: string): Promise<void> {
    if (!(await makeRoom())) {
      await tell({
        title: t("accountSwitcher:maxAccounts.title"),
        message: t("accountSwitcher:maxAccounts.message", { count: MAX_ACCOUNT_SWITCHER_ACCOUNTS }),
      });
      return;
    }
    this.goToPath(`/login${continueUrl ? `/${encode(continueUrl)}` : ""}`).setSearch({ addAccount: true });
  }

  /** Links may ask for a part of the account settings. */
  checkPageState(state: string): void {
    const sections: Partial<Record<string, string | null>> = {
      defaultAccountSettingsModal: null,
      download_student_data: "downloadJournalArchives",
      account_activity: "accountActivityDetails",
    };
    const section = sections[state];
    if (section === null) features.openAccountSettingsModal();
    else if (section) features.openAccountSettingsModal({ page: section });
  }

  readonly #sendingHome = new OneAtATime();

  /**
   * For a refusal of the service to somebody whose sign-in holds. Often the page knows it, too, and both say so: it is
   * told once. Whoever had to find out first says in which class it was: the page has moved on since.
   */
  async goToAccountHomeWithoutAccess(classId = router.current?.params.classId ?? ""): Promise<void> {
    await this.#sendingHome.run(() => this.#sendHome(classId));
  }

  async #sendHome(classId: string): Promise<void> {
    // The page to which a mail leads may be refused before all texts are there.
    await loadTextsOfScreens().catch(() => {});
    const isRead = await tell({ title: this.#whyNoAccess(classId) });
    if (!isRead) return;
    if (router.location.path.includes("activities/library") && accountStore.isInstructor()) {
      this.goToPath("/activities/library", true);
      return;
    }
    // What they may do has changed: the page begins anew before it chooses their home.
    window.history.replaceState(null, "", "#/");
    window.location.reload();
  }

  #whyNoAccess(classId: string): string {
    // As far as this page knows, or the last one did: a colleague may have deleted it since. Then no cache is to blame.
    const isTheirs =
      accountStore.canAccessToClass(classId) ||
      accountStore.canAccessToClassStudent(classId) ||
      (classId !== "" && accountStore.lastAccessedClassId === classId);
    if (isTheirs) return "You don't have access to this class any more.";
    if (router.location.path === this.mailedToAnother) return t("accountSwitcher:accessDeniedWarning");
    return "Your account does not have access to the page or data you are trying to load. If you continue to see this error message, please clear your cache and cookies and sign into Kivora again. (Error 403)";
  }

  /** Somebody who may not be here signs in again, and comes back unless that has been tried. */
  logoutUserWithoutAccess(): void {
    leadToSignIn(NO_ACCESS_REASON);
  }
}

const encode = encodeURIComponent;
const activitiesOf = (classId: string) => `/activities/class/${encode(classId)}`;

export const navService = new NavService();
