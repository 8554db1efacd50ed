import { accountStore } from "../../core/account/account_store";
import { services } from "../services";
import { appConfig } from "./app_config";

/** Families have tabs in place of the title. */
export function showFamilyHeader(): boolean {
  return appConfig.showHeader && appConfig.showUserMenu && accountStore.authRole === "parent";
}

export function isOnLoginPage(): boolean {
  return /^\/(login|switch_account)/.test(services.router.location.path);
}

/** Takes people with a keyboard past the frame. */
export function skipNav(): void {
  const target = appConfig.skipNavLocator && document.querySelector<HTMLElement>(appConfig.skipNavLocator);
  if (!target) return;
  // Most of what one skips to takes no focus by itself.
  if (target.tabIndex < 0) target.tabIndex = -1;
  target.focus();
}
