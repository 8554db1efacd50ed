import { observableRef, runInAction, when } from "mobx";
import { accountStore } from "../../core/account/account_store";
import { ApiError, OutdatedError } from "../../core/api/api_error";
import { get, post } from "../../core/api/request";
import { callbacksService } from "../../core/callbacks/callbacks_service";
import { flagStore } from "../../core/flags/flag_store";
import type { ClassSummary, RecordList } from "../../core/records/account";
import type { AccountSettingsPermissions } from "../../core/records/dashboard";
import type { OrgSummary, SchoolRecord } from "../../core/records/school";
import { tellError } from "../alerts/or_tell";
import { setObjectCreationLimits } from "../constants/creation_limits";
import { NUX_KEYS } from "../constants/hints";
import { LastReply } from "../data/last_reply";
import { watchConsole } from "../lifetime";
import { badgeCountsService } from "../navigation/badge_counts_service";
import { navService } from "../navigation/nav_service";
import { watchPlace } from "../router/watch_place";
import { AccountServiceEvents } from "./account_events";
import { AccountIdentity } from "./account_identity";
import { AccountSession, type SignupPromptInfo } from "./account_session";
import { applyDashboard, type DashboardInfo, type DashboardKind } from "./dashboard_steps";

const DASHBOARDS: Record<DashboardKind, string> = {
  parent: "/api/person/parent/dashboard_v3",
  teacher: "/api/person/teacher/get_dashboard_info_v3",
  student: "/api/person/student/get_dashboard_info_v3",
  class: "/api/class/get_dashboard_info",
  org_admin: "/api/person/org_admin/get_dashboard_info",
};

/** The screens that explain posts of several pages count as one. */
const MULTIPAGE_HINTS = ["addMultipageNux", "annotateMultipageNux", "editActivityMultipageNux"];
const hintKeyOf = (key: string) => (MULTIPAGE_HINTS.includes(key) ? "MULTIPAGE" : key);

/** What the console knows of the current account beyond its record, and how it learns that. */
export class AccountDashboard extends AccountIdentity {
  @observableRef protected accessor session = new AccountSession();
  readonly #childrenClasses = new LastReply<ClassSummary[]>();

  /* The dashboard: one reply that tells what the current role may do and see */

  /** False again as soon as the role changes, or a student picks their name. */
  get dashboardInfoLoaded(): boolean {
    return this.session.dashboardOwner !== null && this.session.dashboardOwner === this.#owner;
  }

  /**
   * Resolves when menus and homes follow, or when a failure has been told. "gone" when that concerns nobody any more:
   * the person has been moved on, or somebody else has come. `refreshStore` asks for the account's own record first.
   */
  async refreshDashboardInfo(refreshStore = true): Promise<"loaded" | "failed" | "gone"> {
    try {
      return (await this.loadDashboard(refreshStore)) ? "loaded" : "gone";
    } catch (error) {
      void tellError(error);
      return error instanceof OutdatedError ? "gone" : "failed";
    }
  }

