import { accountStore } from "../../core/account/account_store";
import { t } from "../../strings";
import { accountService } from "../account/account_service";

/**
 * The service no longer knows the session: the person signs in again and comes back here. Several requests often fail
 * together, which changes nothing for whoever is on their way already; late ones may speak for an account that has gone.
 */
export function endInvalidSession(authToken = accountStore.authToken): void {
  if (authToken !== accountStore.authToken) return;
  accountService.logOutAndTakeToLoginPageWithMessage(t("common:requireLoginErrorMessage"));
}
