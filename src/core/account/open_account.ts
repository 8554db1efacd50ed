import { runInAction } from "mobx";
import type { ApiError } from "../api/api_error";
import { startVisit } from "../api/exchange";
import { getAsUser } from "../api/request_as_user";
import { callbacksService } from "../callbacks/callbacks_service";
import { loggingService } from "../logging/logging_service";
import {
  SINGLE_USE_SESSION,
  type AccountIds,
  type Role,
  type StoredAccount,
  type UserOrClassInfo,
} from "../records/account";
import * as cookies from "../storage/cookies";
import { asyncLock } from "../store/async_lock";
import { checkRequestState } from "../store/store_error";
import { EVENTS } from "../store/user_data";
import { MAX_ACCOUNT_SWITCHER_ACCOUNTS } from "../utils/constants";
import { LatestOnly } from "../utils/latest_only";
import { accountStore } from "./account_store";
import { isLtiSession } from "./lti_launch";
import { accountOfOpener, shareAccountWithTabs } from "./opener_account";
import { getRoles } from "./roles";
import * as storedAccounts from "./stored_accounts";

// How an account comes into this tab and leaves it. Each tab has an account of its own; the stored accounts are those of
// all tabs.

/** With this message an account switch fails when the account needs a new sign-in. */
export const SIGN_IN_REQUIRED_ERROR_MSG = "Sign in required";

export interface AccountToOpen {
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
  "currentRole",
  "isSingleUseSession",
  "lastAccessedClassId",
  "lastAccessedOrgId",
  "loadAuthRequest",
] as const;
type Session = Pick<typeof accountStore, (typeof SESSION_FIELDS)[number]>;

/** Whoever comes last is let in. */
const comings = new LatestOnly();
/** All loads are numbered as they begin: the last one, and that of the newest reply. */
let begun = 0;
let newest = 0;
/** The device has taken the current account in. Where it can't, people still work until the page closes. */
let isKept = false;
/** Of the account that was loaded last, when the service refused it in a way that no retry changes. */
let refusedToken: string | null = null;
/** Sign-ins and sign-outs change the stored accounts one after another. */
const inOrder = asyncLock((change: () => Promise<unknown>) => change());

let start: Promise<void> | undefined;

/** Goes on with the account that this tab, or the last one, used. Once in a page's life. */
export function openStoredAccount(): Promise<void> {
  start ??= openFirst();
  return start;
}

async function openFirst(): Promise<void> {
  await loadFromStorage();
  accountStore.isInitialized = true;
}

/** Somebody doesn't want to try again. Without its last account the page would wait for the new one for ever. */
export async function giveUpLoading(): Promise<void> {
  const { status, loadAuthRequest } = accountStore;
  if (status === "LOADING" && !loadAuthRequest.isLoading) await loadFromStorage();
}

/** That of the page which has opened this one, or what this tab, or the last one, used. */
export async function findAccount(): Promise<AccountToOpen | undefined> {
  const shared = accountOfOpener();
  if (shared) return shared;
  const account = await storedAccounts.getActiveAccount();
  return account ? fromStorage(account) : undefined;
}

/** An account that was refused lets others sign in. */
async function loadFromStorage(): Promise<void> {
  try {
    const account = await findAccount();
    if (account?.authToken && account.authToken !== refusedToken) await load(account);
    else reset("LOGGED_OUT");
  } catch (error) {
    loggingService.error("The stored account could not be read", { error });
    if (!accountStore.authToken) reset("LOGGED_OUT");
  }
}

/**
 * Loads the records of the current account again. Quietly, a failure only rejects: the page goes on with what it knows, and
 * tells nobody.
 */
export async function reloadAccount({ isQuiet = false } = {}): Promise<void> {
  const { authToken, authUser, authClass } = accountStore;
  if (!authToken || !(authUser || authClass)) return;
  await load({ authToken, personId: authUser?.person_id, classId: authClass?.class_id }, isQuiet);
}

export async function openAccount(account: AccountToOpen): Promise<void> {
  if (!account.personId && !account.classId) throw new Error("Must provide personId or classId");
  await load(account);
}

/** Switches this tab to another stored account; the current one stays when that fails without a sign-out. */
export async function openOtherAccount({
  personId,
  classId,
  role,
}: Pick<AccountToOpen, "personId" | "classId" | "role">): Promise<void> {
  const current = currentIds();
  if (personId === current.authPersonId && classId === current.authClassId) return changeAccount({ role });
  const account = await storedAccounts.getAccount({ authPersonId: personId, authClassId: classId });
  if (!account) throw new Error("Account not found");
  const options = fromStorage(account);
  await load({ ...options, role: role ?? options.role }, true);
  if (accountStore.status === "LOGGED_OUT") throw new Error(SIGN_IN_REQUIRED_ERROR_MSG);
}

