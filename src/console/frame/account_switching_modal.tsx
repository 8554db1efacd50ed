import { observer } from "mobx-react-lite";
import { Suspense } from "react";
import { accountStore } from "../../core/account/account_store";
import { features } from "../features";
import { appConfig } from "../start/app_config";

/** Covers the page while it becomes that of another role or account. */
export const AccountSwitchingModal = observer(function AccountSwitchingModal() {
  if (!appConfig.showAccountSwitchingModal) return null;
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
