import { appConfig, updateAppConfig } from "../start/app_config";

export function toggleMenu(): void {
  updateAppConfig({ shadowPageContent: !appConfig.shadowPageContent });
}

export function closeMenu(): void {
  updateAppConfig({ shadowPageContent: false });
}
