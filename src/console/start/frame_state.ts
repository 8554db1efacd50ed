import { accountStore } from "../../core/account/account_store";
import { router } from "../router/console_router";
import { appConfig } from "./app_config";

/** Families have tabs in place of the title. */
export function showFamilyHeader(): boolean {
  return appConfig.showHeader && appConfig.showUserMenu && accountStore.authRole === "parent";
}

/** It is still on show while the first screen of somebody who has signed in is on its way. */
export function isOnLoginPage(): boolean {
  const { current, location } = router;
  return /^\/(login|switch_account)/.test(current?.pattern ?? location.path);
}

/** Takes people with a keyboard past the frame. */
export function skipNav(): void {
  const target = appConfig.skipNavLocator && document.querySelector<HTMLElement>(appConfig.skipNavLocator);
  if (!target) return;
  // Most of what one skips to takes no focus by itself.
  if (target.tabIndex < 0) target.tabIndex = -1;
  target.focus();
}
