import { callbacksService } from "../callbacks/callbacks_service";
import { isMobileWebviewApp } from "../environment/environment";
import type { AccountIds, StoredAccount } from "../records/account";
import { NamespacedStorage } from "../storage/namespaced_storage";
import { asyncLock } from "../store/async_lock";
import { tabStorage } from "../store/tab_storage";
import { isLtiSession } from "./lti_launch";

export const EVENTS = {
  /** Comes with the person's and the class's id, in every tab. */
  ACCOUNTS_CHANGED: "accountStorage.accountsChanged",
} as const;

const LTI_ACCOUNT_TYPE = "ltiCanvas";

const FIELDS = [
  "accountType",
  "authClassId",
  "authPersonId",
  "authToken",
  "classIconUrl",
  "className",
  "currentRole",
  "displayName",
  "email",
  "lastAccessedClassId",
  "lastAccessedOrgId",
  "lastActive",
  "profilePhotoUrl",
  "roles",
] as const satisfies (keyof StoredAccount)[];

/** Null removes a field; an empty one leaves it as it is. */
type StoredAccountChanges = AccountIds & {
  [Field in Exclude<keyof StoredAccount, keyof AccountIds>]?: StoredAccount[Field] | null;
};

/** Each field lies under a key of its own, "person.1-class.1:displayName", and the list of accounts under "accounts". */
const deviceStorage = new NamespacedStorage("accountSwitcherV3", true, !isMobileWebviewApp());

/** Accounts of a launch end with the tab: whoever uses the device next finds none of them. */
const launchStorage = {
  key: (name: string) => `${LTI_ACCOUNT_TYPE}-${name}`,
  async getItem(name: string): Promise<unknown> {
    return JSON.parse(tabStorage.get(this.key(name)) ?? "null");
  },
  async setItem(name: string, value: unknown): Promise<void> {
    tabStorage.set(this.key(name), JSON.stringify(value));
  },
  async removeItem(name: string): Promise<void> {
    tabStorage.remove(this.key(name));
  },
};

const storage = {
  getItem: (name: string) => place().getItem(name),
  setItem: (name: string, value: unknown) => place().setItem(name, value),
  removeItem: (name: string) => place().removeItem(name),
};
const place = () => (isLtiSession() ? launchStorage : deviceStorage);
const LIST_KEY = "accounts";
const EARLIER_KEY = "earlier";
type LaunchSession = [personId: string | null, token: string | null];
const fieldKey = (accountKey: string, field: string) => `${accountKey}:${field}`;

/** Which of the accounts this tab uses. */
const ACTIVE_ACCOUNT_KEY = "accountSwitcher:activeAccount";

export function getAccountKey({ authPersonId, authClassId }: AccountIds): string {
  const ids = [authPersonId, authClassId].filter(Boolean).join("-");
  if (!ids) throw new Error("Must provide authPersonId or authClassId");
  return isLtiSession() ? `${LTI_ACCOUNT_TYPE}:${ids}` : ids;
}

export async function getAccount(ids: AccountIds): Promise<StoredAccount | null> {
  return readAccount(getAccountKey(ids));
}

async function readAccount(key: string): Promise<StoredAccount | null> {
  const values = await Promise.all(FIELDS.map((field) => storage.getItem(fieldKey(key, field))));
  const stored = FIELDS.map((field, index) => [field, values[index]]).filter(([, value]) => value);
  const account = { accountType: "", roles: [], ...Object.fromEntries(stored) } as StoredAccount;
  return account.authPersonId || account.authClassId ? account : null;
}

async function readAccountKeys(): Promise<string[]> {
  return ((await storage.getItem(LIST_KEY)) as string[] | null | undefined) ?? [];
}

/** Those of sessions inside a learning platform there, the others everywhere else. */
export async function getAccounts(): Promise<StoredAccount[]> {
  const isListed = (account: StoredAccount) => (account.accountType === LTI_ACCOUNT_TYPE) === isLtiSession();
  return (await getAccountsOfAllSessions()).filter(isListed);
}

export async function getAccountsOfAllSessions(): Promise<StoredAccount[]> {
  const accounts = await Promise.all((await readAccountKeys()).map(readAccount));
  return accounts.filter((account) => account !== null);
}

export async function getMostRecentAccount(): Promise<StoredAccount | null> {
  return findMostRecent(await getAccounts());
}

function findMostRecent(accounts: StoredAccount[]): StoredAccount | null {
  return accounts.reduce<StoredAccount | null>(
    (latest, account) => ((account.lastActive ?? 0) > (latest?.lastActive ?? 0) ? account : latest),
    null,
  );
}

