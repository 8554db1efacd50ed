import { accountStore } from "../../core/account/account_store";
import type { AccountListEntry } from "../../core/account/use_accounts";
import type { Role } from "../../core/records/account";

export type OnSwitchAccount = (account: AccountListEntry, role?: Role) => void;

export function getAccountEntryKey({ personId = "", classId = "" }: AccountListEntry): string {
  return `${personId}::${classId}`;
}

/** The same person may have signed in alone and through a class. */
export function isCurrentAccount({ personId, classId }: AccountListEntry): boolean {
  const { authUser, authClass } = accountStore;
  return personId === authUser?.person_id && classId === authClass?.class_id;
}
