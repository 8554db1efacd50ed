import { when } from "mobx";
import { accountStore } from "../../core/account/account_store";
import { reloadAccount } from "../../core/account/open_account";
import { ApiError, OutdatedError } from "../../core/api/api_error";
import type { Question } from "../../core/api/ahead";
import { get } from "../../core/api/request";
import { tellError } from "../alerts/or_tell";
import { watchConsole } from "../lifetime";
import { navService } from "../navigation/nav_service";
import { watchPlace } from "../router/watch_place";
import { accountSession, changeSession } from "./account_session";
import { applyDashboard, type DashboardInfo, type DashboardKind } from "./dashboard_steps";

// The dashboard: one reply that tells what the current role may do and see.

const ADDRESSES: Record<DashboardKind, string> = {
  parent: "/api/person/parent/dashboard_v3",
  teacher: "/api/person/teacher/get_dashboard_info_v3",
  student: "/api/person/student/get_dashboard_info_v3",
  class: "/api/class/get_dashboard_info",
  org_admin: "/api/person/org_admin/get_dashboard_info",
};

export function dashboardQuestion(kind: DashboardKind, studentId: string | false): Question {
  return [ADDRESSES[kind], kind === "student" ? { user_id: studentId } : {}];
}

/** False again as soon as the role changes, or a student picks their name. */
export function isDashboardLoaded(): boolean {
  return accountSession.dashboardOwner !== null && accountSession.dashboardOwner === owner();
}

/**
 * Resolves when menus and homes follow, or when a failure has been told. "gone" when that concerns nobody any more: the
 * person has been moved on, or somebody else has come. `reloadsAccount` asks for the account's own record first.
 */
export async function refreshDashboardInfo(reloadsAccount = true): Promise<"loaded" | "failed" | "gone"> {
  try {
    return (await loadDashboard(reloadsAccount)) ? "loaded" : "gone";
  } catch (error) {
    void tellError(error);
    return error instanceof OutdatedError ? "gone" : "failed";
  }
}

/**
 * The same with its reply. Rejects with an `ApiError`, and tells nobody. Null when there is no role to load for: then the
 * person has been moved on.
 */
export async function loadDashboard(reloadsAccount = true): Promise<DashboardInfo | null> {
  const isHere = watchPlace();
  const runsOn = watchConsole();
  // An account that is still on its way is the one to ask for.
  await when(() => !accountStore.loadAuthRequest.isLoading);
  if (reloadsAccount) {
    // That may take a role away, or end the sign-in.
    await reloadAccount();
    const { error } = accountStore.loadAuthRequest;
    // The page itself has told of it, and offers to try again.
    if (error) throw Object.assign(new ApiError(), { code: error.code });
  }
  if (!runsOn()) throw new OutdatedError();
  const kind = accountStore.isClassCodeSharedStudent() ? "class" : accountStore.currentRole;
  if (!kind) {
    // A page opened meanwhile may have signed them out itself, for somebody else.
    if (isHere()) navService.logoutUserWithoutAccess();
    return null;
  }
  const asker = owner();
  const question = dashboardQuestion(kind, accountStore.currentStudentId);
  const reply = await get<DashboardInfo>(...question).catch((error: unknown) => {
    if (asker === owner()) throw error;
  });
  // Whoever waits wants to know about the role of now, whatever became of the last one.
  if (asker !== owner()) return accountStore.isLoggedIn() ? loadDashboard(false) : null;
  changeSession({ dashboardOwner: asker });
  applyDashboard(kind, reply!);
  return reply!;
}

function owner(): string {
  const { authToken, authUser, currentRole } = accountStore;
  return [authToken, authUser?.person_id, currentRole].join();
}
