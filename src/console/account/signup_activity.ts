import { accountStore } from "../../core/account/account_store";
import { findUnsentWords, keepUnsentWords } from "../../core/storage/unsent_words";

/** An activity that somebody was shown before they had an account. */
interface SignupActivity {
  promptId: string;
  shareToken: string;
}

const PLACE = "signupActivity";

/** It waits for their first class, which they may make on another day. */
export function keepSignupActivity(activity: SignupActivity | undefined): void {
  const { personId } = accountStore;
  if (personId) keepUnsentWords(activity && JSON.stringify(activity), personId, PLACE);
}

export function findSignupActivity(): SignupActivity | undefined {
  const { personId } = accountStore;
  const kept = personId ? findUnsentWords(personId, PLACE) : undefined;
  return kept ? (JSON.parse(kept) as SignupActivity) : undefined;
}
