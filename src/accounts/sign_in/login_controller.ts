import { observable } from "mobx";
import { signOut } from "../../console/account/sign_out";
import { accountStore } from "../../core/account/account_store";
import { getRoleDisplayName } from "../../core/account/roles";
import { canRecordOrTell } from "../../console/device/can_record";
import { navService } from "../../console/navigation/nav_service";
import { router } from "../../console/router/console_router";
import { setSiteError } from "../../console/alerts/page_notices";
import { getOwnLogoutReason } from "../../console/start/logout_reasons";
import { buildSettings } from "../../core/build_settings";
import { deviceInfo } from "../../core/environment/device_info";
import { isMobileWebviewApp } from "../../core/environment/environment";
import type { Role } from "../../core/records/account";
import { tell } from "../../design/dialogs/ask";
import { emailNotificationService } from "../../console/navigation/email_notification_service";
import type { ContinuePath } from "../shared/continue_path";
import { SignInController } from "../shared/sign_in_controller";
import { scannedChild } from "./scanned_child";

/** Students have a page of their own. */
export type LoginRole = Exclude<Role, "student">;

const LOGIN_ROLES: readonly string[] = ["teacher", "parent", "org_admin"] satisfies LoginRole[];

/** What only this page reads. All else in its address is for the library, to which it may lead. */
const OWN_PARAMETERS = [
  ...["continueUrl", "used_continue_url", "role", "signup", "email", "force_login", "logout_reason"],
  ...["addAccount", "reLogin", "clever_signout", "classlink_signout"],
];

/**
 * The sign-in page: first the choice of a role, then the form of that role, to sign in or to sign up. Its address says
 * which; another one starts it anew.
 */
export class LoginController extends SignInController {
  readonly role = LOGIN_ROLES.find((role) => role === this.#requestedRole) as LoginRole | undefined;
  readonly isSignUp = this.role !== undefined && this.#asksForSignUp && this.canSignUp;
  /** Somebody is signed in already, and is being led on. */
  @observable accessor isLeading = accountStore.isLoggedIn() && !this.isAddingAccount;
  /** Google asks at once, as somebody chose elsewhere. */
  get opensGoogle(): boolean {
    const isAsked = Boolean(this.route.params.openGoogleAuth) && this.role === "teacher";
    return isAsked && !accountStore.isLoggedIn();
  }

  get #requestedRole(): string | undefined {
    return this.route.params.role?.toLowerCase();
  }

