import { tellError } from "../../console/alerts/or_tell";
import type { ApiError } from "../../core/api/api_error";
import type { Role } from "../../core/records/account";
import type { SignedInPerson } from "../../core/records/sign_in";
import { withSpinner } from "../../design/dialogs/ask";
import { signIn } from "../requests/sign_in";

/** What all forms tell the screen that embeds them. */
export interface EmbeddedLoginProps {
  /** The person is signed in. */
  onLogin: (result: { isNewAccount: boolean }) => void;
  onAnalyticsEvent?: (event: string) => void;
}

export function finishLogin(
  reply: SignedInPerson,
  role: Role,
  { onLogin }: EmbeddedLoginProps,
  isNewAccount = reply.is_new_account,
): Promise<void> {
  return signIn(reply, role, () => onLogin({ isNewAccount }));
}

/** Covers the screen while the service works, and tells its refusals. Answers the refusal, if there was one. */
export async function attempt(run: () => Promise<unknown>): Promise<ApiError | undefined> {
  try {
    await withSpinner(null, run());
    return undefined;
  } catch (error) {
    void tellError(error);
    return error as ApiError;
  }
}
