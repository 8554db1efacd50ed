import { accountService } from "../console/account/account_service";

/** After a change of the account's classes: menus and homes follow. True once they do; a failure has been told. */
export async function refreshDashboard(): Promise<boolean> {
  return (await accountService.refreshDashboardInfo()) === "loaded";
}
