/*
 * Takes over one sign-in from the cookies, or from the phone app's secure storage. It is read
 * first, then compared with the stored accounts: a token they already hold is just cleared away.
 * If there are no accounts, the service is asked whose token it is and the answer is stored; if
 * there are others, the old sign-in is logged and dropped. `startStores` awaits all this before it
 * opens the stored account, so an account taken over here can be found.
 */
import {
  getAccounts,
  getAccountsOfAllSessions,
  getMostRecentAccount,
  updateAccount,
} from "../core/account/stored_accounts";
import type { ApiError } from "../core/api/api_error";
import { getAsUser } from "../core/api/request_as_user";
import { isMobileWebviewApp } from "../core/environment/environment";
import { NativeBridge, NativeNamespace } from "../core/host/native_bridge";
import { loggingService } from "../core/logging/logging_service";
import type { Role, UserOrClassInfo } from "../core/records/account";
import { INVALID_SESSION_CODES } from "../core/records/errors";
import * as cookies from "../core/storage/cookies";
import { NamespacedStorage } from "../core/storage/namespaced_storage";

const LOG_PREFIX = "Cookie to local storage migration: ";

/** Where earlier versions of the account switcher kept their accounts. */
const OLD_STORAGES = ["accountSwitcher", "accountSwitcherV2"].flatMap((namespace) => [
  new NamespacedStorage(namespace, true, true),
  new NamespacedStorage(namespace, true, false),
]);

interface LegacySignIn {
  token?: string;
  role?: Role;
  studentId?: string;
  lastClassId?: string;
  lastOrgId?: string;
}

/** Moves a sign-in that an older version kept in cookies, or in the phone app, to the stored accounts. */
export async function migrateCookiesToLocalStorage(): Promise<void> {
  const legacy = await readLegacySignIn();
  await Promise.all(OLD_STORAGES.map((storage) => storage.clear()));
  if (!legacy.token) return;

  // Our own cookie looks the same: it holds the token of the tab that was used last.
  const known = await getAccountsOfAllSessions();
  // Accounts of all sessions count here: the token may belong to another tab, and would otherwise
  // be logged as a mismatch or taken over again.
  if (known.some(({ authToken }) => authToken === legacy.token)) return clearLegacyAuth();
  const accounts = await getAccounts();
  if (!accounts.length) return takeOver(legacy, legacy.token);

  const latest = await getMostRecentAccount();
  // Accounts that are already stored win. The log carries roles and ids of both sides, but neither
  // token.
  loggingService.error(`${LOG_PREFIX}auth tokens do not match`, {
    localStorageRole: latest?.currentRole,
    localStorageUserId: latest?.authPersonId,
    cookieRole: legacy.role,
    cookieUserId: legacy.studentId,
    numAccountsInLocalStorage: accounts.length,
  });
  await clearLegacyAuth();
}

async function readLegacySignIn(): Promise<LegacySignIn> {
  if (isMobileWebviewApp()) {
    const keys = ["authToken", "currentRole", "currentStudentId"];
    // `Promise.all` keeps the order of `keys`, so the names on the left must follow it.
    // `lastClassId` and `lastOrgId` stay undefined on this path.
    const [token, role, studentId] = await Promise.all(keys.map((key) => askHost("getItem", key)));
    return { token, role: role as Role | undefined, studentId };
  }
  const { AUTH_TOKEN, CURRENT_ROLE, CURRENT_STUDENT_ID, LAST_ACCESSED_CLASS_ID, LAST_ACCESSED_ORG_ID } =
    cookies.COOKIES;
  const read = (name: string) => cookies.get(name) as string | undefined;
  return {
    token: read(AUTH_TOKEN),
    role: read(CURRENT_ROLE) as Role | undefined,
    studentId: read(CURRENT_STUDENT_ID),
    lastClassId: read(LAST_ACCESSED_CLASS_ID),
    lastOrgId: read(LAST_ACCESSED_ORG_ID),
  };
}

async function takeOver(legacy: LegacySignIn, token: string): Promise<void> {
  let info: UserOrClassInfo;
  try {
    // No stored account holds this token yet, so the header has to carry it.
    const options = { headers: { authorization: `Bearer ${token}` }, outlivesAccount: true };
    info = await getAsUser("/api/auth/auth_or_class_user_info", {}, options);
  } catch (error) {
    loggingService.error(`${LOG_PREFIX}error getting classOrUserInfo`, { error });
    // Only the codes of an invalid session delete the old sign-in. After another failure, such as
    // a lost connection, it stays and the next start tries again.
    if (INVALID_SESSION_CODES.includes((error as ApiError).code)) await clearLegacyAuth();
    return;
  }
  const { auth_user: person, auth_class: schoolClass, is_lti_session: isLtiSession } = info;
  if (!person && !schoolClass) return;
  if (isLtiSession) {
    loggingService.info(`${LOG_PREFIX}LTI session, do not migrate`, {});
    return;
  }
  // Without a person in the reply the old student id steps in: a reply with only a class, and
  // `studentId` "s1", is stored as person "s1" with the roles ["student"].
  const personId = person?.person_id ?? legacy.studentId;
  const classId = schoolClass?.class_id;
  await updateAccount({
    authClassId: classId,
    authPersonId: personId,
    authToken: token,
    classIconUrl: schoolClass?.icon_url,
    className: schoolClass?.name,
    currentRole: legacy.role,
    displayName: person?.display_name,
    lastAccessedClassId: legacy.lastClassId,
    lastAccessedOrgId: legacy.lastOrgId,
    lastActive: Date.now(),
    profilePhotoUrl: person?.profile_photo_url,
    roles: (person?.roles ?? ["student"]) as Role[],
  });
  loggingService.info(`${LOG_PREFIX}migration complete`, { personId, classId, role: legacy.role });
  // Must follow `updateAccount`: if storing fails, the old sign-in is still there for another try.
  await clearLegacyAuth();
}

async function clearLegacyAuth(): Promise<void> {
  if (!isMobileWebviewApp()) return cookies.clearAuthCookies();
  const keys = ["authToken", "currentRole", "currentStudentId", "personId"];
  await Promise.all(keys.map((key) => askHost("removeItem", key)));
}

/** Never fails: a host that can't read its secure storage has nothing there for us. */
async function askHost(action: "getItem" | "removeItem", key: string): Promise<string | undefined> {
  const message = { namespace: NativeNamespace.LocalStorage, action, parameters: { key, secure: true } };
  try {
    if (!NativeBridge.canSendMessage(message)) return undefined;
    // `null` becomes undefined too, so a missing key, an absent host and a failed call look alike,
    // and without a token the migration ends early.
    return (await NativeBridge.sendMessage<string | null | undefined>(message)) ?? undefined;
  } catch (error) {
    console.error(`The phone app could not ${action} \`${key}\`:`, error);
    return undefined;
  }
}
