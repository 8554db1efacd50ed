import { reaction } from "mobx";
import { accountStore } from "../../../core/account/account_store";

/** A child can be removed in the settings, which lie over the screen. Answers the function that stops listening. */
export function onChildrenChange(load: () => unknown): () => void {
  const ids = () => accountStore.getChildrenIds().join();
  return reaction(ids, () => {
    if (accountStore.isLoggedIn()) load();
  });
}
