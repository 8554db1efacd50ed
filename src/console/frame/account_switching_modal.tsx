/*
 * Draws nothing until a switch of account is under way, then a modal screen with the photo, name,
 * role and class that the account store holds.
 */
import { observer } from "mobx-react-lite";
import { Suspense } from "react";
import { accountStore } from "../../core/account/account_store";
import { features } from "../features";
import { isSwitchingAccount } from "../account/switch_account";

/** Covers the page while it becomes that of another role or account. */
export const AccountSwitchingModal = observer(function AccountSwitchingModal() {
  // Leaving before the store is read means that changes there don't redraw an idle modal.
  if (!isSwitchingAccount()) return null;
  const { authUser, authClass, currentRole } = accountStore;
  return (
    <Suspense>
      <features.AccountRedirectScreen
        modalOpen
        profilePhotoUrl={authUser?.profile_photo_url}
        displayName={authUser?.display_name}
        role={currentRole}
        className={authClass?.name}
        classIconUrl={authClass?.icon_url}
      />
    </Suspense>
  );
});
