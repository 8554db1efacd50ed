import { observer } from "mobx-react-lite";
import { Suspense, type ComponentType } from "react";
import { accountStore } from "../../core/account/account_store";
import type { Role } from "../../core/records/account";
import { services } from "../services";
import { appConfig } from "../start/app_config";

declare module "../services" {
  interface Services {
    /** Fills the window; the sign-in subsystem draws it. */
    AccountRedirectScreen: ComponentType<{
      modalOpen: boolean;
      profilePhotoUrl?: string;
      displayName?: string;
      role?: Role;
      className?: string;
      classIconUrl?: string;
    }>;
  }
}

/** Covers the page while it becomes that of another role or account. */
export const AccountSwitchingModal = observer(function AccountSwitchingModal() {
  if (!appConfig.showAccountSwitchingModal) return null;
  const { authUser, authClass, authRole } = accountStore;
  return (
    <Suspense>
      <services.AccountRedirectScreen
        modalOpen
        profilePhotoUrl={authUser?.profile_photo_url}
        displayName={authUser?.display_name}
        role={authRole}
        className={authClass?.name}
        classIconUrl={authClass?.icon_url}
      />
    </Suspense>
  );
});
