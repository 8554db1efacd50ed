import { accountStore } from "../../core/account/account_store";
import { clearWithUser } from "../../core/store/user_data";
import { t } from "../../strings";
import { services } from "../services";

let isEnding = false;
clearWithUser({
  clearUserData: () => {
    isEnding = false;
  },
});

/**
 * The service no longer knows the session: the person signs in again and comes back here. Several requests often fail
 * together, and late ones speak for an account that has gone; only the first of the current account counts.
 */
export function endInvalidSession(authToken = accountStore.authToken): void {
  if (isEnding || authToken !== accountStore.authToken) return;
  isEnding = true;
  services.accountService.logOutAndTakeToLoginPageWithMessage(t("common:requireLoginErrorMessage"));
}
