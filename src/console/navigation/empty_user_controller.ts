import { observable } from "mobx";
import { refreshDashboardInfo } from "../account/dashboard";
import { findSignupActivity } from "../account/signup_activity";
import { switchRoles } from "../account/switch_account";
import { accountStore } from "../../core/account/account_store";
import { getOtherRoles } from "../../core/account/roles";
import { isSomethingOpen } from "../../design/overlays/layers";
import { until } from "../data/free_reader";
import { features } from "../features";
import { ScreenController } from "../screen";
import { getAccountHomePath } from "./account_home";
import { classService } from "./class_service";
import { navService } from "./nav_service";
import { renewWithChildren } from "./renew_with_badge";

const ROLE_NAMES: Partial<Record<string, string>> = {
  parent: "Family",
  org_admin: "School Administrator",
  district_admin: "District Administrator",
};

/** The home of an account that has nothing to show yet. */
export class EmptyUserController extends ScreenController {
  readonly currentRole = accountStore.currentRole;
  /** Those one can act in: some only add pages to another role. */
  readonly otherRoles = accountStore.roles.filter(
    (role) => getOtherRoles([role], this.currentRole ?? "student").length > 0,
  );
  @observable accessor isLoading = true;
  /** There is more than this page knows of, and its screen is on its way. */
  @observable accessor isLeaving = false;

  override start(): void {
    if (this.#leaveWhenThereIsMore()) return;
    void this.#refresh();
    this.onLeave(renewWithChildren(() => this.#refreshOnceClosed()));
  }

  /** Somebody may be typing a code. */
  async #refreshOnceClosed(): Promise<void> {
    await until(() => !isSomethingOpen(), this.signal);
    if (!this.signal.aborted) await this.#refresh();
  }

  async #refresh(): Promise<void> {
    const outcome = await refreshDashboardInfo();
    this.isLoading = false;
    if (!this.signal.aborted && outcome === "loaded") this.#leaveWhenThereIsMore();
  }

  get isTeacherWithoutArchivedClasses(): boolean {
    return this.currentRole === "teacher" && !accountStore.teacherHasArchivedClasses();
  }

  get hasSignupActivity(): boolean {
    return findSignupActivity() !== undefined;
  }

  get canAccessActivityLibrary(): boolean {
    return accountStore.isTeacher() || accountStore.isOrgAdmin() || accountStore.isDistrictAdmin();
  }

  displayNameForRole(role: string): string {
    return ROLE_NAMES[role] ?? role;
  }

  switchRole(role: string): void {
    void switchRoles(role === "district_admin" ? "org_admin" : role, () => navService.goToAccountHome());
  }

  openCreateClassModal = (): void => {
    features.openNewClassModal();
  };

  showJoinClassModal = (): void => {
    // Who has come by a code for home joins no class, but comes in by any other code.
    if (accountStore.isHomeLearningSession()) void navService.goToAddAccount();
    else features.openJoinClassModal();
  };

  openArchiveClassesModal = (): void => {
    features.openAccountSettingsModal({ page: "archivedClasses" });
  };

  goToMyActivityLibrary = (): void => {
    classService.openMyActivityLibraryPage();
  };

  #leaveWhenThereIsMore(): boolean {
    const belongings = {
      teacher: accountStore.teachesSummaryList,
      student: accountStore.attendsSummaryList,
      org_admin: [...accountStore.districtSummaryList, ...accountStore.adminOrgSummaryList],
      parent: accountStore.getChildrenIds(),
    };
    const home = getAccountHomePath();
    const leaves = belongings[this.currentRole ?? "parent"].length > 0 && !home.includes("empty_user");
    if (leaves) {
      this.isLeaving = true;
      navService.goToPath(home, true).replace();
    }
    return leaves;
  }
}
