/*
 * Shows the account menu in a popover beside its anchor: the role switcher, then the settings
 * entries, then the other accounts if account switching is turned on. The actions come from the
 * MenuController, while the caller keeps the popover's open state and ends it through onClose.
 * Choices made here pass through closeAnd, which closes the popover before it acts.
 */
import { observer } from "mobx-react-lite";
import { useEffect } from "react";
import type { AccountListEntry } from "../../core/account/use_accounts";
import { flagStore } from "../../core/flags/flag_store";
import { withScreenTracking } from "../../core/tracking/tracking_context";
import { MenuDivider, MenuItem } from "../../design/core/menu_item";
import { Popover } from "../../design/core/popover";
import { useResize } from "../../design/gestures/use_resize";
import { Account } from "../../design/icons/account";
import { Add } from "../../design/icons/add";
import { IconByName } from "../../design/text/icon_by_name";
import { useText } from "../../strings";
import type { MenuController } from "./menu_controller";
import { OtherAccountsList } from "./other_accounts_list";
import { RoleSwitcher } from "./role_switcher";
import styles from "./user_menu_popover.module.css";

interface UserMenuPopoverProps {
  menu: MenuController;
  anchorEl: HTMLElement;
  otherAccounts: readonly AccountListEntry[];
  onClose: () => void;
}

/** What concerns the account itself: its roles and settings, signing out, and the other accounts of this device. */
export const UserMenuPopover = withScreenTracking("accountSwitcherDropdown")(
  observer(function UserMenuPopover({ menu, anchorEl, otherAccounts, onClose }: UserMenuPopoverProps) {
    const t = useText("accountSwitcher");
    const { width } = useResize(anchorEl);
    // A width of 0 means the anchor takes up no room, for instance because its surroundings were
    // hidden, and the popover would have nothing to stand beside.
    useEffect(() => {
      if (width === 0) onClose();
    }, [width, onClose]);

    // Turns an action into one that closes first and then passes its arguments on unchanged, so
    // switchRoles still receives the chosen role. The action is called as a bare function: the
    // methods of the menu handed in here must not depend on being called on their object.
    const closeAnd =
      <Arguments extends unknown[]>(action: (...args: Arguments) => void) =>
      (...args: Arguments) => {
        onClose();
        action(...args);
      };
    // An entry without onClick becomes a divider. Titles serve as keys, so two settings entries
    // with the same title would clash. With the flag on but no other accounts, the list and the
    // entry for managing them are left out, and adding an account remains below its divider.
    return (
      <Popover
        open
        anchorEl={anchorEl}
        onClose={onClose}
        testId=":user-menu"
        className={styles.menu}
        aria-label={t("navSummary:settings")}
      >
        <div className={styles.content}>
          <RoleSwitcher onSwitchRole={closeAnd(menu.switchRoles)} />
          {menu.settingsMenuItems.map(({ title, onClick, iconName, isDangerAction, instrument, testId }) =>
            onClick ? (
              <MenuItem
                key={title}
                color={isDangerAction ? "error" : undefined}
                instrument={instrument}
                testId={testId}
                onClick={closeAnd(onClick)}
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
                  onSwitchAccount={closeAnd(menu.switchAccount)}
                />
              )}
              <MenuDivider />
              {otherAccounts.length > 0 && (
                <MenuItem
                  testId=":manage-accounts"
                  instrument="manageAccounts"
                  onClick={closeAnd(menu.goToManageAccounts)}
                >
                  <Account size={20} />
                  {t("accountSwitcher:manageAccounts")}
                </MenuItem>
              )}
              <MenuItem testId=":add-account" instrument="addAccount" onClick={closeAnd(menu.goToAddAccount)}>
                <Add size={20} />
                {t("accountSwitcher:addAccount")}
              </MenuItem>
            </>
          )}
        </div>
      </Popover>
    );
  }),
);
