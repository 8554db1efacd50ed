import { dashboardQuestion } from "../console/account/dashboard";
import { guessAccountHome } from "../console/navigation/account_home";
import type { RouteTable } from "../console/router/console_route";
import { fetchFirstScreen, findRoute, firstPath } from "../console/router/find_route";
import { consoleParams } from "../console/start/request_policies";
import { accountQuestion, findAccount } from "../core/account/open_account";
import { askAhead, type Question } from "../core/api/ahead";
import { addQuery } from "../core/api/request";
import { withUser } from "../core/api/request_as_user";
import { flagsQuestion } from "../core/flags/flag_store";

/**
 * Who is here, what is switched on for them, what they may do, what the screen shows: the start asks step by step, and on a
 * slow line each reply takes long. What this device has stored is enough to ask all of it at once. Each step then finds
 * its reply there, if it asks the very same: somebody else, or another screen, leaves it to be forgotten.
 */
export async function askAheadForStart(table: RouteTable): Promise<void> {
  const account = await findAccount();
  const { authToken, personId, classId, role } = account ?? {};
  if (!account || !authToken || !role) return;
  const ask = ([path, params]: Question) => askAhead(addQuery(path, params), `Bearer ${authToken}`);
  for (const [path, params] of [accountQuestion(account), flagsQuestion(account.lastAccessedOrgId)]) {
    ask([path, withUser({ user_id: personId, ...params })]);
  }
  // Only the console has a dashboard.
  if (window.location.pathname !== "/") return;

  const studentId = Boolean(classId) && (personId ?? false);
  const askInConsole = ([path, params]: Question) => ask([path, { ...consoleParams(studentId), ...params }]);
  askInConsole(dashboardQuestion(classId && !personId ? "class" : role, studentId));
  const home = firstPath() === "/" ? guessAccountHome(account) : undefined;
  if (home) fetchFirstScreen(table, home);
  const { pattern = "", pathParams = {} } = findRoute(table, home ?? firstPath()) ?? {};
  const route = table[pattern];
  if (route && "asks" in route) route.asks?.(pathParams, account).forEach(askInConsole);
}
