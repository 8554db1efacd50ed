import { runInAction, when } from "mobx";
import { accountStore, SIGN_IN_REQUIRED_ERROR_MSG } from "../../core/account/account_store";
import type { AccountListEntry } from "../../core/account/use_accounts";
import { BackendError, ClientNetworkError } from "../../core/api/api_error";
import { post } from "../../core/api/request";
import { callbacksService } from "../../core/callbacks/callbacks_service";
import { NativeBridge, NativeNamespace } from "../../core/host/native_bridge";
import { unregisterPushToken } from "../../core/host/push_tokens";
import { loggingService } from "../../core/logging/logging_service";
import type { Role } from "../../core/records/account";
import type { SignedInClass, SignedInPerson } from "../../core/records/sign_in";
import { clearBrowserCookies } from "../../core/storage/cookies";
import { clearWithUser } from "../../core/store/user_data";
import { tell } from "../../design/dialogs/ask";
import { dialogStack } from "../../design/dialogs/open_dialog";
import { t } from "../../strings";
import { orTell } from "../alerts/or_tell";
import { isSignInPath } from "../constants/routes";
import { whileConsoleRuns } from "../lifetime";
import { badgeCountsService } from "../navigation/badge_counts_service";
import { router } from "../router/console_router";
import { setShowAccountSwitchingModal, updateAppConfig } from "../start/app_config";
import { NO_ACCESS_REASON } from "../start/logout_reasons";
import { AccountDashboard } from "./account_dashboard";
import { AccountServiceEvents } from "./account_events";
import {
  endAccountSwitch,
  finishAccountSwitchAfterNavigation,
  startAccountSwitch,
} from "./account_switch_mark";
import { withReturnPath } from "./return_path";

/** What the service answers to a finished sign-in: of a person, or of a whole class. */
export type LoginResponse = SignedInPerson | SignedInClass;

const CONSOLE_ROLES: readonly string[] = ["parent", "teacher", "student", "org_admin"] satisfies Role[];

/** The console's view of the signed-in account, and the ways in, out and to another one. */
class AccountService extends AccountDashboard {
  readonly EVENTS = AccountServiceEvents;
  #signIn: { token: string; finished: Promise<void> } | null = null;
  #stopWaiting = () => {};

  constructor() {
    super();
    whileConsoleRuns(() => () => this.#stopWaiting());
    clearWithUser({
      clearUserData: () => this.#forgetUser(),
      // Not every role has counts to take their place.
      clearRoleData: () => badgeCountsService.clearBadgeCountsCache(),
    });
  }

  /** The store says so before the next account comes in. */
  #forgetUser(): void {
    this.forgetSession();
    badgeCountsService.clearBadgeCountsCache();
    updateAppConfig({ windowTitle: "", windowTitleCount: null });
    localStorage.removeItem("ZORBEL_CHALLENGE");
  }

  /* Sign-in */

