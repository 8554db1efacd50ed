/*
 * Draws the button for the signed-in account and, once it is clicked, the popover with the
 * account's menu. The clicked element is kept as state: it anchors the popover, and null means
 * closed. The controller comes from the caller and is handed on to the popover.
 */
import { observer } from "mobx-react-lite";
import { useState } from "react";
import { accountStore } from "../../core/account/account_store";
import { useAccounts } from "../../core/account/use_accounts";
import { flagStore } from "../../core/flags/flag_store";
import { DownArrow } from "../../design/icons/down_arrow";
import { isCurrentAccount } from "./account_entries";
import type { MenuController } from "./menu_controller";
import { OtherAccountsBadgeLabel } from "./other_accounts_list";
import { UserMenuPopover } from "./user_menu_popover";
import { UserNavSummaryButton } from "./user_nav_summary_button";

/** The head of the side menu: who is signed in, with the menu of the account. */
export const LeftNavSummary = observer(function LeftNavSummary({ menu }: { menu: MenuController }) {
  const [opener, setOpener] = useState<HTMLElement | null>(null);
  const otherAccounts = useAccounts().accounts.filter((account) => !isCurrentAccount(account));
  // The flag decides here about the badge label alone; the popover gets the other accounts in
  // either case.
  const canSwitch = flagStore.isOn("enable-account-switching") && otherAccounts.length > 0;
  // This return has to stay below the hooks, because React needs them in the same order at each
  // render.
  if (!accountStore.currentRole) return null;
  return (
    <>
      <UserNavSummaryButton
        aria-expanded={opener !== null}
        testId=":left-nav-summary"
        eventName="clickedOpenSummarySettings"
        endIcon={<DownArrow data-testid=":openAccountDetails" />}
        onClick={({ currentTarget }) => setOpener(currentTarget)}
      >
        {canSwitch && <OtherAccountsBadgeLabel otherAccounts={otherAccounts} />}
      </UserNavSummaryButton>
      {opener && (
        <UserMenuPopover
          menu={menu}
          anchorEl={opener}
          otherAccounts={otherAccounts}
          onClose={() => setOpener(null)}
        />
      )}
    </>
  );
});
