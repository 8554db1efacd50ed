import { getOtherRoles } from "../../core/account/roles";
import { observable, observableRef, runInAction } from "mobx";
import type { ServerRequest } from "../requests/server_request";
import { ScreenController } from "../screen";
import { services } from "../services";

const ROLE_NAMES: Partial<Record<string, string>> = {
  parent: "Family",
  org_admin: "School Administrator",
  district_admin: "District Administrator",
};

/** The home of an account that has nothing to show yet. */
export class EmptyUserController extends ScreenController {
  readonly currentRole = services.accountService.currentRole;
  /** Those one can act in: some only add pages to another role. */
  readonly otherRoles = services.accountService.roles.filter(
    (role) => getOtherRoles([role], this.currentRole ?? "student").length > 0,
  );
  readonly isTeacherWithoutArchivedClasses =
    this.currentRole === "teacher" && !services.accountService.teacherHasArchivedClasses();
  @observableRef accessor dashboardRequest: ServerRequest | undefined;
  /** There is more than this page knows of, and its screen is on its way. */
  @observable accessor isLeaving = false;

  override start(): void {
    if (this.#leaveWhenThereIsMore()) return;
    let isHere = true;
    this.onLeave(() => (isHere = false));
    const request = services.accountService.refreshDashboardInfo(() => {
      if (isHere) this.#leaveWhenThereIsMore();
    });
    runInAction(() => (this.dashboardRequest = request));
  }

  get userHasSignupPrompt(): boolean {
    const { promptId, shareToken } = services.accountService.getSignupPromptInfo();
    return Boolean(promptId && shareToken);
  }

  get canAccessActivityLibrary(): boolean {
    const { accountService } = services;
    return accountService.isTeacher() || accountService.isOrgAdmin() || accountService.isDistrictAdmin();
  }

  displayNameForRole(role: string): string {
    return ROLE_NAMES[role] ?? role;
  }

  switchRole(role: string): void {
    void services.accountService.switchRoles(role === "district_admin" ? "org_admin" : role, () =>
      services.navService.goToAccountHome(),
    );
  }

  openCreateClassModal = (): void => {
    services.modalService.openNewClassModal();
  };

  showJoinClassModal = (): void => {
    services.modalService.openJoinClassModal();
  };

  openArchiveClassesModal = (): void => {
    services.modalService.openAccountSettingsModal(undefined, "archivedClasses");
  };

  goToMyActivityLibrary = (): void => {
    services.classService.openMyPromptsLibraryPage();
  };

  #leaveWhenThereIsMore(): boolean {
    const { accountService, navService } = services;
    const belongings = {
      teacher: accountService.teachesSummaryList,
      student: accountService.attendsSummaryList,
      org_admin: [...accountService.districtSummaryList, ...accountService.adminOrgSummaryList],
      parent: accountService.getChildrenIds(),
    };
    const home = navService.getAccountHomePath();
    const leaves = belongings[this.currentRole ?? "parent"].length > 0 && !home.includes("empty_user");
    if (leaves) {
      runInAction(() => (this.isLeaving = true));
      navService.goToPath(home, true).replace();
    }
    return leaves;
  }
}
