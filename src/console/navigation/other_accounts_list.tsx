import { useState } from "react";
import { getRoles } from "../../core/account/roles";
import type { AccountListEntry } from "../../core/account/use_accounts";
import { MenuDivider, MenuItem } from "../../design/core/menu_item";
import { ChipBadge } from "../../design/text/chip_badge";
import { useText } from "../../strings";
import { getAccountEntryKey, type OnSwitchAccount } from "./account_entries";
import { AccountProfileRow } from "./account_profile_row";
import { RoleButtons } from "./role_buttons";
import styles from "./user_menu_popover.module.css";

interface OtherAccountsListProps {
  otherAccounts: readonly AccountListEntry[];
  onSwitchAccount: OnSwitchAccount;
}

/** An account with several roles asks for one of them first. */
export function OtherAccountsList({ otherAccounts, onSwitchAccount }: OtherAccountsListProps) {
  const t = useText("accountSwitcher");
  /** The key of the account whose roles are on offer. */
  const [expanded, setExpanded] = useState<string>();
  return (
    <>
      <p className={styles.caption}>{t("accountSwitcher:otherAccounts")}</p>
      {otherAccounts.map((account, index) => {
        const key = getAccountEntryKey(account);
        const roles = getRoles(account.roles);
        const hasChoice = roles.length > 1;
        const isExpanded = hasChoice && key === expanded;
        return (
          <div key={key}>
            {index > 0 && <MenuDivider />}
            <MenuItem
              aria-expanded={hasChoice ? isExpanded : undefined}
              instrument={hasChoice ? !isExpanded && "expandRolePicker" : "switchAccount"}
              onClick={() => (hasChoice ? setExpanded(key) : onSwitchAccount(account, roles[0]))}
            >
              <AccountProfileRow profile={account} />
            </MenuItem>
            {isExpanded && (
              <div className={styles.roles}>
                <RoleButtons
                  roles={roles}
                  testId=":switch-account-btn"
                  instrument="switchAccount"
                  autoFocus
                  onChoose={(role) => onSwitchAccount(account, role)}
                />
              </div>
            )}
          </div>
        );
      })}
    </>
  );
}

/** Says that something waits in the other accounts. */
export function OtherAccountsBadgeLabel({ otherAccounts }: { otherAccounts: readonly AccountListEntry[] }) {
  const t = useText("accountSwitcher");
  const count = otherAccounts.reduce((sum, { notificationCount = 0 }) => sum + notificationCount, 0);
  return (
    <>
      <strong>{t("accountSwitcher:seeOtherAccounts")}</strong>
      <ChipBadge badgeContent={count} color="error" />
    </>
  );
}