  /**
   * The same with its reply. Rejects with an `ApiError`, and tells nobody. Null when there is no role to load for: then
   * the person has been moved on.
   */
  async loadDashboard(refreshStore = true): Promise<DashboardInfo | null> {
    const isHere = watchPlace();
    const runsOn = watchConsole();
    // An account that is still on its way is the one to ask for.
    await when(() => !accountStore.loadAuthRequest.isLoading);
    if (refreshStore) {
      // That may take a role away, or end the sign-in.
      await accountStore.refresh();
      const { error } = accountStore.loadAuthRequest;
      // The page itself has told of it, and offers to try again.
      if (error) throw Object.assign(new ApiError(), { code: error.code });
    }
    if (!runsOn()) throw new OutdatedError();
    const kind = this.isClassCodeSharedStudent() ? "class" : this.currentRole;
    if (!kind) {
      // A page opened meanwhile may have signed them out itself, for somebody else.
      if (isHere()) navService.logoutUserWithoutAccess();
      return null;
    }
    const owner = this.#owner;
    const params = kind === "student" ? { user_id: this.currentStudentId } : {};
    const reply = await get<DashboardInfo>(DASHBOARDS[kind], params).catch((error: unknown) => {
      if (owner === this.#owner) throw error;
    });
    // Whoever waits wants to know about the role of now, whatever became of the last one.
    if (owner !== this.#owner) return this.isLoggedIn() ? this.loadDashboard(false) : null;
    runInAction(() => {
      this.session.dashboardOwner = owner;
      applyDashboard(kind, reply!, this.session);
    });
    return reply!;
  }

  get #owner(): string {
    const { authToken, authUser, authRole } = accountStore;
    return [authToken, authUser?.person_id, authRole].join();
  }

  protected forgetSession(): void {
    runInAction(() => (this.session = new AccountSession()));
    setObjectCreationLimits(null);
  }

  /* What the dashboard told */

  get permissions(): Record<string, unknown> | null {
    return this.session.permissions;
  }

  get accountCreationLimits() {
    return this.session.accountCreationLimits;
  }

  get teacherOnboardingInfo() {
    return this.session.teacherOnboardingInfo;
  }

  get canGenerateHomeStudentLoginCodes(): boolean {
    return this.session.canGenerateHomeStudentLoginCodes;
  }

  getAccountSettingsPermissions(): AccountSettingsPermissions | null {
    return this.session.accountSettingsPermissions;
  }

  /** Where the teacher may publish activities; null before their dashboard has come. */
  getWritablePromptLibrarySettings(): readonly string[] | null {
    return this.session.writableLibraryAudiences;
  }

  /** Signed in with a class code, on a device of their own. */
  isOneToOneCodeSignInStudent(): boolean {
    return this.currentRole === "student" && this.session.signInMode === "class_code_single_student";
  }

  /* Schools */

  getCurrentSchool(): SchoolRecord | null {
    return this.session.currentSchool;
  }

  /** Teachers without a school find a badge where they choose one. */
  setCurrentSchool(school: SchoolRecord | null): void {
    runInAction(() => (this.session.currentSchool = school));
    if (school) badgeCountsService.resetSchoolBadgeCount();
    else badgeCountsService.incrementSchoolBadgeCount();
    callbacksService.notify(AccountServiceEvents.CURRENT_SCHOOL_CHANGED);
  }

  getTeachesOrgs(): readonly OrgSummary[] {
    return this.session.teachesOrgs;
  }

  isTeacherInDistrict(): boolean {
    return this.getTeachesOrgs().some(({ district_id }) => district_id);
  }

  hasDistrict(): boolean {
    return this.districtSummaryList.length > 0 || this.hasAdminOrgDistrict() || this.isTeacherInDistrict();
  }

  hasDistrictActivityLibrary(): boolean {
    const isOn = flagStore.isOn("enable-district-activity-library");
    return Boolean(isOn) && this.hasDistrict();
  }

  /* Families */

  get currentChild(): { person_id?: string } {
    return this.session.currentChild;
  }

  setCurrentChild(child: { person_id?: string }): void {
    runInAction(() => (this.session.currentChild = child));
  }

  /** Rejects with an `ApiError`. */
  asyncGetChildrenClasses(childId: string, force = false): Promise<ClassSummary[]> {
    const load = async () => {
      const { objects } = await get<RecordList<ClassSummary>>("/api/person/parent/child_classes", {
        child_id: childId,
      });
      return objects;
    };
    return this.#childrenClasses.get(childId, load, force);
  }

  /* Hints that are shown once */

  shouldShowFeatureNux(key: string): boolean {
    const { seenFeatureNux, hiddenHints } = this.session;
    const hint = hintKeyOf(key);
    if (!seenFeatureNux) return !hiddenHints;
    return !seenFeatureNux.includes(hint) && !hiddenHints?.includes(hint);
  }

  addSeenFeatureNux(key: string): void {
    const { session } = this;
    const hint = hintKeyOf(key);
    const isHidden = session.hiddenHints?.includes(hint);
    runInAction(() => (session.hiddenHints ??= []));
    const isShownOnce = Object.hasOwn(NUX_KEYS, hint);
    if (!isShownOnce && isHidden) return;
    runInAction(() => {
      if (isShownOnce) session.seenFeatureNux &&= [...session.seenFeatureNux, hint];
      else session.hiddenHints = [...session.hiddenHints!, hint];
    });
    post<{ nux_flags: string[] }>("/api/person/add_seen_feature_nux", { seen_feature: hint }).then(
      ({ nux_flags }) => runInAction(() => (session.seenFeatureNux = nux_flags)),
      // At worst the hint comes again.
      () => {},
    );
  }

  /* Sign-up */

  /** Sign-up screens set these: a new account needs no guide through what is new. */
  get isNewTeacherAccount(): boolean {
    return this.session.isNewTeacherAccount;
  }

  set isNewTeacherAccount(isNew: boolean) {
    runInAction(() => (this.session.isNewTeacherAccount = isNew));
  }

  get isNewFamilyAccount(): boolean {
    return this.session.isNewFamilyAccount;
  }

  set isNewFamilyAccount(isNew: boolean) {
    runInAction(() => (this.session.isNewFamilyAccount = isNew));
  }

  getSignupPromptInfo(): SignupPromptInfo {
    return this.session.signupPromptInfo;
  }

  setSignupPromptInfo(promptId: string, shareToken: string): void {
    const info: SignupPromptInfo = { promptId, shareToken, showPromptBanner: false };
    runInAction(() => Object.assign(this.session.signupPromptInfo, info));
  }

  /* The way of this sign-in; with a value, sets the mark */

  usedCleverLogin(used = this.session.loggedInWithClever): boolean {
    return runInAction(() => (this.session.loggedInWithClever = used));
  }

  usedClasslinkLogin(used = this.session.loggedInWithClasslink): boolean {
    return runInAction(() => (this.session.loggedInWithClasslink = used));
  }

  usedLTILogin(used = this.session.loggedInWithLTI): boolean {
    return runInAction(() => (this.session.loggedInWithLTI = used));
  }

  /* Side menu */

  getCurrentMenuItem(): ClassSummary | null {
    return this.session.currentMenuItem;
  }

  setCurrentMenuItem(item?: ClassSummary | null): void {
    runInAction(() => (this.session.currentMenuItem = item ?? null));
    callbacksService.notify(AccountServiceEvents.CURRENT_MENU_ITEM_CHANGED);
  }
}
