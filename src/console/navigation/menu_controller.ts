/*
 * Decides from the signed-in account, its role and the flags what the side menu offers, and
 * carries out what is chosen there. The getters read the stores afresh and hold no copies; the one
 * thing remembered is which entries existed at construction, which splits the list in two. Actions
 * end in a navigation, a modal, a message or a change of account. They are arrow functions or
 * wrapped ones, so components can pass them on as click handlers without losing `this`.
 */
import { computed } from "mobx";
import { accountSession } from "../account/account_session";
import { switchAccount, switchRoles } from "../account/switch_account";
import { accountStore } from "../../core/account/account_store";
import type { AccountListEntry } from "../../core/account/use_accounts";
import { isMobileWebviewApp } from "../../core/environment/environment";
import { flagStore } from "../../core/flags/flag_store";
import type { Role } from "../../core/records/account";
import type { OrgSummary } from "../../core/records/school";
import { tell } from "../../design/dialogs/ask";
import { t } from "../../strings";
import { TAUGHT_STUDENTS } from "../constants/routes";
import { journalCalendars } from "../data/calendars";
import { features } from "../features";
import { router } from "../router/console_router";
import { badgeCountsService } from "./badge_counts_service";
import { getEntryId, getMenuEntries, type MenuEntry } from "./menu_entries";
import { navService } from "./nav_service";
import { getSettingsMenuItems, leaveMenuFor } from "./settings_menu_items";
import { closeMenu } from "./side_menu_state";

const encode = encodeURIComponent;

/** What the side menu offers, by who is signed in. */
export class MenuController {
  /**
   * Taken once and not renewed. If the menu starts with classes A and B and C arrives later,
   * `menuItems` stays A, B and `lateMenuItems` is C. An entry that goes away leaves its list, and
   * returns to the same one.
   */
  readonly #first = getMenuEntries().map(getEntryId);

