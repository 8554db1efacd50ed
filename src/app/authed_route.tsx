import { observer } from "mobx-react-lite";
import { useMemo, type ReactNode } from "react";
import { accountStore } from "../core/account/account_store";
import { useAccounts } from "../core/account/use_accounts";
import { flagStore } from "../core/flags/flag_store";
import type { RoleName } from "../core/records/account";
import { Redirect } from "../core/routing/router";
import { getReturnRefQuery } from "../core/routing/routing_utils";
import { useText } from "../strings";

interface Props {
  requireLoggedIn?: boolean;
  /** By the service's names, of which one suffices. */
  requiredRoles?: RoleName[];
  children: ReactNode;
}

/** Shows a screen to whom it is for; others may sign in, or choose another of their accounts, and come back. */
export const AuthedRoute = observer(function AuthedRoute({
  requireLoggedIn,
  requiredRoles,
  children,
}: Props) {
  const t = useText("accountSwitcher");
  const { accounts, isLoading } = useAccounts({ fetchUpdatedProfile: false });
  const { status, authUser } = accountStore;
  const canSwitch = flagStore.isOn("enable-account-switching") && accounts.length > 1;

  let hash: string | undefined;
  if (requireLoggedIn && status === "LOGGED_OUT") {
    hash = `#/${canSwitch ? "switch_account" : "login"}/${getReturnRefQuery()}`;
  } else if (requiredRoles && !authUser?.roles?.some((role) => requiredRoles.includes(role))) {
    const reason = `&force_login=signin&logout_reason=${t("accountSwitcher:accessDeniedWarning")}`;
    hash = canSwitch ? `#/switch_account/${getReturnRefQuery()}${reason}` : "#/";
  }

  const destination = useMemo(() => ({ pathname: "/", hash }), [hash]);
  // A screen that is there stays while the list of accounts is read again.
  if (status === "LOADING" || (isLoading && !accounts.length)) return null;
  return hash ? <Redirect to={destination} /> : children;
});
