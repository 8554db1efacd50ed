/*
 * Answers questions about the current account by reading `accountStore` afresh each time. The
 * class keeps no account data of its own, so nothing here has to be reset when somebody else signs
 * in. The store's status tells whether a person, a class or a student on a class's device is
 * signed in, and `authUser` and `authClass` hold the records. Lists that a record lacks come back
 * empty, so callers can search them without a check. On top of these getters, a remembered class
 * or school is used only while the person still has access to it, with the first one listed as the
 * fallback.
 */
import { when } from "mobx";
import { accountStore } from "../../core/account/account_store";
import type { AuthClass, AuthUser, ChildSummary, ClassSummary, Role } from "../../core/records/account";

type District = NonNullable<AuthUser["district_admin_districts"]>["objects"][number];
type School = NonNullable<AuthUser["org_admin_orgs"]>["objects"][number];

/**
 * `Partial` makes a lookup possibly undefined, so the compiler insists on the fallback in
 * `getRoleDisplayName`.
 */
const ROLE_DISPLAY_NAMES: Partial<Record<string, string>> = {
  student: "Student",
  teacher: "Teacher",
  parent: "Family",
  org_admin: "Administrator",
  district_admin: "District Admin",
  admin: "SuperUser",
};

/**
 * Who is signed in, in which role, and what they may reach: all read from the account store when asked. Things are
 * properties (`personId`, `currentRole`), questions are functions (`isTeacher()`, `getEmail()`).
 */
export class AccountIdentity {
  /* Sign-in */

  get authToken(): string | undefined {
    return accountStore.authToken;
  }

  /**
   * Resolves when it is clear who is signed in, if anybody. Without a connection that waits until the person has tried
   * again.
   */
  async whenKnown(): Promise<void> {
    // Resolves for a signed-out visitor as well, so callers still have to ask `isLoggedIn()`
    // afterwards.
    await when(() => accountStore.status !== "LOADING");
  }

  isLoggedIn(): boolean {
    // Covers `AUTHED_USER`, `AUTHED_CLASS` and `AUTHED_CLASS_USER`, so a class's device counts
    // even before a student has picked a name.
    return accountStore.status.startsWith("AUTHED");
  }

  /** With an account of one's own, not through a class. */
  isAuthedUser(): boolean {
    return accountStore.status === "AUTHED_USER";
  }

  getCurrentSessionType(): string {
    return accountStore.authUser?.current_session_type ?? "";
  }

  isHomeLearningSession(): boolean {
    return accountStore.authUser?.is_home_learning_session ?? false;
  }

  /* Person */

  /** The person, or the student who picked their name on the class's device. */
  get currentUser(): Partial<AuthUser> | null {
    return accountStore.authUser ?? this.currentStudentInfo;
  }

  get personId(): string | null {
    return this.currentUser?.person_id ?? null;
  }

  get displayName(): string | null {
    return this.currentUser?.display_name ?? null;
  }

  get profilePhotoUrl(): string | null {
    return this.currentUser?.profile_photo_url ?? null;
  }

  getEmail(): string | undefined {
    return accountStore.authUser?.email;
  }

  isCleverAccount(): boolean {
    return accountStore.authUser?.account_type === "clever";
  }

  hasThirdPartyId(): boolean {
    return accountStore.authUser?.has_third_party_roster_ids ?? false;
  }

  isAmbassador(): boolean {
    const { is_ambassador, became_ambassador_on } = accountStore.authUser ?? {};
    // An explicit `is_ambassador` decides, even when it is false. The date matters only where that
    // flag is missing.
    return is_ambassador ?? Boolean(became_ambassador_on);
  }

  /** Applicants have a year for the courses. */
  canViewAmbassadorCourses(): boolean {
    if (this.isAmbassador()) return true;
    const applied = accountStore.authUser?.ambassador_application_received_date;
    if (!applied) return false;
    // The record counts in seconds, `Date` in milliseconds. The year added next is a calendar
    // year: an application from 29 February runs until 1 March, because `setFullYear` rolls over.
    const end = new Date(applied * 1000);
    end.setFullYear(end.getFullYear() + 1);
    return Date.now() < end.getTime();
  }

