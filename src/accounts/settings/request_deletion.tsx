/*
 * Requests the deletion of the account whose settings are open. The checks come in a fixed order:
 * someone who still belongs to a school is turned away first, then a confirmation is asked for,
 * and only then is the request sent. The settings close and the sign-in page follows only when
 * that request succeeds.
 */
import { leadToSignIn } from "../../console/account/sign_out";
import { accountStore } from "../../core/account/account_store";
import { orTell } from "../../console/alerts/or_tell";
import { DELETION_REQUESTED_REASON } from "../../console/start/logout_reasons";
import { post } from "../../core/api/request";
import { trackScreenEvent } from "../../core/tracking/analytics";
import { ask, tell } from "../../design/dialogs/ask";
import type { AccountSettingsController } from "./account_settings_controller";

/** The account ends by the link of a mail, so that nobody else at the device can do it. */
export async function requestDeletion(settings: AccountSettingsController): Promise<void> {
  const { email, org_teaches_orgs_ids } = settings.userInfo;
  // A single school is enough to refuse, while a missing or empty list lets the request go on.
  if (org_teaches_orgs_ids?.length) {
    void tell({
      message:
        "This account needs to be removed from a school dashboard before it can be deleted. Please contact your admin.",
    });
    return;
  }
  const isCertain = await ask({
    message: (
      <>
        Are you sure you want to permanently delete the account for <strong>{email}</strong>?
      </>
    ),
    ok: "Permanently delete my account",
    tone: "DANGER",
    isStacked: true,
  });
  if (!isCertain) return;
  // Tracked on the confirmation, so requests that fail afterwards are counted as well.
  trackScreenEvent("clickConfirmDeleteAccountModal", "accountSettings");
  const params = { currentRole: accountStore.currentRole };
  const isAsked = await settings.once(() => orTell(post("/api/person/request_delete_account", params)));
  if (!isAsked) return;
  settings.close();
  leadToSignIn(DELETION_REQUESTED_REASON, true);
}
