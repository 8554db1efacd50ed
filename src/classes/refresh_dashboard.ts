import { accountService } from "../console/account/account_service";

/** After a change of the account's classes: menus and homes follow. True once they do; a failure has been told. */
export function refreshDashboard(): Promise<boolean> {
  return new Promise((resolve) => {
    accountService.refreshDashboardInfo(
      () => resolve(true),
      () => resolve(false),
    );
  });
}
