import { when } from "mobx";
import { isDashboardLoaded, loadDashboard, refreshDashboardInfo } from "../../console/account/dashboard";
import { leadToSignIn, signOut } from "../../console/account/sign_out";
import { setCurrentRole } from "../../console/account/switch_account";
import { withReturnPath } from "../../console/account/return_path";
import { errorWords, tellError } from "../../console/alerts/or_tell";
import { navService } from "../../console/navigation/nav_service";
import { router } from "../../console/router/console_router";
import { watchPlace } from "../../console/router/watch_place";
import { accountStore } from "../../core/account/account_store";
import { isLtiSession } from "../../core/account/lti_launch";
import { reloadAccount } from "../../core/account/open_account";
import { getAccounts } from "../../core/account/stored_accounts";
import { get } from "../../core/api/request";
import type { RoleName } from "../../core/records/account";
import type { FeatureFlagKey, FeatureFlagValue } from "../../core/flags/feature_flags";
import { flagStore } from "../../core/flags/flag_store";
import { tell } from "../../design/dialogs/ask";
import { loadi18nNamespaces, t } from "../../strings";
import { decideAccess } from "./access_decision";

const LIBRARY_ROLES: RoleName[] = ["teacher", "org_admin", "district_admin"];

const ARCHIVED = {
  title: "Class Archived",
  message:
    "Please create a new class or unarchive this class in Account Settings. If you keep seeing this message, please clear your bookmarks and browser cache/cookies.",
};

/** The router shows nothing for it: the person is on their way elsewhere. */
const accessDenied = () => new Error("Access Denied");

/**
 * Stands before every route: makes the account ready and lets it in, or leads it to where it can go on. What the
 * service never answered decides nothing; the error then goes to the router, which tries again.
 */
export class RouteGuardService {
  checkAuth(requireLogin: boolean, allowedRoles?: RoleName[]): Promise<void> {
    return this.#check(requireLogin, allowedRoles, (isHere) => this.#refuse(isHere));
  }

  /** Visitors may be shown the public pages of the library instead. */
  async checkActivityLibraryAuth(): Promise<void> {
    const address = router.location.absoluteUrl.split("#")[1];
    await flagStore.whenLoaded().catch(() => {});
    const isPublic = flagStore.isOn("enable-public-library-redirect");
    await this.#check(true, LIBRARY_ROLES, async (isHere) => {
      const page = isPublic && (await findPublicPage(address));
      if (!page) await this.#refuse(isHere);
      else if (isHere()) window.location.assign(page);
    });
  }

  /** For pages that are switched on for some. Resolves with the flag's value. */
  async checkFeatureFlag(flag: FeatureFlagKey): Promise<FeatureFlagValue> {
    const isHere = watchPlace();
    if (accountStore.isLoggedIn() && !isDashboardLoaded()) {
      void refreshDashboardInfo();
    }
    const value = await flagStore.ask(flag);
    if (value) return value;
    if (isHere()) goToSignOut();
    throw accessDenied();
  }

  /**
   * A bookmark of last year, or the page on which the last sign-in of the device has ended, may lead people to a class that
   * isn't theirs: they go home. Its teachers may still look at what was done there, and hear that it takes nothing new.
   */
  async checkClass(classId = "", isForFamilies = false): Promise<void> {
    const isHere = watchPlace();
    const isOwn = () => isOwnClass(classId, isForFamilies);
    const isComing = router.current?.params.classId !== classId;
    if (!isOwn()) {
      // They may have come to it since the page began. On a lost line the page itself offers to try again.
      await reloadAccount();
      await when(() => !accountStore.loadAuthRequest.isLoading && !accountStore.loadAuthRequest.error);
      // Their menus follow, or they sign in again.
      if (isOwn() || !isDashboardLoaded()) await loadDashboard(false);
    }
    if (isOwn()) {
      // Some teachers have a child at school, too, and were last here for that.
      if (accountStore.currentRole === "parent" && !isForFamilies) await this.checkAuth(true, ["teacher"]);
      if (isComing) void tellIfArchived(classId);
      return;
    }
    // Whoever follows a link reads there why they can't come in.
    if (accountStore.isInstructor() && isLink()) return;
    if (isHere()) navService.goToAccountHome().replace();
    throw accessDenied();
  }

  async #check(
    requireLogin: boolean,
    allowedRoles: RoleName[] | undefined,
    refuse: (isHere: () => boolean) => Promise<void>,
  ): Promise<void> {
    const isHere = watchPlace();
    const { path } = router.location;
    // Whoever is just signing in is the one to let in, and nobody is a guest because the line is broken.
    await accountStore.whenKnown();
    while (await this.#makeReady(isHere)) {
      if (!isHere()) throw accessDenied();
      const decision = decideAccess(
        { path, requireLogin, allowedRoles },
        {
          isLoggedIn: accountStore.isLoggedIn(),
          roles: accountStore.roles,
          currentRole: accountStore.currentRole,
          sessionType: accountStore.getCurrentSessionType(),
          isLtiSession: isLtiSession(),
        },
      );
      if (decision.is === "refused") break;
      if (decision.is === "outsideLaunch") {
        await signOut({ reason: "session of a learning platform outside of it" });
        continue;
      }
      const { currentRole } = accountStore;
      if (decision.role && decision.role !== currentRole) await setCurrentRole(decision.role);
      // Another role comes with another dashboard.
      if (accountStore.currentRole !== currentRole) continue;
      if (allowedRoles) forgetMailAddress();
      return;
    }
    if (isHere()) await refuse(isHere);
    throw accessDenied();
  }

  /** False when the service refuses the account its dashboard, which every screen needs. */
  async #makeReady(isHere: () => boolean): Promise<boolean> {
    if (!accountStore.isLoggedIn() || isDashboardLoaded()) return true;
    try {
      if (await loadDashboard(!accountStore.currentRole)) return true;
    } catch (error) {
      if (errorWords(error).error_code === undefined || !isHere()) throw error;
      await tellError(error);
      return false;
    }
    // Without a role for the console, the person has been moved on.
    throw accessDenied();
  }

  async #refuse(isHere: () => boolean): Promise<void> {
    const canSwitch = await flagStore.ask("enable-account-switching");
    const accounts = await getAccounts();
    // The first page may be the one that is refused, before all texts are there.
    await loadi18nNamespaces().catch(() => {});
    if (!isHere()) return;
    const { location } = router;
    const warning = t("accountSwitcher:accessDeniedWarning");
    if (!canSwitch) {
      goToSignOut();
    } else if (accounts.length > 1) {
      const search = { force_login: "signin", logout_reason: warning };
      location.setPath(withReturnPath("/switch_account")).setSearch(search);
    } else if (!accountStore.isLoggedIn()) {
      // The search part stays: the library's filters are in it.
      location.setPath(withReturnPath("/login"));
    } else if (isDashboardLoaded()) {
      const { nc_email } = location.search;
      // A mail's link may be opened where another of the family is signed in, who would only find themselves at home.
      if (nc_email && nc_email !== accountStore.getEmail()) await tell({ message: warning });
      if (!isHere()) return;
      navService.goToAccountHome();
    } else {
      // The home would be refused, too, and lead to itself.
      leadToSignIn(warning);
    }
    // The way back leads past what can't be opened.
    location.replace();
  }
}

