import { observer } from "mobx-react-lite";
import { useEffect, useState } from "react";
import { accountStore } from "../../core/account/account_store";
import type { AccountListEntry } from "../../core/account/use_accounts";
import { flagStore } from "../../core/flags/flag_store";
import type { Role } from "../../core/records/account";
import { withScreenTracking } from "../../core/tracking/tracking_context";
import { MenuDivider, MenuItem } from "../../design/core/menu_item";
import { Popover } from "../../design/core/popover";
import { useResize } from "../../design/gestures/use_resize";
import { Account } from "../../design/icons/account";
import { Add } from "../../design/icons/add";
import type { MoreOptionsMenuAction } from "../../design/inputs/more_options_menu";
import { IconByName } from "../../design/text/icon_by_name";
import { useText } from "../../strings";
import type { OnSwitchAccount } from "./account_entries";
import { OtherAccountsList } from "./other_accounts_list";
import { RoleSwitcher } from "./role_switcher";
import styles from "./user_menu_popover.module.css";

interface UserMenuPopoverProps {
  open: boolean;
  anchorEl: HTMLElement | null;
  actions: readonly MoreOptionsMenuAction[];
  otherAccounts: readonly AccountListEntry[];
  onClose: () => void;
  onSwitchRole: (role: Role) => void;
  onSwitchAccount: OnSwitchAccount;
  onAddAccount: () => void;
  onManageAccounts: () => void;
}

/** What concerns the account itself: its roles and settings, signing out, and the other accounts of this device. */
export const UserMenuPopover = withScreenTracking("accountSwitcherDropdown")(
  observer(function UserMenuPopover({ open, ...props }: UserMenuPopoverProps) {
    const isSignedIn = accountStore.authUser ?? accountStore.authClass;
    return open && isSignedIn && props.anchorEl ? <OpenMenu {...props} /> : null;
  }),
);

const OpenMenu = observer(function OpenMenu({
  anchorEl,
  actions,
  otherAccounts,
  onClose,
  onSwitchRole,
  onSwitchAccount,
  onAddAccount,
  onManageAccounts,
}: Omit<UserMenuPopoverProps, "open">) {
  const t = useText("accountSwitcher");
  const [expandedProfile, setExpandedProfile] = useState<string>();
  const { width } = useResize(anchorEl);
  useEffect(() => {
    if (width === 0) onClose();
  }, [width, onClose]);

  const { authUser, authClass, currentRole = "student" } = accountStore;
  return (
    <Popover
      open
      anchorEl={anchorEl}
      onClose={onClose}
      testId=":user-menu"
      className={styles.menu}
      aria-label={t("navSummary:settings")}
    >
      <div className={styles.content} style={{ width }}>
        <RoleSwitcher
          currentUser={authUser}
          currentClass={authClass}
          currentRole={currentRole}
          onSwitchRole={onSwitchRole}
        />
        {actions.map(({ title, onClick, iconName, isDangerAction, instrument, testId }) =>
          onClick ? (
            <MenuItem
              key={title}
              color={isDangerAction ? "error" : undefined}
              instrument={instrument}
              testId={testId}
              onClick={() => {
                onClose();
                onClick();
              }}
            >
              {iconName && <IconByName name={iconName} size={20} />}
              {title}
            </MenuItem>
          ) : (
            <MenuDivider key={title} />
          ),
        )}
        {flagStore.isOn("enable-account-switching") && (
          <>
            {otherAccounts.length > 0 && (
              <OtherAccountsList
                otherAccounts={otherAccounts}
                expandedProfile={expandedProfile}
                setExpandedProfile={setExpandedProfile}
                onSwitchAccount={onSwitchAccount}
              />
            )}
            <MenuDivider />
            {otherAccounts.length > 0 && (
              <MenuItem testId=":manage-accounts" instrument="manageAccounts" onClick={onManageAccounts}>
                <Account size={20} />
                {t("accountSwitcher:manageAccounts")}
              </MenuItem>
            )}
            <MenuItem testId=":add-account" instrument="addAccount" onClick={onAddAccount}>
              <Add size={20} />
              {t("accountSwitcher:addAccount")}
            </MenuItem>
          </>
        )}
      </div>
    </Popover>
  );
});
