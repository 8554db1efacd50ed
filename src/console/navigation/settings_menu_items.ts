/*
 * Builds the list of entries for the account menu from the account, the flags and the surroundings
 * as they are at the moment of the call. The entries carry their own click handlers, which open a
 * dialog, change the path or ask about signing out. Those made with leaveMenuFor also close the
 * side menu through the state it shares.
 */
import { createElement } from "react";
import { accountStore } from "../../core/account/account_store";
import { buildSettings } from "../../core/build_settings";
import { isMobileWebviewApp, isTestEnvironment } from "../../core/environment/environment";
import { flagStore } from "../../core/flags/flag_store";
import { NativeBridge, NativeNamespace } from "../../core/host/native_bridge";
import type { MoreOptionsMenuAction } from "../../design/inputs/more_options_menu";
import { openLayer } from "../../design/dialogs/open_dialog";
import { t } from "../../strings";
import { askToSignOut } from "../account/own_work";
import { CONTRACTOR_ADMIN_PATHS } from "../constants/routes";
import { features } from "../features";
import { router } from "../router/console_router";
import { navService } from "./nav_service";
import { PseudoLocalizationOptionsDialog } from "./pseudo_localization_options_dialog";
import { closeMenu } from "./side_menu_state";

/** What the menu of the account offers below the name. */
export function getSettingsMenuItems(): MoreOptionsMenuAction[] {
  const items: MoreOptionsMenuAction[] = [];
  if (canDebug()) {
    items.push({
      title: t("accountSettingsMenu:debug"),
      isDangerAction: true,
      iconName: "BugReport",
      onClick: leaveMenuFor(() => features.openDebugSettingsModal()),
    });
  }
  if (accountStore.currentUser) {
    items.push({
      title: t("accountSettingsMenu:account"),
      instrument: "account_settings",
      iconName: "Settings",
      onClick: leaveMenuFor(() => features.openAccountSettingsModal()),
    });
  }
  items.push(
    {
      title: t("accountSettingsMenu:device"),
      iconName: "PermDeviceInformation",
      onClick: leaveMenuFor(() => features.openDevicePrintoutModal()),
    },
    {
      title: t("accountSettingsMenu:signOutItem"),
      testId: ":sign-out-btn",
      isDangerAction: true,
      instrument: "logout",
      iconName: "ExitToApp",
      onClick: signOutIfSure,
    },
  );
  if (isTestEnvironment(window.location.host)) {
    items.push({
      title: t("accountSettingsMenu:pseudoLocalization"),
      iconName: "Language",
      // This handler leaves the side menu's state alone, unlike those wrapped in leaveMenuFor.
      onClick: () =>
        void openLayer((close) => createElement(PseudoLocalizationOptionsDialog, { onClose: () => close() })),
    });
  }
  // The entry without onClick is no button: UserMenuPopover draws a divider for it and uses its
  // title merely as the React key, which is why "staff" isn't translated.
  if (accountStore.isAdmin() && !isMobileWebviewApp()) {
    items.push(
      { title: "staff" },
      pageItem(t("accountSettingsMenu:adminDashboard"), "Dashboard", "/admin/dashboard/stats2"),
      pageItem(t("accountSettingsMenu:createSchool"), "AddRounded", "/admin/create_org"),
      pageItem(t("accountSettingsMenu:createDistrict"), "AddRounded", "/admin/create_district"),
    );
  }
  // Independent of the block above, so somebody with the flag who is no admin gets this entry
  // without the divider before it.
  if (flagStore.isOn("view-support-dashboard")) {
    items.push(pageItem(t("accountSettingsMenu:supportDashboard"), "Dashboard", CONTRACTOR_ADMIN_PATHS.home));
  }
  return items;
}

/**
 * Wraps an action for later use: nothing happens until the returned function is called. The menu
 * closes first, so it is already told to go when the action opens its dialog or changes the path.
 */
export function leaveMenuFor(action: () => unknown): () => void {
  return () => {
    closeMenu();
    action();
  };
}

function pageItem(title: string, iconName: "Dashboard" | "AddRounded", path: string): MoreOptionsMenuAction {
  return { title, iconName, onClick: () => router.location.setPath(path) };
}

/** For Kivora's own people, in builds of the phone app that can be pointed at other servers. */
function canDebug(): boolean {
  const email = accountStore.getEmail() ?? "";
  const isStaff = buildSettings.staffEmailDomains
    .split(" ")
    .some((domain) => domain && email.endsWith(`@${domain}`));
  // The bridge is asked only for staff, and one supported action out of the three is enough.
  return (
    isStaff &&
    ["setApiHost", "viewLogs", "viewFeatureFlags"].some((action) =>
      NativeBridge.canSendMessage({ namespace: NativeNamespace.Debug, action }),
    )
  );
}

/**
 * Person and class are read before the question, so it concerns whoever was signed in when the
 * entry was pressed.
 */
async function signOutIfSure(): Promise<void> {
  const { personId, authClass } = accountStore;
  const isSure = await askToSignOut(
    { personId, classId: authClass?.class_id },
    {
      message: t("accountSettingsMenu:confirmPrompt"),
      ok: t("accountSettingsMenu:signOutButton"),
      tone: "DANGER",
      testId: ":confirm-sign-out",
    },
  );
  // The side menu closes only after a yes; a no leaves it as it was. The trailing call is needed
  // because leaveMenuFor merely returns a function.
  if (isSure) leaveMenuFor(() => navService.goToPath("/logout"))();
}