  /**
   * `onDone` runs when the dashboard has come or failed. Rejects with an `ApiError` when nobody is signed in
   * afterwards.
   */
  async login(reply: LoginResponse, role: Role, onDone?: () => void): Promise<void> {
    const token = "class_token" in reply ? reply.class_token : reply.user_token;
    const goOn = async () => {
      if ((await this.refreshDashboardInfo(false)) !== "gone") onDone?.();
    };
    this.#stopWaiting();
    // Two screens may sign the same person in, one on top of the other.
    if (this.#signIn?.token !== token) this.#signIn = { token, finished: this.#login(reply, role) };
    const signIn = this.#signIn;
    try {
      await signIn.finished;
    } catch (error) {
      // The page itself tells of a lost connection, and offers to try again: that finishes this sign-in.
      this.#stopWaiting = when(
        () => this.isLoggedIn() && this.authToken === token,
        () => void goOn(),
      );
      throw error;
    } finally {
      if (this.#signIn === signIn) this.#signIn = null;
    }
    void goOn();
  }

  async #login(reply: LoginResponse, role: Role): Promise<void> {
    const isClass = "class_token" in reply;
    startAccountSwitch();
    try {
      if (isClass) {
        const { class_id } = reply.class;
        await accountStore.login({ classId: class_id, authToken: reply.class_token, role: "student" });
      } else {
        const { person_id } = reply.person;
        await accountStore.login({ personId: person_id, authToken: reply.user_token, role });
      }
      await this.#checkSignIn();
    } catch (error) {
      endAccountSwitch();
      throw error;
    }
    const { session } = this;
    runInAction(() => {
      if (isClass) session.signInMode = reply.class.student_sign_in_mode_v2;
      else session.seenFeatureNux = reply.person.seen_feature_nux ?? null;
    });
    callbacksService.notify(AccountServiceEvents.CURRENT_ROLE_CHANGED, this.currentRole);
    callbacksService.notify(AccountServiceEvents.USER_INFO_CHANGED, isClass ? reply.class : reply.person);
    finishAccountSwitchAfterNavigation();
  }

