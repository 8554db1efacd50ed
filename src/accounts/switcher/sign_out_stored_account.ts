import type { AccountListEntry } from "../../core/account/use_accounts";
import { postAsUser } from "../../core/api/request_as_user";

/** Ends the session of an account that another one has followed here: in its own name. */
export async function signOutStoredAccount({
  authToken,
  personId,
  classId,
}: AccountListEntry): Promise<void> {
  const params = { user_id: personId, class_id: classId, reason: "account menu logout" };
  const options = { headers: { authorization: `Bearer ${authToken}` }, outlivesAccount: true };
  // The device forgets the account whatever becomes of the request.
  await postAsUser("/api/auth/logout", params, options).catch(() => {});
}
