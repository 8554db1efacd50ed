import { actionBound, computed, observable, observableRef, when } from "mobx";
import { identifyRequests } from "../api/exchange";
import type {
  AccountStatus,
  AuthClass,
  AuthUser,
  ChildSummary,
  ClassSummary,
  Role,
} from "../records/account";
import type { RequestState } from "../store/request_state";

type District = NonNullable<AuthUser["district_admin_districts"]>["objects"][number];
type School = NonNullable<AuthUser["org_admin_orgs"]>["objects"][number];

/** One list for all, so that nothing is drawn anew when there still is nothing. */
const NONE: never[] = [];

/**
 * Who is signed in in this tab, in which role, and what they may reach. Things are properties (`personId`,
 * `currentRole`), questions are functions (`isTeacher()`, `getEmail()`). `open_account` writes it.
 */
class AccountStore {
  @observable accessor status: AccountStatus = "LOADING";
  /** What the device had stored is loaded, or has failed. */
  @observable accessor isInitialized = false;
  /** Set around an account switch by whoever does it, so that the page isn't reloaded halfway. */
  @observable accessor isAccountSwitchInProgress = false;
  @observable accessor authToken: string | undefined;
  @observableRef accessor authUser: AuthUser | undefined;
  /** Of a sign-in with a class code, with or without one of the class's students. */
  @observableRef accessor authClass: AuthClass | undefined;
  @observable accessor currentRole: Role | undefined;
  @observable accessor isSingleUseSession: boolean | undefined;
  /** Null when it was cleared on purpose. */
  @observable accessor lastAccessedClassId: string | null | undefined;
  @observable accessor lastAccessedOrgId: string | null | undefined;
  @observableRef accessor loadAuthRequest: RequestState = { isLoading: false };

  @actionBound setIsAccountSwitchInProgress(isInProgress: boolean): void {
    this.isAccountSwitchInProgress = isInProgress;
  }

  /* Sign-in */

  /**
   * Resolves when it is clear who is signed in, if anybody. Without a connection that waits until the person has tried
   * again.
   */
  async whenKnown(): Promise<void> {
    await when(() => this.status !== "LOADING");
  }

  isLoggedIn(): boolean {
    return this.status.startsWith("AUTHED");
  }

  /** With an account of one's own, not through a class. */
  isAuthedUser(): boolean {
    return this.status === "AUTHED_USER";
  }

  getCurrentSessionType(): string {
    return this.authUser?.current_session_type ?? "";
  }

  isHomeLearningSession(): boolean {
    return this.authUser?.is_home_learning_session ?? false;
  }

  /* Person */

  /** The person, or the student who picked their name on the class's device. */
  get currentUser(): Partial<AuthUser> | null {
    return this.authUser ?? this.currentStudentInfo;
  }

  get personId(): string | null {
    return this.currentUser?.person_id ?? null;
  }

  /** Under which this device keeps what somebody has begun: accounts may have become part of the one that is signed in. */
  idsOf(personId: string): string[] {
    const { former_ids = [] } = (personId === this.personId && this.authUser) || {};
    return [personId, ...former_ids];
  }

  get displayName(): string | null {
    return this.currentUser?.display_name ?? null;
  }

  get profilePhotoUrl(): string | null {
    return this.currentUser?.profile_photo_url ?? null;
  }

  getEmail(): string | undefined {
    return this.authUser?.email;
  }

  isCleverAccount(): boolean {
    return this.authUser?.account_type === "clever";
  }

  hasThirdPartyId(): boolean {
    return this.authUser?.has_third_party_roster_ids ?? false;
  }

  isAmbassador(): boolean {
    const { is_ambassador, became_ambassador_on } = this.authUser ?? {};
    return is_ambassador ?? Boolean(became_ambassador_on);
  }

