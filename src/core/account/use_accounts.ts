/*
 * Feeds the account switcher in two steps: the stored accounts are shown at once, then replaced by
 * entries refreshed from the service. The hook runs the generator when it mounts and again
 * whenever accounts change, and lets only the latest run write to its state. A failed profile
 * request affects its own entry alone, while a failure to read the storage ends the whole run.
 */
import { useEffect, useState } from "react";
import type { ApiError } from "../api/api_error";
import { getAsUser } from "../api/request_as_user";
import { callbacksService } from "../callbacks/callbacks_service";
import { loggingService } from "../logging/logging_service";
import type { AccountProfile, RoleName, StoredAccount } from "../records/account";
import { INVALID_SESSION_CODES } from "../records/errors";
import { LatestOnly } from "../utils/latest_only";
import { EVENTS, getAccounts } from "./stored_accounts";

/** An account as the account switcher shows it. */
export interface AccountListEntry {
  authToken?: string;
  classIconUrl?: string;
  classId?: string;
  className?: string;
  displayName?: string;
  email?: string;
  personId?: string;
  profilePhotoUrl?: string;
  roles: RoleName[];
  /** It needs a new sign-in. */
  expired: boolean;
  /** Only known once the service has answered. */
  notificationCount?: number;
}

/** The accounts of this device, at first as they are stored and then, if asked, as the service knows them. */
export function useAccounts({ fetchUpdatedProfile = true } = {}): {
  accounts: AccountListEntry[];
  isLoading: boolean;
} {
  const [list, setList] = useState({ accounts: [] as AccountListEntry[], isLoading: true });
  useEffect(() => {
    const loads = new LatestOnly();
    const load = async () => {
      const isLatest = loads.start();
      // The former entries stay in view during a reload, so the list doesn't flash empty at each
      // change.
      setList(({ accounts }) => ({ accounts, isLoading: true }));
      try {
        for await (const state of loadAccountList(fetchUpdatedProfile)) {
          // A newer load or an unmount has overtaken this one; its late profiles would overwrite
          // newer entries. Returning also ends the generator.
          if (!isLatest()) return;
          setList(state);
        }
      } catch (error) {
        loggingService.error("The stored accounts could not be read", { error });
        // Without this, the list would stay in its loading state for good.
        if (isLatest()) setList(({ accounts }) => ({ accounts, isLoading: false }));
      }
    };
    // Registered before the first load, so that a change during that load starts another.
    const unregister = callbacksService.register(EVENTS.ACCOUNTS_CHANGED, load);
    void load();
    return () => {
      loads.cancel();
      unregister();
    };
  }, [fetchUpdatedProfile]);
  return list;
}

/**
 * Yields once without profiles and twice with them. The second state waits for the slowest
 * request, and takes the place of the first as a whole, sorted anew since names may have changed.
 */
export async function* loadAccountList(fetchUpdatedProfile: boolean) {
  const stored = await getAccounts();
  yield { accounts: sortByName(stored.map(toEntry)), isLoading: fetchUpdatedProfile };
  if (!fetchUpdatedProfile) return;
  yield { accounts: sortByName(await Promise.all(stored.map(fetchEntry))), isLoading: false };
}

function toEntry({ authClassId, authPersonId, ...account }: StoredAccount): AccountListEntry {
  const { authToken, classIconUrl, className, displayName, email, profilePhotoUrl, roles } = account;
  return {
    authToken,
    classIconUrl,
    classId: authClassId,
    className,
    displayName,
    email,
    personId: authPersonId,
    profilePhotoUrl,
    roles,
    expired: !authToken,
  };
}

async function fetchEntry(account: StoredAccount): Promise<AccountListEntry> {
  const entry = toEntry(account);
  // Without a token there is nothing to ask with, so the stored details are all it shows.
  if (entry.expired) return entry;
  try {
    // Each request carries the token of its own account, as the list covers others than the one in
    // use.
    const headers = { authorization: `Bearer ${account.authToken}` };
    const params = { user_id: account.authPersonId };
    const options = { headers, outlivesAccount: true };
    const profile = await getAsUser<AccountProfile>("/api/person/profile", params, options);
    // The email, ids and token stay as stored. The other details come from the profile even where
    // it lacks them, so a missing name clears the stored one.
    return {
      ...entry,
      classIconUrl: profile.class_icon_url,
      className: profile.class_name,
      displayName: profile.display_name,
      notificationCount: profile.notification_count,
      profilePhotoUrl: profile.profile_photo_url,
      roles: profile.roles ?? [],
    };
  } catch (error) {
    // Only the codes of an invalid session mark the account as expired. After any other failure,
    // such as a lost connection with code -1, it keeps its stored details and stays usable.
    return { ...entry, expired: INVALID_SESSION_CODES.includes((error as ApiError).code) };
  }
}

/** As plain text; accounts without a name come last. */
function sortByName(accounts: AccountListEntry[]): AccountListEntry[] {
  // Compares by character code, so "Zoe" comes before "adam".
  const compare = (first = "", second = "") => (first < second ? -1 : first > second ? 1 : 0);
  // The first difference is 1 - 0 = 1 when only the first account lacks a name, which moves it
  // back; at 0 the names decide.
  return accounts.toSorted(
    (first, second) =>
      Number(!first.displayName) - Number(!second.displayName) ||
      compare(first.displayName, second.displayName),
  );
}