  async #checkSignIn(): Promise<void> {
    if (this.isLoggedIn() && this.currentRole) return;
    const failure = new BackendError(this.isLoggedIn() ? { error_message: NO_ACCESS_REASON } : {});
    // Where the connection was lost, the page itself asks how to go on.
    if (this.isLoggedIn()) await this.logout({ reason: "no role for the console" });
    throw failure;
  }

  /** A student picks their name on the class's device. Rejects when that came to nothing. */
  async setCurrentStudentId(personId: string): Promise<void> {
    const { authToken, authClass } = accountStore;
    const classId = authClass?.class_id;
    await accountStore.login({ personId, classId, authToken, role: "student", replaceClass: true });
    // The page itself tells of a lost connection, and offers to try again: that finishes this sign-in.
    await when(() => !accountStore.loadAuthRequest.isLoading && !accountStore.loadAuthRequest.error);
    // Meanwhile they may have corrected themselves, or given up.
    if (this.currentStudentId !== personId) throw new Error("Somebody else was picked, or nobody.");
  }

  /** True when the mail is on its way, and the person has read so. */
  async sendPasswordResetEmail(email: string): Promise<boolean> {
    const message =
      "Password reset email sent. Check your email to reset your password. Be sure to check your SPAM folder.";
    return Boolean(await orTell(post("/api/auth/reset_password", { email }))) && tell({ message });
  }

  /* Other roles and accounts */

  /** A district administrator works as a school administrator; Kivora's staff keep the role they have. */
  async setCurrentRole(name: string): Promise<void> {
    // Kivora's staff see their pages in the role that they are in.
    if (name === "admin") return;
    const role = name === "district_admin" ? "org_admin" : name;
    if (!CONSOLE_ROLES.includes(role)) {
      loggingService.error("Error invalid role setting in accountService.setCurrentRole", { role });
      return;
    }
    await accountStore.updateUser({ role: role as Role });
    callbacksService.notify(AccountServiceEvents.CURRENT_ROLE_CHANGED, role);
  }

  /** `onDone` runs when the role's dashboard is there. Without it the person stays what they were. */
  async switchRoles(role: string, onDone?: () => void): Promise<void> {
    if (!CONSOLE_ROLES.includes(role)) {
      loggingService.error("Error invalid role in accountService.switchRoles", { role });
      onDone?.();
      return;
    }
    const { currentRole: lastRole } = this;
    setShowAccountSwitchingModal(true);
    try {
      await this.setCurrentRole(role);
      const outcome = await this.refreshDashboardInfo();
      if (outcome === "loaded") onDone?.();
      // The screen on show still belongs to the last role.
      if (outcome === "failed" && lastRole) await this.setCurrentRole(lastRole);
    } finally {
      setShowAccountSwitchingModal(false);
    }
  }

  /**
   * An account that has expired signs in again first, and then goes on to `continuePath`, or to the address of another
   * part of the page.
   */
  async switchAccount(
    { personId, classId, email, expired }: AccountListEntry,
    role: Role | undefined,
    onDone?: () => void,
    continuePath?: string,
    returnReference?: string,
  ): Promise<void> {
    const { location } = router;
    const goToSignIn = (search = {}) => {
      const page = role === "student" ? "/student/login" : "/login";
      location
        .setPath(continuePath ? `${page}/${encodeURIComponent(continuePath)}` : page)
        .setSearch({ email, role, addAccount: true, reLogin: true, ...search });
    };
    if (expired) {
      goToSignIn({ brevolinref: returnReference });
      return;
    }
    setShowAccountSwitchingModal(true);
    startAccountSwitch();
    // The screen on show must not begin anew, half for this account and half for that, nor ask for what it has lost
    // while nobody is signed in.
    location.setPath(location.path, { reload: false }).setSearch({ switchingAccount: "true" });
    router.closeScreen();
    try {
      await accountStore.setActiveAccount({ personId, classId, role });
      finishAccountSwitchAfterNavigation();
      await this.switchRoles(role ?? this.currentRole ?? "", () => {
        location.setSearch({});
        onDone?.();
      });
      // When its dashboard didn't come, nobody has led on: the page opens again where it was.
      if (location.search.switchingAccount) location.setSearch({});
    } catch (error) {
      endAccountSwitch();
      const needsSignIn = error instanceof Error && error.message === SIGN_IN_REQUIRED_ERROR_MSG;
      if (needsSignIn) goToSignIn();
      else location.setSearch({});
      const message = needsSignIn
        ? t("common:requireLoginErrorMessage")
        : isUnreachable(error)
          ? t("common:clientNetworkErrorMessage")
          : t("common:genericErrorTitle");
      void tell({ message });
    } finally {
      setShowAccountSwitchingModal(false);
    }
  }

  /* Sign-out */

  /** Resolves when the device has forgotten the sign-in. Wait for it before the next one. */
  async logout({ forceRemoveAccount, reason }: { forceRemoveAccount?: boolean; reason?: string } = {}) {
    const { personId } = this;
    this.#endSession(reason);
    await accountStore.logout({ forceRemoveAccount });
    callbacksService.notify(AccountServiceEvents.USER_INFO_CHANGED, null);
    callbacksService.notify(AccountServiceEvents.LOGGED_OUT);
    const message = { namespace: NativeNamespace.Auth, action: "doSignOut", parameters: { personId } };
    if (!NativeBridge.canSendMessage(message)) return;
    NativeBridge.sendMessage<{ tokenType: "fcm" | "apns"; token: string } | null>(message)
      .then((reply) => reply && unregisterPushToken(reply.tokenType, reply.token, personId))
      .catch((error: unknown) => console.error(error));
  }

  /** With the token of this moment, and without waiting: whoever signs out may close or reload the page at once. */
  #endSession(reason?: string): void {
    const options = { keepalive: true, outlivesAccount: true, movesNobody: true };
    post("/api/auth/logout", { reason }, options).catch(() => {});
    clearBrowserCookies();
    dialogStack.takeAllAway();
    updateAppConfig({ showClassNav: true });
  }

  /** The sign-in page tells the message, and leads back here unless told otherwise. */
  logOutAndTakeToLoginPageWithMessage(message: string, keepPath = false): void {
    // Signing out twice would make the sign-out the page to come back to.
    const { location } = router;
    if (isSignInPath(location.path)) return;
    location
      .setPath(keepPath ? "/logout" : withReturnPath("/logout"))
      .setSearch(this.isLoggedIn() ? { force_login: "signin", logout_reason: message } : {});
  }
}

function isUnreachable(error: unknown): boolean {
  return error instanceof ClientNetworkError || (error as { code?: number }).code === 504;
}

export const accountService = new AccountService();