  @computed get menuItems(): MenuEntry[] {
    return getMenuEntries().filter((entry) => this.#first.includes(getEntryId(entry)));
  }

  /** What comes while the menu is open stands at the end of all: nothing moves under the finger. */
  @computed get lateMenuItems(): MenuEntry[] {
    return getMenuEntries().filter((entry) => !this.#first.includes(getEntryId(entry)));
  }

  @computed get settingsMenuItems() {
    return getSettingsMenuItems();
  }

  get isTeacher(): boolean {
    return accountStore.currentRole === "teacher";
  }

  get isParent(): boolean {
    return accountStore.currentRole === "parent";
  }

  get isStudent(): boolean {
    return accountStore.currentRole === "student";
  }

  get isAuthedStudent(): boolean {
    return this.isStudent && accountStore.isAuthedUser();
  }

  get canJoinClass(): boolean {
    return this.isAuthedStudent && !accountStore.isHomeLearningSession();
  }

  /** Says to screen readers what a choice in the list does. */
  get navigationAriaLabel(): string | undefined {
    // Without a label the menu leaves the header out. That is so for parents, and for students who
    // are neither an authed user nor have a `currentStudentId`: their menu has at most the one
    // class they are in.
    if (accountStore.currentRole === "org_admin") return t("accountSettingsMenu:switchSchool");
    const hasClasses =
      this.isTeacher || this.isAuthedStudent || (this.isStudent && accountStore.currentStudentId);
    return hasClasses ? t("accountSettingsMenu:switchClass") : undefined;
  }

  get showSchoolwidePortfolios(): boolean {
    return this.isTeacher && accountStore.isOrgTeacher() && !isMobileWebviewApp();
  }

  get isStudentArchivedWorkEnabled(): boolean {
    return (
      this.isAuthedStudent &&
      accountStore.isStudent() &&
      accountStore.isStudentInActiveOrg() &&
      accountStore.studentHasArchivedClasses() &&
      !isMobileWebviewApp()
    );
  }

  get showSchoolMenuItem(): boolean {
    return this.isTeacher && flagStore.isOn("show_school_selection");
  }

  get schoolMenuItemText(): string {
    const school = accountSession.currentSchool?.name;
    if (!school) return t("accountSettingsMenu:selectSchool");
    if (!accountStore.isOrgTeacherInMultipleOrgs()) return school;
    // Counts the schools besides the one named: with three ids the text gets "2".
    const count = String(accountStore.getTeacherOrgIds().length - 1);
    return t("accountSettingsMenu:schoolItem", { school, count });
  }

  /**
   * A class id goes before a school's, and that before a district's. For class "class.1" a student
   * goes to "/student/feed/class.1", other roles to "/class/class.1". The last case relies on
   * entries having at least one of the three ids.
   */
  clickedMenuItem = ({ class_id, org_id, district_id }: MenuEntry): void => {
    const { classId } = router.current?.params ?? {};
    // This is the class on show, read before the navigation, not the one that was clicked.
    if (classId) journalCalendars.drop(classId);
    const classes = this.isStudent ? "/student/feed/" : "/class/";
    const path = class_id
      ? `${classes}${encode(class_id)}`
      : org_id
        ? `/org/${encode(org_id)}`
        : `/district/${encode(district_id!)}`;
    closeMenu();
    navService.goToPath(path, true);
  };

  openNewClassMenu = leaveMenuFor(() => features.openNewClassModal());
  openJoinClassModal = leaveMenuFor(() => features.openJoinClassModal());
  openAddChildModal = leaveMenuFor(() => features.openAddChildModal());
  openViewSchoolModal = leaveMenuFor(() => {
    // Both are read at the click. The import below finishes later, and must dismiss the badge for
    // the person who clicked even if the account has changed by then.
    const { personId } = accountStore;
    const school = accountSession.currentSchool;
    // With a school the badge can only be the reminder to invite colleagues, which is done there.
    if (school && personId && badgeCountsService.schoolBadgeCount) {
      void import("./invite_badge").then(({ dismissInviteBadge }) => dismissInviteBadge(personId));
    }
    features.openSchoolSelectionModal(undefined, school);
  });

  goToStudentArchivedWork = (): void => {
    navService.goToPath(`/org/student/archived_work/${encode(accountStore.personId ?? "")}`);
  };

  goToSchoolwidePortfolios = (): void => {
    const schools = accountSession.teachesOrgs;
    // Classes are checked before schools, so a teacher with neither hears about the missing
    // students.
    if (!accountStore.teachesSummaryList.length) {
      void tell({ message: t("accountSettingsMenu:noStudents") });
    } else if (!schools.length) {
      void tell({ message: t("accountSettingsMenu:noSchools") });
    } else if (schools.length === 1) {
      // With one school there is nothing to choose. If it refuses, `mayLookBack` has already said
      // so.
      if (mayLookBack(schools[0]!)) goToPortfolios(schools[0]!.org_id);
    } else {
      // The id has to be compared first: `mayLookBack` shows a message when it refuses, and would
      // otherwise speak for schools that nobody picked.
      const isAccepted = (orgId: string) =>
        schools.some((school) => school.org_id === orgId && mayLookBack(school));
      // Whoever closes the choice stays here.
      void features
        .openSelectASchoolModal({ schools, isAccepted })
        .result.then((orgId) => orgId && goToPortfolios(orgId));
    }
  };

  /**
   * Inside the arrow function the bare name is the imported `switchRoles`, not this field, so it
   * doesn't call itself.
   */
  switchRoles = (role: Role): void => {
    void switchRoles(role, () => navService.goToAccountHome());
  };

  switchAccount = (account: AccountListEntry, role: Role = "student"): void => {
    // Runs as the callback of the switch, so that the home it leads to is the new account's.
    const onDone = () => {
      closeMenu();
      navService.goToAccountHome();
    };
    void switchAccount(account, role, { onDone });
  };

  goToAddAccount = (): void => {
    void navService.goToAddAccount();
  };

  goToManageAccounts = (): void => {
    navService.goToPath("/switch_account");
  };
}

/** Some schools keep earlier years from their teachers. */
function mayLookBack({ name, teacher_historic_data_access }: OrgSummary): boolean {
  // More than a question: a refusal opens a message, so callers need only stop, and shouldn't ask
  // merely to draw something.
  if (!teacher_historic_data_access) {
    void tell({ message: t("accountSettingsMenu:portfolioHistoryDisabledInOrg", { org: name }) });
  }
  return teacher_historic_data_access;
}

function goToPortfolios(orgId: string): void {
  navService.goToPath(`${TAUGHT_STUDENTS}${encode(orgId)}`);
}
