import { observer } from "mobx-react-lite";
import { useState } from "react";
import { accountStore } from "../../core/account/account_store";
import { useAccounts } from "../../core/account/use_accounts";
import { flagStore } from "../../core/flags/flag_store";
import type { Role } from "../../core/records/account";
import { DownArrow } from "../../design/icons/down_arrow";
import type { MoreOptionsMenuAction } from "../../design/inputs/more_options_menu";
import { isCurrentAccount, type OnSwitchAccount } from "./account_entries";
import { OtherAccountsBadgeLabel } from "./other_accounts_list";
import { UserMenuPopover } from "./user_menu_popover";
import { UserNavSummaryButton } from "./user_nav_summary_button";

interface LeftNavSummaryProps {
  settingsMenuItems: readonly MoreOptionsMenuAction[];
  switchRoles: (role: Role) => void;
  switchAccount: OnSwitchAccount;
  addAccount: () => void;
  manageAccounts: () => void;
}

/** The head of the side menu: who is signed in, with the menu of the account. */
export const LeftNavSummary = observer(function LeftNavSummary({
  settingsMenuItems,
  switchRoles,
  switchAccount,
  addAccount,
  manageAccounts,
}: LeftNavSummaryProps) {
  const [button, setButton] = useState<HTMLButtonElement | null>(null);
  const [isOpen, setIsOpen] = useState(false);
  const otherAccounts = useAccounts().accounts.filter((account) => !isCurrentAccount(account));
  const canSwitch = flagStore.isOn("enable-account-switching") && otherAccounts.length > 0;
  if (!accountStore.currentRole) return null;

  const close = () => setIsOpen(false);
  const closeAnd =
    <Arguments extends unknown[]>(action: (...args: Arguments) => void) =>
    (...args: Arguments) => {
      close();
      action(...args);
    };
  return (
    <>
      <UserNavSummaryButton
        ref={setButton}
        aria-expanded={isOpen}
        testId=":left-nav-summary"
        eventName="clickedOpenSummarySettings"
        endIcon={<DownArrow data-testid=":openAccountDetails" />}
        onClick={() => setIsOpen(true)}
      >
        {canSwitch && <OtherAccountsBadgeLabel otherAccounts={otherAccounts} />}
      </UserNavSummaryButton>
      <UserMenuPopover
        open={isOpen}
        anchorEl={button}
        onClose={close}
        actions={settingsMenuItems}
        otherAccounts={otherAccounts}
        onSwitchRole={closeAnd(switchRoles)}
        onSwitchAccount={closeAnd(switchAccount)}
        onAddAccount={closeAnd(addAccount)}
        onManageAccounts={closeAnd(manageAccounts)}
      />
    </>
  );
});
