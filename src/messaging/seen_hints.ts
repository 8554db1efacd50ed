import { accountStore } from "../core/account/account_store";
import { postAsUser } from "../core/api/request_as_user";

/** Somebody has read one of the hints that their account shows but once. At worst it comes again another day. */
export async function noteSeenHint(
  hint: string,
  address = "/api/person/add_seen_feature_nux",
): Promise<void> {
  const { authUser } = accountStore;
  const seen = authUser?.seen_feature_nux ?? [];
  if (!authUser || seen.includes(hint)) return;
  accountStore.authUser = { ...authUser, seen_feature_nux: [...seen, hint] };
  await postAsUser(address, { seen_feature: hint }, { onlyNow: true }).catch(() => {});
}
