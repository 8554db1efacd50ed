import { t } from "../../strings";
import { accountService } from "../account/account_service";

/**
 * The service no longer knows the session: the person signs in again and comes back here. Several requests often fail
 * together, which changes nothing for whoever is on their way already.
 */
export function endInvalidSession(): void {
  accountService.logOutAndTakeToLoginPageWithMessage(t("common:requireLoginErrorMessage"));
}
