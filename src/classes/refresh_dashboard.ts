/** After a change of the account's classes: menus and homes follow. True once they do; a failure has been told. */
export async function refreshDashboard(): Promise<boolean> {
  return (await refreshDashboardInfo()) === "loaded";
}
import { refreshDashboardInfo } from "../console/account/dashboard";
