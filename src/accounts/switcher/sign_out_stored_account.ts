import { post, type ApiResult } from "../../core/api/rest_client";
import type { AccountListEntry } from "../../core/account/use_accounts";

/** Ends the session of an account that another one has followed here: in its own name. */
export function signOutStoredAccount({
  authToken,
  personId,
  classId,
}: AccountListEntry): Promise<ApiResult<unknown>> {
  return post("/api/auth/logout", {
    params: { user_id: personId, class_id: classId, reason: "account menu logout" },
    customHeaders: { authorization: `Bearer ${authToken}` },
  });
}