  get #asksForSignUp(): boolean {
    return this.route.params.signup === "true" || this.route.params.force_login === "signup";
  }

  /** Families scan a code, and schools' administrators are invited. */
  get canSignUp(): boolean {
    if (this.role === "org_admin") return this.route.params.is_coadmin === "1";
    return this.role === "teacher" || canScanInBrowser();
  }

  get roleName(): string {
    return getRoleDisplayName(this.role ?? "");
  }

  get isFromPublicLibrary(): boolean {
    return this.route.params.ref === "public_library" && this.role === "teacher";
  }

  /** Part of the address to which the sign-in leads. */
  leadsTo(part: string): boolean {
    const { path = "", search = {} } = this.continuePath ?? {};
    return path.includes(part) || part in search;
  }

  /** Their page may be none of ours, to which the sign-in can't lead. */
  get isForCourses(): boolean {
    return this.route.params.continueUrl?.includes("courses") ?? false;
  }

  /** Somebody scanned the code of a post that waits for its account. */
  get isForPost(): boolean {
    return /\/token\/[\da-f]/i.test(this.continuePath?.path ?? "");
  }

  /** Back to the Kivora app, from which somebody came: nowhere else. */
  get appLaunchUrl(): string | undefined {
    const address = this.route.params.app_launch_url ?? "";
    if (!URL.canParse(address)) return undefined;
    const { protocol, hostname } = new URL(address);
    const isOurs = protocol === "https:" && `.${hostname}`.endsWith(`.${buildSettings.webDomain}`);
    return protocol === "kivora:" || isOurs ? address : undefined;
  }

  override start(): void {
    super.start();
    this.onLeave(forgetChildElsewhere);
    if (this.#correctRole()) return;
    void this.#begin();
  }

  /** Invitations are for one role, whatever somebody chose before. */
  #correctRole(): boolean {
    const { is_coteacher, is_coadmin } = this.route.params;
    const invited = is_coteacher === "1" ? "teacher" : is_coadmin === "1" ? "org_admin" : undefined;
    if (!invited || invited === this.#requestedRole) return false;
    router.location.setSearchParam("role", invited).replace();
    return true;
  }

  async #begin(): Promise<void> {
    await this.#signOutFirst();
    if (this.signal.aborted) return;
    if (accountStore.isLoggedIn() && !this.isAddingAccount) {
      // Whoever comes back from where the sign-in has led would only be led there again.
      if (router.location.isBack && !this.isLtiSession) navService.goToAccountHome().replace();
      else this.#goOn();
      return;
    }
    this.isLeading = false;
    if (this.#requestedRole === "student") {
      this.clickedShowStudentSignInForm(true);
    } else if (this.leadsTo("share_token") && this.role !== "teacher") {
      // Only teachers save activities.
      this.#restart({ role: "teacher" });
    }
  }

  async #signOutFirst(): Promise<void> {
    const { force_login, logout_reason } = this.route.params;
    if (force_login !== "signin" && force_login !== "signup") return;
    if (accountStore.isLoggedIn()) await signOut({ reason: "force_login" });
    if (this.signal.aborted) return;
    // Whoever comes back here by the browser's way back must stay signed in.
    const { force_login: _, logout_reason: __, ...search } = router.location.search;
    const signup = this.isSignUp && "true";
    router.location
      .setPath(router.location.path, { reload: false })
      .setSearch({ ...search, signup })
      .replace();
    // The move clears the message of another place.
    const reason = await getOwnLogoutReason(logout_reason);
    if (!this.signal.aborted) setSiteError(reason ?? null);
  }

  #restart(search: Record<string, string | undefined>): void {
    router.location.setSearch(search);
  }

  /* The choice of a role */

  chooseRole = (role: LoginRole): void => {
    router.location.setSearchParam("role", role);
  };

  clickedShowRoleSelector = (): void => {
    emailNotificationService?.clearData();
    this.#restart({});
  };

  clickedShowStudentSignInForm = (replaces = false): void => {
    const isSupported = canRecordOrTell(
      "Student sign in is not supported on the mobile site. Please use the Kivora app for iOS instead.",
      "Student sign in is not supported in this browser. Please use the latest versions of Chrome or Firefox instead.",
    );
    if (!isSupported) return;
    const { continueUrl, addAccount, reLogin, brevolinref } = this.route.params;
    const email = this.givenEmail || undefined;
    const way = continueUrl ? `/${encodeURIComponent(continueUrl)}` : "";
    const location = router.location.setPath(`/student/login${way}`).setSearch({
      addAccount,
      email,
      reLogin,
      ...this.launchParams,
      brevolinref: continueUrl ? undefined : brevolinref,
    });
    if (replaces) location.replace();
  };

  /* After the sign-in */

  leaveSignedIn(): void {
    if (this.hasGoneElsewhere) return;
    const { brevolinref } = this.route.params;
    const isAdmin = accountStore.isOrgAdmin() || accountStore.isDistrictAdmin();
    if (brevolinref) {
      navService.goToContinueUrlOrAccountHome(undefined, brevolinref);
    } else if (this.role === "org_admin" && !isAdmin && !this.leadsTo("accept_coadmin_invitation")) {
      void this.#turnAway();
    } else {
      this.#goOn();
    }
  }

  /** The sign-out takes all alerts with it, so this one comes afterwards. */
  async #turnAway(): Promise<void> {
    await signOut({ reason: "not an administrator" });
    void tell({
      message:
        "This account is not a Kivora Campus admin account. Please select teacher, student, or parent and try to sign in again.",
    });
    navService.goToPath("/logout", true).replace();
  }

  #goOn(): void {
    if (this.continuePath) this.continueAt(this.continuePath);
    else navService.goToAccountHome().replace();
  }

  protected override continueAt(to: ContinuePath): void {
    if (!to.path.startsWith("/activities/library") || this.isLtiSession) {
      const ambassadorCode = this.route.params.ambassadorCode && "1";
      super.continueAt({ ...to, search: { ...to.search, ...(ambassadorCode && { ambassadorCode }) } });
      return;
    }
    const { currentRole } = accountStore;
    const hasLibrary =
      currentRole !== "student" && (currentRole !== "teacher" || accountStore.teachesSummaryList.length > 0);
    if (!hasLibrary) {
      navService.goToAccountHome().replace();
      return;
    }
    // Whoever came from there had chosen filters.
    const filters = Object.entries(this.route.params).filter(([name]) => !OWN_PARAMETERS.includes(name));
    navService.goToPath(to.path, false, { ...to.search, ...Object.fromEntries(filters) }).replace();
  }
}

/** The scan of a child's sheet is for the forms of families. At the choice of a role begins whoever comes next. */
function forgetChildElsewhere(): void {
  const { path, search } = router.location;
  if (!path.startsWith("/login") || search.role !== "parent") scannedChild.forget();
}

/** On phones the app does it. */
function canScanInBrowser(): boolean {
  return isMobileWebviewApp() || (deviceInfo.hasUserMedia && !deviceInfo.isMobileBrowser);
}
