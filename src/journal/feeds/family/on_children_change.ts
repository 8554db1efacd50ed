import { reaction } from "mobx";
import { accountService } from "../../../console/account/account_service";

/** A child can be removed in the settings, which lie over the screen. Answers the function that stops listening. */
export function onChildrenChange(load: () => unknown): () => void {
  const ids = () => accountService.getChildrenIds().join();
  return reaction(ids, () => {
    if (accountService.isLoggedIn()) load();
  });
}
