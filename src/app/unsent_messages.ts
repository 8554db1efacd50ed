import { reaction } from "mobx";
import { accountStore } from "../core/account/account_store";
import { clearUnsentWords } from "../core/storage/unsent_words";

/**
 * What people were about to write stays on the device for them alone. While an account loads, nobody knows yet who
 * comes: after a reload, or when an account switch fails, it is the same person.
 */
export function watchUnsentMessages(): () => void {
  let last: string | undefined;
  return reaction(
    () => ({ isKnown: accountStore.status !== "LOADING", personId: accountStore.authUser?.person_id }),
    ({ isKnown, personId }) => {
      if (!isKnown) return;
      if (!personId || (last && last !== personId)) clearUnsentWords();
      last = personId;
    },
    { fireImmediately: true },
  );
}