/** Without a most recent account, a new tab starts signed out. */
export async function clearMostRecentAccount(): Promise<void> {
  const keys = await readAccountKeys();
  await Promise.all(keys.map((key) => storage.removeItem(fieldKey(key, "lastActive"))));
}

/** A new tab goes on with the account used last. After a sign-out it's none, until somebody signs in again. */
export async function noteUse(ids: AccountIds): Promise<void> {
  const lastActive = fieldKey(getAccountKey(ids), "lastActive");
  if (await storage.getItem(lastActive)) await storage.setItem(lastActive, await laterThanAll(Date.now()));
}

/** Where a device's clock was ahead and has been put right, the account used last is the latest all the same. */
async function laterThanAll(time: number): Promise<number> {
  const accounts = await getAccountsOfAllSessions();
  return Math.max(time, ...accounts.map(({ lastActive = 0 }) => lastActive + 1));
}

export async function getActiveAccount(): Promise<StoredAccount | null> {
  const key = tabStorage.get(ACTIVE_ACCOUNT_KEY);
  const active = key && (await readAccount(key));
  if (active) return active;
  const latest = await getMostRecentAccount();
  if (latest) setActiveAccount(latest);
  return latest;
}

export function isActiveAccount(ids: AccountIds): boolean {
  return tabStorage.get(ACTIVE_ACCOUNT_KEY) === getAccountKey(ids);
}

export function setActiveAccount(ids: AccountIds | null): void {
  if (ids) tabStorage.set(ACTIVE_ACCOUNT_KEY, getAccountKey(ids));
  else tabStorage.remove(ACTIVE_ACCOUNT_KEY);
}

/** Adds the account, or changes the given fields of it. */
export async function updateAccount(changes: StoredAccountChanges): Promise<void> {
  const key = getAccountKey(changes);
  const fields = {
    ...changes,
    ...(isLtiSession() && { accountType: LTI_ACCOUNT_TYPE }),
    ...(changes.lastActive && { lastActive: await laterThanAll(changes.lastActive) }),
  };
  await Promise.all([
    changeList((keys) => (keys.includes(key) ? keys : [...keys, key])),
    ...FIELDS.map((field) => {
      const value = fields[field];
      if (value === null) return storage.removeItem(fieldKey(key, field));
      return value ? storage.setItem(fieldKey(key, field), value) : undefined;
    }),
  ]);
  notifyChange(changes);
}

export async function removeAccount(ids: AccountIds): Promise<void> {
  const removed = getAccountKey(ids);
  await Promise.all([
    changeList((keys) => keys.filter((key) => key !== removed)),
    ...FIELDS.map((field) => storage.removeItem(fieldKey(removed, field))),
  ]);
  notifyChange(ids);
}

/** The account stays in the switcher as one that needs a new sign-in. */
export async function removeAuthToken(ids: AccountIds): Promise<void> {
  await storage.removeItem(fieldKey(getAccountKey(ids), "authToken"));
  notifyChange(ids);
}

/** One change at a time, so that none starts from a list that another is about to replace. */
const changeList = asyncLock(async (change: (keys: string[]) => string[]) => {
  await storage.setItem(LIST_KEY, change(await readAccountKeys()));
});

/**
 * Another launch begins in this tab: nobody of the last one stays. Answers the tokens that are to end. Whoever comes again may be
 * at work in another tab: their earlier ones end with the next person's launch.
 */
export async function forgetLaunchAccounts(personId?: string): Promise<string[]> {
  const keys = ((await launchStorage.getItem(LIST_KEY)) ?? []) as string[];
  const read = (key: string, field: string) => launchStorage.getItem(fieldKey(key, field));
  const earlier = ((await launchStorage.getItem(EARLIER_KEY)) ?? []) as LaunchSession[];
  const last = keys.map((key) => Promise.all([read(key, "authPersonId"), read(key, "authToken")]));
  const sessions = [...earlier, ...((await Promise.all(last)) as LaunchSession[])];
  const names = keys.flatMap((key) => FIELDS.map((field) => fieldKey(key, field)));
  await Promise.all([LIST_KEY, ...names].map((name) => launchStorage.removeItem(name)));
  const isOwn = ([person]: LaunchSession) => person === personId;
  await launchStorage.setItem(EARLIER_KEY, sessions.filter(isOwn));
  return sessions.flatMap((session) => (isOwn(session) ? [] : (session[1] ?? [])));
}

function notifyChange({ authPersonId, authClassId }: AccountIds): void {
  callbacksService.notify(EVENTS.ACCOUNTS_CHANGED, authPersonId, authClassId);
  callbacksService.notifyOnBroadcastChannel(EVENTS.ACCOUNTS_CHANGED, authPersonId, authClassId);
}