  /* The class whose device this is */

  get classId(): string | undefined {
    return accountStore.authClass?.class_id;
  }

  get classInfo(): AuthClass | undefined {
    return accountStore.authClass;
  }

  /** Of the student who picked their name on the class's device; false for everybody else. */
  get currentStudentId(): string | false {
    // The status is checked first, so students with an account of their own get false here
    // although their record has a `person_id`.
    return accountStore.status === "AUTHED_CLASS_USER" && (accountStore.authUser?.person_id ?? false);
  }

  /** The same student, as their class lists them. */
  get currentStudentInfo() {
    // False skips the search, and a student whom the class doesn't list gives undefined; both end
    // as null.
    const id = this.currentStudentId;
    return (
      (id && accountStore.authClass?.students?.objects.find(({ person_id }) => person_id === id)) || null
    );
  }

  /** Nobody has picked their name: the device speaks for the whole class. */
  isClassCodeSharedStudent(): boolean {
    // `loadDashboard` relies on this to ask for the class's dashboard instead of a student's. Once
    // a name is picked the status is `AUTHED_CLASS_USER`, and this turns false.
    return this.currentRole === "student" && accountStore.status === "AUTHED_CLASS";
  }

  isApprovedWorkVisibleToClass(classId: string): boolean {
    const { authClass } = accountStore;
    // Without a class the comparison fails for every string, so the flag is read only where there
    // is a record.
    return authClass?.class_id === classId && Boolean(authClass.approved_items_visible_to_class);
  }

  /* Roles */

  /** As the service names them; some never become the current one. */
  get roles(): readonly string[] {
    // Without a person's record the only role is student, so `isStudent()` is true then, too.
    return accountStore.authUser?.roles ?? ["student"];
  }

  get currentRole(): Role | undefined {
    return accountStore.authRole;
  }

  /**
   * Arrow properties keep their `this`, so these can be handed on as callbacks. They ask for the
   * roles a person has, not for the one in use: a teacher who is now here as a parent passes both
   * `isTeacher()` and `isParent()`.
   */
  isTeacher = (): boolean => this.roles.includes("teacher");
  isParent = (): boolean => this.roles.includes("parent");
  isStudent = (): boolean => this.roles.includes("student");
  isOrgAdmin = (): boolean => this.roles.includes("org_admin");
  isDistrictAdmin = (): boolean => this.roles.includes("district_admin");
  /** Kivora's own staff. */
  isAdmin = (): boolean => this.roles.includes("admin");
  isAdminManager = (): boolean => this.roles.includes("admin_manager");

  /** Now, whatever other roles they have. */
  isInstructor(): boolean {
    return this.currentRole === "teacher" || this.currentRole === "org_admin";
  }

  getRoleDisplayName(role: string): string {
    // A role without an entry, such as `admin_manager`, reads "Student".
    return ROLE_DISPLAY_NAMES[role] ?? "Student";
  }

  /* Classes */

  get teachesSummaryList(): readonly ClassSummary[] {
    return accountStore.authUser?.teaches?.objects ?? [];
  }

  get attendsSummaryList(): readonly ClassSummary[] {
    return accountStore.authUser?.attends?.objects ?? [];
  }

  canAccessToClass(classId = ""): boolean {
    return accountStore.authUser?.teaches_ids?.includes(classId) ?? false;
  }

  canAccessArchivedClass(classId: string): boolean {
    return accountStore.authUser?.archived_teaches_ids?.includes(classId) ?? false;
  }

  canAccessToClassStudent(classId: string): boolean {
    return accountStore.authUser?.attends_ids?.includes(classId) ?? false;
  }

  /**
   * Searches the summaries instead of `teaches_ids`, so a class found here also has a record in
   * `teachesSummaryList`.
   */
  teacherTeachesClass(classId: string): boolean {
    return this.teachesSummaryList.some(({ class_id }) => class_id === classId);
  }

  teacherHasArchivedClasses(): boolean {
    return Boolean(accountStore.authUser?.archived_teaches_ids?.length);
  }

  studentHasArchivedClasses(): boolean {
    return Boolean(accountStore.authUser?.archived_attends_ids?.length);
  }

