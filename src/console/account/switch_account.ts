import { observable } from "mobx";
import { accountStore } from "../../core/account/account_store";
import { changeAccount, openOtherAccount, SIGN_IN_REQUIRED_ERROR_MSG } from "../../core/account/open_account";
import type { AccountListEntry } from "../../core/account/use_accounts";
import { ClientNetworkError } from "../../core/api/api_error";
import { loggingService } from "../../core/logging/logging_service";
import type { Role } from "../../core/records/account";
import { tell } from "../../design/dialogs/ask";
import { t } from "../../strings";
import { router } from "../router/console_router";
import {
  endAccountSwitch,
  finishAccountSwitchAfterNavigation,
  startAccountSwitch,
} from "./account_switch_mark";
import { refreshDashboardInfo } from "./dashboard";

const isSwitching = observable.box(false);

/** The page is covered while it becomes that of another role or account. */
export const isSwitchingAccount = (): boolean => isSwitching.get();
const coverPage = (isCovered: boolean): void => isSwitching.set(isCovered);

const CONSOLE_ROLES: readonly string[] = ["parent", "teacher", "student", "org_admin"] satisfies Role[];

/** A district administrator works as a school administrator; Kivora's staff keep the role they have. */
export async function setCurrentRole(name: string): Promise<void> {
  // Kivora's staff see their pages in the role that they are in.
  if (name === "admin") return;
  const role = name === "district_admin" ? "org_admin" : name;
  if (CONSOLE_ROLES.includes(role)) await changeAccount({ role: role as Role });
  else loggingService.error("Error invalid role setting in accountService.setCurrentRole", { role });
}

/** `onDone` runs when the role's dashboard is there. Without it the person stays what they were. */
export async function switchRoles(role: string, onDone?: () => void): Promise<void> {
  if (!CONSOLE_ROLES.includes(role)) {
    loggingService.error("Error invalid role in accountService.switchRoles", { role });
    onDone?.();
    return;
  }
  const { currentRole: lastRole } = accountStore;
  coverPage(true);
  try {
    await setCurrentRole(role);
    const outcome = await refreshDashboardInfo();
    if (outcome === "loaded") onDone?.();
    // The screen on show still belongs to the last role.
    if (outcome === "failed" && lastRole) await setCurrentRole(lastRole);
  } finally {
    coverPage(false);
  }
}

interface SwitchOptions {
  onDone?: () => void;
  /** Where an account goes on that has expired, and signs in again first. */
  continuePath?: string;
  /** The same, for an address in another part of the page. */
  returnReference?: string;
}

export async function switchAccount(
  { personId, classId, email, expired }: AccountListEntry,
  role: Role | undefined,
  { onDone, continuePath, returnReference }: SwitchOptions = {},
): Promise<void> {
  const { location } = router;
  const goToSignIn = (search = {}) => {
    const page = role === "student" ? "/student/login" : "/login";
    location
      .setPath(continuePath ? `${page}/${encodeURIComponent(continuePath)}` : page)
      .setSearch({ email, role, addAccount: true, reLogin: true, ...search });
  };
  if (expired) {
    goToSignIn({ brevolinref: returnReference });
    return;
  }
  coverPage(true);
  startAccountSwitch();
  // The screen on show must not begin anew, half for this account and half for that, nor ask for what it has lost
  // while nobody is signed in.
  // The way back leads past this address, too: what it says of the last account isn't true of the next.
  location.setPath(location.path, { reload: false }).setSearch({ switchingAccount: "true" }).replace();
  router.closeScreen();
  try {
    await openOtherAccount({ personId, classId, role });
    finishAccountSwitchAfterNavigation();
    await switchRoles(role ?? accountStore.currentRole ?? "", () => {
      location.setSearch({}).replace();
      onDone?.();
    });
    // When its dashboard didn't come, nobody has led on: the page opens again where it was.
    if (location.search.switchingAccount) location.setSearch({}).replace();
  } catch (error) {
    endAccountSwitch();
    const needsSignIn = error instanceof Error && error.message === SIGN_IN_REQUIRED_ERROR_MSG;
    if (needsSignIn) goToSignIn();
    else location.setSearch({}).replace();
    const message = needsSignIn
      ? t("common:requireLoginErrorMessage")
      : isUnreachable(error)
        ? t("common:clientNetworkErrorMessage")
        : t("common:genericErrorTitle");
    void tell({ message });
  } finally {
    coverPage(false);
  }
}

function isUnreachable(error: unknown): boolean {
  return error instanceof ClientNetworkError || (error as { code?: number }).code === 504;
}
