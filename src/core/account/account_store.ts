import { action, actionBound, computed, observable, observableRef, runInAction } from "mobx";
import type { ApiError } from "../api/api_error";
import { identifyRequests, startVisit } from "../api/exchange";
import { getAsUser } from "../api/request_as_user";
import { callbacksService } from "../callbacks/callbacks_service";
import { loggingService } from "../logging/logging_service";
import {
  SINGLE_USE_SESSION,
  type AccountIds,
  type AccountStatus,
  type AuthClass,
  type AuthUser,
  type ChildSummary,
  type ClassSummary,
  type Role,
  type StoredAccount,
  type UserOrClassInfo,
} from "../records/account";
import * as cookies from "../storage/cookies";
import { asyncLock } from "../store/async_lock";
import type { RequestState } from "../store/request_state";
import { checkRequestState } from "../store/store_error";
import { EVENTS } from "../store/user_data";
import { LatestOnly } from "../utils/latest_only";
import { isLtiSession } from "./lti_launch";
import { getRoles } from "./roles";
import { accountOfOpener, shareAccountWithTabs } from "./opener_account";
import * as storedAccounts from "./stored_accounts";

/** With this message an account switch fails when the account needs a new sign-in. */
export const SIGN_IN_REQUIRED_ERROR_MSG = "Sign in required";

type AccountInitializationStatus = "NOT_INITIALIZED" | "INITIALIZING" | "INITIALIZED";

interface LoadOptions {
  authToken?: string;
  personId?: string;
  classId?: string;
  role?: Role;
  lastAccessedClassId?: string | null;
  lastAccessedOrgId?: string | null;
  /** The class's own sign-in becomes that of one of its students. */
  replaceClass?: boolean;
}

const SESSION_FIELDS = [
  "status",
  "authToken",
  "authUser",
  "authClass",
  "authRole",
  "isSingleUseSession",
  "lastAccessedClassId",
  "lastAccessedOrgId",
  "loadAuthRequest",
] as const;
type Session = Pick<AccountStore, (typeof SESSION_FIELDS)[number]>;

/** One list for all, so that nothing is drawn anew when there still is nothing. */
const NONE: never[] = [];

/** Who is signed in in this tab. Each tab has an account of its own; the stored accounts are those of all tabs. */
class AccountStore {
  @observable accessor status: AccountStatus = "LOADING";
  @observable accessor initializationStatus: AccountInitializationStatus = "NOT_INITIALIZED";
  /** Set around an account switch by whoever does it, so that the page isn't reloaded halfway. */
  @observable accessor isAccountSwitchInProgress = false;
  @observable accessor authToken: string | undefined;
  @observableRef accessor authUser: AuthUser | undefined;
  /** Of a sign-in with a class code, with or without one of the class's students. */
  @observableRef accessor authClass: AuthClass | undefined;
  @observable accessor authRole: Role | undefined;
  @observable accessor isSingleUseSession: boolean | undefined;
  /** Null when it was cleared on purpose. */
  @observable accessor lastAccessedClassId: string | null | undefined;
  @observable accessor lastAccessedOrgId: string | null | undefined;
  @observableRef accessor loadAuthRequest: RequestState = { isLoading: false };

  readonly #loads = new LatestOnly();
  /** Of the account that was loaded last, when the service refused it in a way that no retry changes. */
  #refusedToken: string | null = null;
  /** Sign-ins and sign-outs change the stored accounts one after another. */
  readonly #inOrder = asyncLock((change: () => Promise<void>) => change());

  get isInitialized(): boolean {
    return this.initializationStatus === "INITIALIZED";
  }

  /** Once in a page's life. */
  async initializeFromStorage(): Promise<void> {
    if (this.initializationStatus !== "NOT_INITIALIZED") return;
    this.#setInitializationStatus("INITIALIZING");
    await this.#loadFromStorage();
    this.#setInitializationStatus("INITIALIZED");
  }