  /** Applicants have a year for the courses. */
  canViewAmbassadorCourses(): boolean {
    if (this.isAmbassador()) return true;
    const applied = this.authUser?.ambassador_application_received_date;
    if (!applied) return false;
    const end = new Date(applied * 1000);
    end.setFullYear(end.getFullYear() + 1);
    return Date.now() < end.getTime();
  }

  /* The class whose device this is */

  /** Of the student who picked their name on the class's device; false for everybody else. */
  get currentStudentId(): string | false {
    return this.status === "AUTHED_CLASS_USER" && (this.authUser?.person_id ?? false);
  }

  /** The same student, as their class lists them. */
  get currentStudentInfo() {
    const id = this.currentStudentId;
    return (id && this.authClass?.students?.objects.find(({ person_id }) => person_id === id)) || null;
  }

  /** Nobody has picked their name: the device speaks for the whole class. */
  isClassCodeSharedStudent(): boolean {
    return this.currentRole === "student" && this.status === "AUTHED_CLASS";
  }

  isApprovedWorkVisibleToClass(classId: string): boolean {
    const { authClass } = this;
    return authClass?.class_id === classId && Boolean(authClass.approved_items_visible_to_class);
  }

  /* Roles */

  /** As the service names them; some never become the current one. */
  get roles(): readonly string[] {
    return this.authUser?.roles ?? ["student"];
  }

  isTeacher = (): boolean => this.roles.includes("teacher");
  isParent = (): boolean => this.roles.includes("parent");
  isStudent = (): boolean => this.roles.includes("student");
  isOrgAdmin = (): boolean => this.roles.includes("org_admin");
  isDistrictAdmin = (): boolean => this.roles.includes("district_admin");
  /** Kivora's own staff. */
  isAdmin = (): boolean => this.roles.includes("admin");
  isAdminManager = (): boolean => this.roles.includes("admin_manager");
  /** Of a school, of a district or of Kivora. */
  isAnyAdmin = (): boolean => this.isOrgAdmin() || this.isDistrictAdmin() || this.isAdmin();

  /** Now, whatever other roles they have. */
  isInstructor(): boolean {
    return this.currentRole === "teacher" || this.currentRole === "org_admin";
  }

  /* Classes */

  get teachesSummaryList(): readonly ClassSummary[] {
    return this.authUser?.teaches?.objects ?? NONE;
  }

  get attendsSummaryList(): readonly ClassSummary[] {
    return this.authUser?.attends?.objects ?? NONE;
  }

  canAccessToClass(classId = ""): boolean {
    return this.authUser?.teaches_ids?.includes(classId) ?? false;
  }

  canAccessArchivedClass(classId: string): boolean {
    return this.authUser?.archived_teaches_ids?.includes(classId) ?? false;
  }

  canAccessToClassStudent(classId: string): boolean {
    return this.authUser?.attends_ids?.includes(classId) ?? false;
  }

  teacherHasArchivedClasses(): boolean {
    return Boolean(this.authUser?.archived_teaches_ids?.length);
  }

  studentHasArchivedClasses(): boolean {
    return Boolean(this.authUser?.archived_attends_ids?.length);
  }

  /** Null as soon as the person no longer belongs to the class. */
  get lastOwnClassId(): string | null {
    const { lastAccessedClassId: id } = this;
    if (!id) return null;
    const isTheirs =
      (this.currentRole === "teacher" && this.canAccessToClass(id)) ||
      (this.currentRole === "student" && this.canAccessToClassStudent(id));
    return isTheirs ? id : null;
  }

  /** The class to begin with. */
  getUserClassId(): string | undefined {
    if (this.currentRole === "teacher") {
      return this.lastOwnClassId ?? this.teachesSummaryList[0]?.class_id;
    }
    if (this.currentRole === "student") {
      return this.authClass?.class_id ?? this.lastOwnClassId ?? this.attendsSummaryList[0]?.class_id;
    }
    return undefined;
  }

