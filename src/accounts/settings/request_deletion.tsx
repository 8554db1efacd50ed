import { runInAction } from "mobx";
import { accountService } from "../../console/account/account_service";
import { alertService } from "../../console/alerts/alert_service";
import { orTell } from "../../console/alerts/or_tell";
import { DELETION_REQUESTED_REASON } from "../../console/start/logout_reasons";
import { post } from "../../core/api/request";
import { trackAngularEvent } from "../../core/tracking/analytics";
import type { AccountSettingsController } from "./account_settings_controller";

/** The account ends by the link of a mail, so that nobody else at the device can do it. */
export function requestDeletion(settings: AccountSettingsController): void {
  const { email, org_teaches_orgs_ids } = settings.userInfo;
  if (org_teaches_orgs_ids?.length) {
    alertService.openAlertModal(
      null,
      "This account needs to be removed from a school dashboard before it can be deleted. Please contact your admin.",
    );
    return;
  }
  alertService.openColorMessageModal(
    null,
    <>
      Are you sure you want to permanently delete the account for <strong>{email}</strong>?
    </>,
    "Permanently delete my account",
    "DANGER",
    () => void sendRequest(settings),
    null,
    true,
  );
}

async function sendRequest(settings: AccountSettingsController): Promise<void> {
  trackAngularEvent("clickConfirmDeleteAccountModal", "accountSettings");
  runInAction(() => (settings.isBusy = true));
  const params = { currentRole: accountService.currentRole };
  if (await orTell(post("/api/person/request_delete_account", params))) {
    settings.close();
    accountService.logOutAndTakeToLoginPageWithMessage(DELETION_REQUESTED_REASON, true);
  } else {
    runInAction(() => (settings.isBusy = false));
  }
}