/** Where the last sign-in of the device has ended, the next one may lead somebody else there. */
const isLink = () => !router.location.search.used_continue_url;

/** As far as the page knows. Which classes administrators may open knows the service. */
function isOwnClass(classId: string, isForFamilies: boolean): boolean {
  const { currentRole, authClass } = accountStore;
  const teaches = accountStore.canAccessToClass(classId) || accountStore.canAccessArchivedClass(classId);
  if (currentRole === "parent") return isForFamilies || (teaches && isLink());
  if (currentRole === "student") {
    return authClass?.class_id === classId || accountStore.canAccessToClassStudent(classId);
  }
  return teaches || accountStore.isAnyAdmin();
}

/** Once the page stands, which takes the focus first. Administrators go on working there. */
async function tellIfArchived(classId: string): Promise<void> {
  await when(() => !router.isOpening);
  const isThere = router.current?.params.classId === classId;
  const isArchived = accountStore.canAccessArchivedClass(classId) && !accountStore.isAnyAdmin();
  if (isThere && isArchived && accountStore.isInstructor()) void tell(ARCHIVED);
}

/**
 * Whom the mail was for whose link led here matters only to who can't come in. Without that it is an address like any other,
 * to which a bookmark, a reload or the way back may lead the next one at the device. The service may still refuse them there.
 */
function forgetMailAddress(): void {
  const { location } = router;
  const { nc_email } = location.search;
  if (!nc_email) return;
  if (nc_email !== accountStore.getEmail()) navService.mailedToAnother = location.path;
  location.setSearchParam("nc_email", null).replace();
  throw accessDenied();
}

/** The sign-in page is to know whom the mail was for whose link led here. */
function goToSignOut(): void {
  const { location } = router;
  const { nc_email } = location.search;
  location.setPath(withReturnPath("/logout")).setSearch({ nc_email }).replace();
}

/** The service names a path of our own site; nothing else is followed. */
async function findPublicPage(webapp_path?: string): Promise<string | undefined> {
  try {
    const { canonical_path } = await get<{ canonical_path: string }>(
      "/api/prompt/library_v2/get_canonical_path",
      { webapp_path },
    );
    const { origin } = window.location;
    const page = new URL(canonical_path, origin);
    return page.origin === origin ? page.href : undefined;
  } catch {
    return undefined;
  }
}

export const authCheckService = new RouteGuardService();
