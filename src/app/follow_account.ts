import { autorun, reaction } from "mobx";
import { accountStore } from "../core/account/account_store";
import { giveUpLoading } from "../core/account/open_account";
import type { RequestState } from "../core/store/request_state";
import { tellApiError } from "../design/dialogs/tell_api_error";
import { setUseDeviceLanguage, setUserLanguage } from "../strings";

export function followUserLanguage() {
  return autorun(() => {
    const { authUser } = accountStore;
    if (authUser) setUserLanguage(authUser.language);
    else setUseDeviceLanguage();
  });
}

/** Until the account is there, or somebody gives it up, the page can only wait. */
export function tellFailedAccount() {
  let told = new AbortController();
  const tell = async ({ error, retry }: RequestState) => {
    // Another question may have brought it, and the page beneath has loaded.
    told.abort();
    told = new AbortController();
    const help = { isPageLoad: true, retry, signal: told.signal };
    const action = error && (await tellApiError(error, help));
    if (action && action !== "retry") await giveUpLoading();
  };
  return reaction(() => accountStore.loadAuthRequest, tell, { fireImmediately: true });
}