  /** Null as soon as the person no longer belongs to the class. */
  get lastAccessedClassId(): string | null {
    const { lastAccessedClassId: id } = accountStore;
    if (!id) return null;
    // Access is judged by the current role: a class remembered while teaching gives null for a
    // parent. The stored id isn't touched, so it counts again after a switch back to teacher.
    const isTheirs =
      (this.currentRole === "teacher" && this.canAccessToClass(id)) ||
      (this.currentRole === "student" && this.canAccessToClassStudent(id));
    return isTheirs ? id : null;
  }

  setLastAccessedClassId(lastAccessedClassId?: string | null): void {
    // An empty id is ignored, so this can't clear what is remembered. Nobody waits for the update,
    // and callers don't learn when it is done.
    if (lastAccessedClassId) void accountStore.updateUser({ lastAccessedClassId });
  }

  /** The class to begin with. */
  getUserClassId(): string | undefined {
    if (this.currentRole === "teacher") {
      return this.lastAccessedClassId ?? this.teachesSummaryList[0]?.class_id;
    }
    if (this.currentRole === "student") {
      // On a class's device that class goes first, whatever class was used last.
      return this.classId ?? this.lastAccessedClassId ?? this.attendsSummaryList[0]?.class_id;
    }
    return undefined;
  }

  getUserClass(): ClassSummary | undefined {
    const id = this.getUserClassId();
    const classes = this.currentRole === "teacher" ? this.teachesSummaryList : this.attendsSummaryList;
    // There can be an id without a record: a class's device takes its id from `authClass`, which
    // `attendsSummaryList` needn't contain. The result is undefined then.
    return classes.find(({ class_id }) => class_id === id);
  }

  getClassGrade(): string | undefined {
    return this.getUserClass()?.grade_level;
  }

  /* Children */

  get childrenSummaryList(): readonly ChildSummary[] {
    return accountStore.authUser?.children?.objects ?? [];
  }

  getChildrenIds(): readonly string[] {
    return accountStore.authUser?.children_ids ?? [];
  }

  canAccessToChild(personId: string): boolean {
    return this.getChildrenIds().includes(personId);
  }

  /* Schools and districts */

  get adminOrgSummaryList(): readonly School[] {
    return accountStore.authUser?.org_admin_orgs?.objects ?? [];
  }

  get districtSummaryList(): readonly District[] {
    return accountStore.authUser?.district_admin_districts?.objects ?? [];
  }

  get orgAdminOrgIdsList(): readonly string[] {
    return accountStore.authUser?.org_admin_org_ids ?? [];
  }

  get studentOrgIdsList(): readonly string[] {
    return accountStore.authUser?.student_active_org_ids ?? [];
  }

  getTeacherOrgIds(): readonly string[] {
    return accountStore.authUser?.org_teaches_orgs_ids ?? [];
  }

  canAccessToOrg(orgId: string): boolean {
    return this.orgAdminOrgIdsList.includes(orgId);
  }

  canAccessToDistrictOrg(orgId: string): boolean {
    // A district that comes without `school_ids` counts as having none of the schools.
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

  get lastAccessedOrgId(): string | null {
    const { lastAccessedOrgId: id } = accountStore;
    // Only schools that the person administers pass; teaching at one isn't enough.
    return id && this.canAccessToOrg(id) ? id : null;
  }

  setLastAccessedOrgId(lastAccessedOrgId?: string | null): void {
    if (lastAccessedOrgId) void accountStore.updateUser({ lastAccessedOrgId });
  }

  /** The school to begin with. */
  getUserOrgId(): string | undefined {
    // The remembered school may be null, which `find(Boolean)` skips: from null, "a" and "b" it
    // takes "a". Without a role the empty list of parents is used, and the result is undefined.
    const schools = {
      org_admin: [this.lastAccessedOrgId, ...this.orgAdminOrgIdsList],
      teacher: [this.lastAccessedOrgId, ...this.getTeacherOrgIds()],
      student: this.studentOrgIdsList,
      parent: [],
    };
    return schools[this.currentRole ?? "parent"].find(Boolean) ?? undefined;
  }
}
