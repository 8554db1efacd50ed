import type { AccountListEntry } from "../../core/account/use_accounts";
import { postAsUser } from "../../core/api/request_as_user";

/** Ends the session of an account that another one has followed here: in its own name, and however long that takes. */
export function signOutStoredAccount({ authToken, personId, classId }: AccountListEntry): void {
  const params = { user_id: personId, class_id: classId, reason: "account menu logout" };
  const options = {
    headers: { authorization: `Bearer ${authToken}` },
    outlivesAccount: true,
    keepalive: true,
  };
  postAsUser("/api/auth/logout", params, options).catch(() => {});
}
