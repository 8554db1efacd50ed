/*
 * Lists the accounts stored on the device, to switch to one, remove one or add another. Switching,
 * adding and signing out the current account are left to the callbacks of the caller; only the
 * removal of another account is carried out here. The manager keeps the key of the row that shows
 * its roles, so one row at a time is open. A row with a single role switches at a click, while one
 * with several opens first and switches with the chosen role.
 */
import { observer } from "mobx-react-lite";
import { useState } from "react";
import { askToSignOut } from "../../console/account/own_work";
import {
  getAccountEntryKey,
  isCurrentAccount,
  type OnSwitchAccount,
} from "../../console/navigation/account_entries";
import { AccountProfileRow } from "../../console/navigation/account_profile_row";
import { RoleButtons } from "../../console/navigation/role_buttons";
import { getRoles } from "../../core/account/roles";
import { removeAccount } from "../../core/account/stored_accounts";
import { useAccounts, type AccountListEntry } from "../../core/account/use_accounts";
import { useEventTracking, withScreenTracking } from "../../core/tracking/tracking_context";
import { List, ListItem } from "../../design/core/list";
import { Add } from "../../design/icons/add";
import { MoreOptionsMenu } from "../../design/inputs/more_options_menu";
import { useText } from "../../strings";
import styles from "./account_switcher_manager.module.css";
import { signOutStoredAccount } from "./sign_out_stored_account";

interface AccountSwitcherManagerProps {
  onSwitchAccount: OnSwitchAccount;
  onAddAccount: () => void;
  /**
   * Takes the place of `removeAccount` for the account in use: its removal is the caller's task.
   */
  logoutCurrentAccount: () => void;
}

/** The accounts of this device: to go on with one of them, or to remove it. */
export const AccountSwitcherManager = withScreenTracking("accountSwitcherManager")(
  function AccountSwitcherManager({
    onSwitchAccount,
    onAddAccount,
    logoutCurrentAccount,
  }: AccountSwitcherManagerProps) {
    const t = useText("accountSwitcher");
    const { accounts } = useAccounts();
    // Key of the row that shows its roles, undefined at first. Opening another row replaces it and
    // so closes the former; a click on the open row sets the same key again and leaves it open.
    const [expanded, setExpanded] = useState<string>();

    // A refusal of the question changes nothing. After it there are three ways: the current
    // account is handed to `logoutCurrentAccount` and not removed here, an expired one is just
    // removed, and any other has its session ended as well.
    const remove = async (account: AccountListEntry) => {
      if (!(await askToSignOut(account))) return;
      if (isCurrentAccount(account)) {
        logoutCurrentAccount();
        return;
      }
      // Not awaited: the request goes on in the background and swallows its own failure, so a
      // server that can't be reached doesn't keep the account on the device.
      if (!account.expired) signOutStoredAccount(account);
      // At once, also without a connection: somebody else may take the device.
      await removeAccount({ authPersonId: account.personId, authClassId: account.classId });
    };
    return (
      <section className={styles.manager}>
        <h1 className={styles.title}>{t("accountSwitcher:manageAccounts")}</h1>
        <List className={styles.list}>
          {accounts.map((account) => {
            // Serves twice, as React's key in the list and for the comparison with `expanded`.
            const key = getAccountEntryKey(account);
            return (
              <Account
                key={key}
                account={account}
                isExpanded={key === expanded}
                onExpand={() => setExpanded(key)}
                onSwitch={onSwitchAccount}
                onRemove={() => void remove(account)}
              />
            );
          })}
          <ListItem
            className={styles.add}
            testId=":add-account"
            instrument="addAccount"
            onClick={onAddAccount}
          >
            <Add />
            {t("accountSwitcher:addAccount")}
          </ListItem>
        </List>
      </section>
    );
  },
);

interface AccountProps {
  account: AccountListEntry;
  /**
   * Has an effect only with several roles; with fewer there is nothing to open.
   */
  isExpanded: boolean;
  onExpand: () => void;
  onSwitch: OnSwitchAccount;
  onRemove: () => void;
}

/** With several roles it asks for one of them first. */
const Account = observer(function Account({
  account,
  isExpanded,
  onExpand,
  onSwitch,
  onRemove,
}: AccountProps) {
  const t = useText("accountSwitcher");
  const { trackEvent } = useEventTracking();
  const { expired } = account;
  const roles = getRoles(account.roles);
  // With one role or none the click switches at once and passes `roles[0]`, which is undefined for
  // an empty list. From two roles on, the click opens the picker, and the switch waits for
  // `onChoose`.
  const hasChoice = roles.length > 1;
  const isCurrent = isCurrentAccount(account);
  // Names the switch for tracking, so it sits where the switch happens: on the row if a click
  // there is enough, otherwise on the role buttons. The row then reports `expandRolePicker`, and
  // `false` once it is open, since a further click opens nothing.
  const instrument = isCurrent ? "switchToCurrentAccount" : "switchAccount";
  return (
    <>
      <ListItem
        selected={isCurrent}
        aria-expanded={hasChoice ? isExpanded : undefined}
        instrument={hasChoice ? !isExpanded && "expandRolePicker" : instrument}
        onClick={hasChoice ? onExpand : () => onSwitch(account, roles[0])}
        secondaryAction={
          <MoreOptionsMenu
            iconName="MoreVert"
            ariaLabel={`${t("moreOptionsMenu:moreOptions")}: ${account.displayName || account.className}`}
            actions={[
              {
                title: t(`accountSwitcher:${expired ? "removeAccount" : "signOutAndRemoveAccount"}`),
                iconName: "ClearRounded",
                isDangerAction: true,
                onClick: () => {
                  // Tracked before `remove` asks its question, so the event counts the wish to
                  // remove, also when the person then says no.
                  trackEvent("removeAccount", { expired, currentAccount: isCurrent });
                  onRemove();
                },
              },
            ]}
          />
        }
      >
        <AccountProfileRow profile={account} />
      </ListItem>
      {isExpanded && hasChoice && (
        <li className={styles.roles}>
          <RoleButtons
            roles={roles}
            testId=":role-button"
            instrument={instrument}
            autoFocus
            onChoose={(role) => onSwitch(account, role)}
          />
        </li>
      )}
    </>
  );
});