/** Changes what is given; null clears. A class without one of its students has nothing to change. */
export async function changeAccount(
  changes: Pick<AccountToOpen, "authToken" | "lastAccessedClassId" | "lastAccessedOrgId" | "role">,
): Promise<void> {
  if (!accountStore.authUser) return;
  const { role, ...fields } = changes;
  const currentRole = getRoles(accountStore.authUser.roles ?? []).find((allowed) => allowed === role);
  const hasNewRole = currentRole !== undefined && currentRole !== accountStore.currentRole;
  write(onlyGiven({ ...fields, currentRole }));
  if (fields.authToken) copyAuthTokenToCookie();
  const ids = currentIds();
  await inOrder(() => tryToStore(storedAccounts.updateAccount({ ...ids, ...fields, currentRole })));
  if (hasNewRole) callbacksService.notify(EVENTS.CLEAR_ROLE_DATA);
}

/** The next visit begins there. */
export function rememberClass(lastAccessedClassId?: string | null): void {
  if (lastAccessedClassId) void changeAccount({ lastAccessedClassId });
}

export function rememberSchool(lastAccessedOrgId?: string | null): void {
  if (lastAccessedOrgId) void changeAccount({ lastAccessedOrgId });
}

export async function closeAccount({ forceRemoveAccount = false } = {}): Promise<void> {
  if (accountStore.status === "LOGGED_OUT") return;
  const ids = currentIds();
  comings.cancel();
  reset("LOGGED_OUT");
  await inOrder(async () => {
    // One step that fails must not leave the others undone.
    const steps: (() => unknown)[] = [
      storedAccounts.clearMostRecentAccount,
      () => storedAccounts.setActiveAccount(null),
      cookies.clearAuthCookies,
      () => forgetSignIn(ids, forceRemoveAccount),
      dropExpired,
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
export async function noteUse(): Promise<void> {
  copyAuthTokenToCookie();
  await inOrder(async () => {
    if (accountStore.authToken) await tryToStore(storedAccounts.noteUse(currentIds()));
  });
}

/**
 * Whether the device no longer knows the sign-in of this page as that of its tab: they have signed out in another tab, or
 * somebody else has come in this one before the browser brought the page back as it was.
 */
export async function hasLostSignIn(): Promise<boolean> {
  let isLost = false;
  await inOrder(async () => {
    const { authToken } = accountStore;
    // The accounts of a launch are this tab's alone.
    if (!authToken || !isKept || isLtiSession()) return;
    const ids = currentIds();
    const [accounts, own] = await Promise.all([storedAccounts.getAccounts(), storedAccounts.getAccount(ids)]);
    if (accountStore.authToken !== authToken) return;
    // All students of a class share its token.
    const isKnown = accounts.some((account) => account.authToken === authToken);
    // They have signed in anew elsewhere.
    if (!isKnown && own?.authToken) write({ authToken: own.authToken });
    isLost = !storedAccounts.isActiveAccount(ids) || !(isKnown || own?.authToken);
  });
  return isLost;
}

/** Downloads and printable pages, which the browser itself opens, belong to the tab used last. */
function copyAuthTokenToCookie(): void {
  if (!accountStore.authToken) return;
  const attributes = isLtiSession() ? cookies.LTI_COOKIE_OPTIONS : { secure: location.protocol === "https:" };
  cookies.set(cookies.COOKIES.AUTH_TOKEN, accountStore.authToken, attributes);
}

export const accountQuestion = ({ personId, classId }: AccountToOpen) =>
  ["/api/auth/auth_or_class_user_info", { user_id: personId, class_id: classId }] as const;

const currentIds = (): AccountIds => ({
  authPersonId: accountStore.authUser?.person_id,
  authClassId: accountStore.authClass?.class_id,
});

function isCurrent({ authToken, personId, classId }: AccountToOpen): boolean {
  const { authPersonId, authClassId } = currentIds();
  return authToken === accountStore.authToken && personId === authPersonId && classId === authClassId;
}

/** A failure is kept with a retry, unless the last account comes back. */
async function load(account: AccountToOpen, returnsToLast = false): Promise<void> {
  const { authToken, personId, classId, role, replaceClass, ...lastAccessed } = account;
  if (!authToken) {
    await closeAccount();
    return;
  }
  checkRequestState("account", "loadUserOrClass", "loadAuthRequest", accountStore.loadAuthRequest);
  const number = ++begun;
  // A link and the menu may ask about the current account at once, and each acts on what it hears: a reply is dropped only once
  // a later one has come, or somebody else.
  const isWanted = isCurrent(account) ? () => number > newest && isCurrent(account) : comings.start();
  // A sign-out that is still clearing up would take the new account with it.
  await inOrder(async () => {});
  if (!isWanted()) return;
  const last = Object.fromEntries(SESSION_FIELDS.map((field) => [field, accountStore[field]])) as Session;
  // All students of a class share its token.
  const isOtherPerson = accountStore.authUser !== undefined && accountStore.authUser.person_id !== personId;
  const isOther = authToken !== accountStore.authToken || isOtherPerson;
  if (isOther) {
    reset("LOADING");
    callbacksService.notify(EVENTS.CLEAR_USER_DATA);
  }

  let info: UserOrClassInfo = {};
  let error: ApiError | undefined;
  try {
    const headers = { authorization: `Bearer ${authToken}` };
    info = await getAsUser(...accountQuestion(account), { headers, outlivesAccount: true });
  } catch (failure) {
    error = failure as ApiError;
  }
  if (!isWanted()) return;
  refusedToken = error?.suggestedAction === "cancel" ? authToken : null;
  if (error?.suggestedAction === "logout" || (info.is_lti_session && !isLtiSession())) {
    // A session that has ended while the browser was closed: the account needs a new sign-in from now on.
    const ids = { authPersonId: personId, authClassId: classId };
    void inOrder(() => tryToStore(storedAccounts.removeAuthToken(ids)));
    await closeAccount();
    return;
  }
  if (error && returnsToLast) {
    if (isOther) write(last);
    throw error;
  }
  if (error) {
    const retry = () => load(account);
    write({ loadAuthRequest: { isLoading: false, error, retry } });
    return;
  }
  newest = number;

  const authUser = info.auth_user ?? undefined;
  const authClass = info.auth_class ?? undefined;
  if (!authUser && !authClass) {
    reset("LOGGED_OUT");
    return;
  }
  // Whoever goes on may have changed roles while the reply was on its way.
  const wantedRole = role ?? accountStore.currentRole;
  // Somebody without any class yet, for example, is what they signed in as.
  const roles = getRoles(authUser?.roles?.length ? authUser.roles : [wantedRole ?? "student"]);
  const currentRole = roles.find((allowed) => allowed === wantedRole) ?? roles[0];
  const isSingleUseSession = authUser?.current_session_type === SINGLE_USE_SESSION;
  isKept = false;
  write({
    ...onlyGiven({ currentRole, ...lastAccessed }),
    authToken,
    authUser,
    authClass,
    isSingleUseSession,
    status: !authClass ? "AUTHED_USER" : authUser ? "AUTHED_CLASS_USER" : "AUTHED_CLASS",
    loadAuthRequest: { isLoading: false },
  });
  const ids = currentIds();
  await inOrder(async () => {
    if (accountStore.status === "LOGGED_OUT") return;
    const stored = {
      ...ids,
      authToken,
      classIconUrl: authClass?.icon_url,
      className: authClass?.name,
      currentRole,
      displayName: authUser?.display_name,
      email: authUser?.email,
      lastActive: Date.now(),
      profilePhotoUrl: authUser?.profile_photo_url,
      roles,
    };
    isKept = await tryToStore(storedAccounts.updateAccount(stored));
    if (replaceClass && classId) await tryToStore(storedAccounts.removeAccount({ authClassId: classId }));
    storedAccounts.setActiveAccount(ids);
    copyAuthTokenToCookie();
  });
}

function write(session: Partial<Session>): void {
  runInAction(() => Object.assign(accountStore, session));
}

/** Requests are told by visits and not by tokens: a token is renewed, and the students of a class share one. */
function reset(status: "LOADING" | "LOGGED_OUT"): void {
  startVisit();
  const empty = Object.fromEntries(SESSION_FIELDS.map((field) => [field, undefined]));
  write({ ...empty, status, loadAuthRequest: { isLoading: status === "LOADING" } });
}

/** Absent values leave what there is. */
function onlyGiven<Values extends object>(values: Values): Partial<Values> {
  return Object.fromEntries(
    Object.entries(values).filter(([, value]) => value !== undefined),
  ) as Partial<Values>;
}

function fromStorage(account: StoredAccount): AccountToOpen {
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

async function tryToStore(change: Promise<void>): Promise<boolean> {
  try {
    await change;
    return true;
  } catch (error) {
    loggingService.error("The stored accounts could not be changed", { error });
    return false;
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

/** Whether the device can keep another account. Those that need a new sign-in anyway make way for it. */
export async function makeRoom(): Promise<boolean> {
  let hasRoom = false;
  await inOrder(async () => {
    hasRoom = await dropExpired();
  });
  return hasRoom;
}

/** On a computer that many people use, they would fill the list, and the next one couldn't sign in. The oldest go first. */
async function dropExpired(): Promise<boolean> {
  const accounts = await storedAccounts.getAccounts();
  const surplus = Math.max(0, accounts.length - MAX_ACCOUNT_SWITCHER_ACCOUNTS + 1);
  const dropped = accounts.filter(({ authToken }) => !authToken).slice(0, surplus);
  for (const account of dropped) await storedAccounts.removeAccount(account);
  return dropped.length === surplus;
}

shareAccountWithTabs(() => ({
  authToken: accountStore.authToken,
  personId: accountStore.authUser?.person_id,
  classId: accountStore.authClass?.class_id,
  role: accountStore.currentRole,
}));