  /** Somebody doesn't want to try again. Without its last account the page would wait for the new one for ever. */
  async giveUpLoading(): Promise<void> {
    if (this.status === "LOADING" && !this.loadAuthRequest.isLoading) await this.#loadFromStorage();
  }

  /** Goes on with the account that this tab, or the last one, used. One that was refused lets others sign in. */
  async #loadFromStorage(): Promise<void> {
    try {
      const shared = accountOfOpener();
      if (shared) {
        await this.#loadUserOrClass(shared);
        return;
      }
      const account = await storedAccounts.getActiveAccount();
      if (account && account.authToken !== this.#refusedToken) {
        await this.#loadUserOrClass(toLoadOptions(account));
      } else {
        this.#reset("LOGGED_OUT");
      }
    } catch (error) {
      loggingService.error("The stored account could not be read", { error });
      if (!this.authToken) this.#reset("LOGGED_OUT");
    }
  }

  /** Loads the records of the current account again. */
  async refresh(): Promise<void> {
    if (!this.authToken || !(this.authUser || this.authClass)) return;
    await this.#loadUserOrClass({
      authToken: this.authToken,
      personId: this.authUser?.person_id,
      classId: this.authClass?.class_id,
    });
  }

  async login(account: LoadOptions): Promise<void> {
    if (!account.personId && !account.classId) throw new Error("Must provide personId or classId");
    await this.#loadUserOrClass(account);
  }

  /** Switches this tab to another stored account; the current one stays when that fails without a sign-out. */
  async setActiveAccount({ personId, classId, role }: { personId?: string; classId?: string; role?: Role }) {
    if (personId === this.authUser?.person_id && classId === this.authClass?.class_id) {
      return this.updateUser({ role });
    }
    const account = await storedAccounts.getAccount({ authPersonId: personId, authClassId: classId });
    if (!account) throw new Error("Account not found");
    const options = toLoadOptions(account);
    await this.#loadUserOrClass({ ...options, role: role ?? options.role }, true);
    if (this.status === "LOGGED_OUT") throw new Error(SIGN_IN_REQUIRED_ERROR_MSG);
  }

  @actionBound setIsAccountSwitchInProgress(isInProgress: boolean): void {
    this.isAccountSwitchInProgress = isInProgress;
  }

  /** Changes what is given; null clears. A class without one of its students has nothing to change. */
  async updateUser(
    changes: Pick<LoadOptions, "authToken" | "lastAccessedClassId" | "lastAccessedOrgId" | "role">,
  ) {
    if (!this.authUser) return;
    const { role, ...fields } = changes;
    const currentRole = getRoles(this.authUser.roles ?? []).find((allowed) => allowed === role);
    const hasNewRole = currentRole !== undefined && currentRole !== this.authRole;
    this.#write(onlyGiven({ ...fields, authRole: currentRole }));
    if (fields.authToken) this.copyAuthTokenToCookie();
    const ids = this.#ids;
    await this.#inOrder(() => tryToStore(storedAccounts.updateAccount({ ...ids, ...fields, currentRole })));
    if (hasNewRole) callbacksService.notify(EVENTS.CLEAR_ROLE_DATA);
  }

  async logout({ forceRemoveAccount = false } = {}): Promise<void> {
    if (this.status === "LOGGED_OUT") return;
    const ids = this.#ids;
    this.#loads.cancel();
    this.#reset("LOGGED_OUT");
    await this.#inOrder(async () => {
      // One step that fails must not leave the others undone.
      const steps: (() => void | Promise<void>)[] = [
        storedAccounts.clearMostRecentAccount,
        () => storedAccounts.setActiveAccount(null),
        cookies.clearAuthCookies,
        () => forgetSignIn(ids, forceRemoveAccount),
        () => callbacksService.notify(EVENTS.CLEAR_USER_DATA),
      ];
      for (const step of steps) {
        try {
          await step();
        } catch (error) {
          loggingService.error("A step of the sign-out failed", { error });
        }
      }
    });
  }

  /** This tab comes to the front: what people open from it in a new one belongs to the same account. */
  async noteUse(): Promise<void> {
    this.copyAuthTokenToCookie();
    await this.#inOrder(async () => {
      if (this.authToken) await tryToStore(storedAccounts.noteUse(this.#ids));
    });
  }

  /** Downloads and printable pages, which the browser itself opens, belong to the tab used last. */
  copyAuthTokenToCookie(): void {
    if (!this.authToken) return;
    const attributes = isLtiSession()
      ? cookies.LTI_COOKIE_OPTIONS
      : { secure: location.protocol === "https:" };
    cookies.set(cookies.COOKIES.AUTH_TOKEN, this.authToken, attributes);
  }

  /** The classes of the current role. */
  @computed get classes(): readonly ClassSummary[] {
    if (this.authClass) return [this.authClass];
    if (this.authRole === "teacher") return this.authUser?.teaches?.objects ?? NONE;
    if (this.authRole === "student") return this.authUser?.attends?.objects ?? NONE;
    return NONE;
  }

  @computed get classesForAllRoles(): {
    classesYouTeach: readonly ClassSummary[];
    classesYouAttend: readonly ClassSummary[];
    classesYourChildrenAttend: readonly { child: ChildSummary; classes: ClassSummary[] }[];
  } {
    const { teaches, attends, children, access_to_classes } = this.authUser ?? {};
    const visible = new Map(access_to_classes?.objects.map((summary) => [summary.class_id, summary]));
    const childrensClasses = (children?.objects ?? [])
      .map((child) => ({
        child,
        classes: (child.attends_ids ?? []).flatMap((id) => visible.get(id) ?? NONE),
      }))
      .filter(({ classes }) => classes.length > 0);
    return {
      classesYouTeach: teaches?.objects ?? NONE,
      classesYouAttend: attends?.objects ?? NONE,
      classesYourChildrenAttend: childrensClasses.length ? childrensClasses : NONE,
    };
  }

  get #ids(): AccountIds {
    return { authPersonId: this.authUser?.person_id, authClassId: this.authClass?.class_id };
  }

  /** A failure is kept with a retry, unless the last account comes back. */
  async #loadUserOrClass(account: LoadOptions, returnsToLast = false): Promise<void> {
    const { authToken, personId, classId, role, replaceClass, ...lastAccessed } = account;
    if (!authToken) {
      await this.logout();
      return;
    }
    checkRequestState("account", "loadUserOrClass", "loadAuthRequest", this.loadAuthRequest);
    const isLatest = this.#loads.start();
    // A sign-out that is still clearing up would take the new account with it.
    await this.#inOrder(async () => {});
    if (!isLatest()) return;
    const last = Object.fromEntries(SESSION_FIELDS.map((field) => [field, this[field]])) as Session;
    // All students of a class share its token.
    const isOtherPerson = this.authUser !== undefined && this.authUser.person_id !== personId;
    if (authToken !== this.authToken || isOtherPerson) {
      this.#reset("LOADING");
      callbacksService.notify(EVENTS.CLEAR_USER_DATA);
    }

    let info: UserOrClassInfo = {};
    let error: ApiError | undefined;
    try {
      const headers = { authorization: `Bearer ${authToken}` };
      const params = { user_id: personId, class_id: classId };
      const options = { headers, outlivesAccount: true };
      info = await getAsUser("/api/auth/auth_or_class_user_info", params, options);
    } catch (failure) {
      error = failure as ApiError;
    }
    if (!isLatest()) return;
    this.#refusedToken = error?.suggestedAction === "cancel" ? authToken : null;
    if (error?.suggestedAction === "logout" || (info.is_lti_session && !isLtiSession())) {
      await this.logout();
      return;
    }
    if (error && returnsToLast) {
      this.#write(last);
      throw error;
    }
    if (error) {
      const retry = () => this.#loadUserOrClass(account);
      this.#write({ loadAuthRequest: { isLoading: false, error, retry } });
      return;
    }

    const authUser = info.auth_user ?? undefined;
    const authClass = info.auth_class ?? undefined;
    if (!authUser && !authClass) {
      this.#reset("LOGGED_OUT");
      return;
    }
    // Whoever goes on may have changed roles while the reply was on its way.
    const wantedRole = role ?? this.authRole;
    // Somebody without any class yet, for example, is what they signed in as.
    const roles = getRoles(authUser?.roles?.length ? authUser.roles : [wantedRole ?? "student"]);
    const authRole = roles.find((allowed) => allowed === wantedRole) ?? roles[0];
    const isSingleUseSession = authUser?.current_session_type === SINGLE_USE_SESSION;
    this.#write({
      ...onlyGiven({ authRole, ...lastAccessed }),
      authToken,
      authUser,
      authClass,
      isSingleUseSession,
      status: !authClass ? "AUTHED_USER" : authUser ? "AUTHED_CLASS_USER" : "AUTHED_CLASS",
      loadAuthRequest: { isLoading: false },
    });
    const ids = this.#ids;
    await this.#inOrder(async () => {
      if (this.status === "LOGGED_OUT") return;
      const stored = {
        ...ids,
        authToken,
        classIconUrl: authClass?.icon_url,
        className: authClass?.name,
        currentRole: authRole,
        displayName: authUser?.display_name,
        email: authUser?.email,
        lastActive: Date.now(),
        profilePhotoUrl: authUser?.profile_photo_url,
        roles,
      };
      await tryToStore(storedAccounts.updateAccount(stored));
      if (replaceClass && classId) await tryToStore(storedAccounts.removeAccount({ authClassId: classId }));
      storedAccounts.setActiveAccount(ids);
      this.copyAuthTokenToCookie();
    });
  }

  @action #write(session: Partial<Session>): void {
    Object.assign(this, session);
  }

  /** Requests are told by visits and not by tokens: a token is renewed, and the students of a class share one. */
  #reset(status: "LOADING" | "LOGGED_OUT"): void {
    startVisit();
    const empty = Object.fromEntries(SESSION_FIELDS.map((field) => [field, undefined]));
    this.#write({ ...empty, status, loadAuthRequest: { isLoading: status === "LOADING" } });
  }

  #setInitializationStatus(status: AccountInitializationStatus): void {
    runInAction(() => (this.initializationStatus = status));
  }
}

