import { accountStore } from "../../core/account/account_store";

/** An activity that somebody was shown before they had an account. */
interface SignupActivity {
  promptId: string;
  shareToken: string;
}

const keyOf = (personId: string) => `signupActivity:${personId}`;

/** It waits for their first class, which they may make on another day. */
export function keepSignupActivity(activity: SignupActivity | undefined): void {
  const { personId } = accountStore;
  if (!personId) return;
  try {
    if (activity) localStorage.setItem(keyOf(personId), JSON.stringify(activity));
    else localStorage.removeItem(keyOf(personId));
  } catch {
    // The device is full. It can still be found in the library.
  }
}

export function findSignupActivity(): SignupActivity | undefined {
  const { personId } = accountStore;
  const kept = personId && localStorage.getItem(keyOf(personId));
  return kept ? (JSON.parse(kept) as SignupActivity) : undefined;
}