  getClassGrade(): string | undefined {
    const id = this.getUserClassId();
    return this.classes.find(({ class_id }) => class_id === id)?.grade_level;
  }

  @computed get classes(): readonly ClassSummary[] {
    if (this.authClass) return [this.authClass];
    if (this.currentRole === "teacher") return this.teachesSummaryList;
    if (this.currentRole === "student") return this.attendsSummaryList;
    return NONE;
  }

  @computed get classesForAllRoles(): {
    classesYouTeach: readonly ClassSummary[];
    classesYouAttend: readonly ClassSummary[];
    classesYourChildrenAttend: readonly { child: ChildSummary; classes: ClassSummary[] }[];
  } {
    const { access_to_classes } = this.authUser ?? {};
    const visible = new Map(access_to_classes?.objects.map((summary) => [summary.class_id, summary]));
    const childrensClasses = this.childrenSummaryList
      .map((child) => ({
        child,
        classes: (child.attends_ids ?? []).flatMap((id) => visible.get(id) ?? NONE),
      }))
      .filter(({ classes }) => classes.length > 0);
    return {
      classesYouTeach: this.teachesSummaryList,
      classesYouAttend: this.attendsSummaryList,
      classesYourChildrenAttend: childrensClasses.length ? childrensClasses : NONE,
    };
  }

  /* Children */

  get childrenSummaryList(): readonly ChildSummary[] {
    return this.authUser?.children?.objects ?? [];
  }

  getChildrenIds(): readonly string[] {
    return this.authUser?.children_ids ?? [];
  }

  canAccessToChild(personId: string): boolean {
    return this.getChildrenIds().includes(personId);
  }

  /* Schools and districts */

  get adminOrgSummaryList(): readonly School[] {
    return this.authUser?.org_admin_orgs?.objects ?? [];
  }

  get districtSummaryList(): readonly District[] {
    return this.authUser?.district_admin_districts?.objects ?? [];
  }

  get orgAdminOrgIdsList(): readonly string[] {
    return this.authUser?.org_admin_org_ids ?? [];
  }

  get studentOrgIdsList(): readonly string[] {
    return this.authUser?.student_active_org_ids ?? [];
  }

  getTeacherOrgIds(): readonly string[] {
    return this.authUser?.org_teaches_orgs_ids ?? [];
  }

  canAccessToOrg(orgId: string): boolean {
    return this.orgAdminOrgIdsList.includes(orgId);
  }

  canAccessToDistrictOrg(orgId: string): boolean {
    return this.districtSummaryList.some(({ school_ids }) => school_ids?.includes(orgId));
  }

  isTeacherInOrg(orgId: string): boolean {
    return this.getTeacherOrgIds().includes(orgId);
  }

  isOrgTeacher(): boolean {
    return this.getTeacherOrgIds().length > 0;
  }

  isOrgTeacherInMultipleOrgs(): boolean {
    return this.getTeacherOrgIds().length > 1;
  }

  isStudentInActiveOrg(): boolean {
    return this.studentOrgIdsList.length > 0;
  }

  hasAdminOrgDistrict(): boolean {
    return this.adminOrgSummaryList.some(({ district_id }) => district_id);
  }

  get lastOwnOrgId(): string | null {
    const { lastAccessedOrgId: id } = this;
    return id && this.canAccessToOrg(id) ? id : null;
  }

  /** The school to begin with. */
  getUserOrgId(): string | undefined {
    const schools = {
      org_admin: [this.lastOwnOrgId, ...this.orgAdminOrgIdsList],
      teacher: [this.lastOwnOrgId, ...this.getTeacherOrgIds()],
      student: this.studentOrgIdsList,
      parent: [],
    };
    return schools[this.currentRole ?? "parent"].find(Boolean) ?? undefined;
  }
}

export const accountStore = new AccountStore();

identifyRequests(() => ({ authToken: accountStore.authToken, personId: accountStore.authUser?.person_id }));