/** Absent values leave what there is. */
function onlyGiven<Values extends object>(values: Values): Partial<Values> {
  return Object.fromEntries(
    Object.entries(values).filter(([, value]) => value !== undefined),
  ) as Partial<Values>;
}

function toLoadOptions(account: StoredAccount): LoadOptions {
  const { authToken, lastAccessedClassId, lastAccessedOrgId } = account;
  return {
    authToken,
    personId: account.authPersonId,
    classId: account.authClassId,
    role: account.currentRole,
    lastAccessedClassId,
    lastAccessedOrgId,
  };
}

/** Where the device can't keep the accounts, people can still work until the page closes. */
async function tryToStore(change: Promise<void>): Promise<void> {
  try {
    await change;
  } catch (error) {
    loggingService.error("The stored accounts could not be changed", { error });
  }
}

/** The only account goes altogether; among several it stays in the switcher as one that needs a new sign-in. */
async function forgetSignIn(ids: AccountIds, forceRemoveAccount: boolean): Promise<void> {
  if (!ids.authPersonId && !ids.authClassId) return;
  const accounts = await storedAccounts.getAccounts();
  const isStored = accounts.some(
    ({ authPersonId, authClassId }) => authPersonId === ids.authPersonId && authClassId === ids.authClassId,
  );
  if (isStored && (accounts.length === 1 || forceRemoveAccount)) await storedAccounts.removeAccount(ids);
  else await storedAccounts.removeAuthToken(ids);
}

export const accountStore = new AccountStore();

shareAccountWithTabs(() => ({
  authToken: accountStore.authToken,
  personId: accountStore.authUser?.person_id,
  classId: accountStore.authClass?.class_id,
  role: accountStore.authRole,
}));

identifyRequests(() => ({ authToken: accountStore.authToken, personId: accountStore.authUser?.person_id }));
